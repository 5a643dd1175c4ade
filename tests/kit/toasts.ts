import type { Page } from 'playwright-core'
import { fits, type Text } from './locators'
import { readUntil } from './patience'

declare global {
  interface Window {
    shownToasts: string[]
  }
}

function noteToasts() {
  window.shownToasts = []
  let last: Element | null = null
  new MutationObserver(() => {
    const toast = document.querySelector('.feedback-layer [role="alert"]')
    if (toast && toast !== last) window.shownToasts.push(toast.textContent.trim())
    last = toast
  }).observe(document, { childList: true, subtree: true })
}

/** A toast is gone after two seconds, which a busy machine can miss; so the page keeps a list of them. */
export async function watchToasts(page: Page) {
  await page.addInitScript(noteToasts)
  const toasts = () => page.evaluate(() => window.shownToasts)

  return {
    /** The toasts shown since the last one that was expected. */
    toasts,
    /** Waits for a toast, and forgets it with those before it. */
    async expectToast(wanted: Text) {
      const indexIn = (shown: string[]) => shown.findIndex((text) => fits(text, wanted))
      const shown = await readUntil(toasts, (shown) => indexIn(shown) >= 0)
      if (indexIn(shown) < 0) throw new Error(`No toast said ${wanted}; shown were ${JSON.stringify(shown)}`)
      await page.evaluate((count) => void window.shownToasts.splice(0, count), indexIn(shown) + 1)
    },
  }
}

/** A toast may block touches while it shows. A tap that meets one winds the clock past it, to save the wait. */
export async function skipBlockingToasts(page: Page) {
  const blocking = page.locator('.feedback-layer .is-masking > [role="alert"]')
  await page.addLocatorHandler(blocking, async () => {
    for (let step = 0; step < 20 && (await blocking.isVisible()); step++) await page.clock.runFor(500)
  })
  return () => page.removeLocatorHandler(blocking)
}
