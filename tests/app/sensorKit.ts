import type { App } from '../kit'

export const SIZES = ['phone', 'pad'] as const

export const rowsOf = (app: App) => app.css('.history li')

/** Scrolls the record list to its end, from far enough away for that to be a new approach. */
export function scrollToEnd(app: App) {
  return app.css('.history').evaluate((list) => {
    for (const top of [0, list.scrollHeight]) {
      list.scrollTop = top
      list.dispatchEvent(new Event('scroll'))
    }
  })
}
