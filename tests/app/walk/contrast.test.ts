// The themes' tables are checked in `unit/`. This finds a colour that a screen brings itself, or puts on the
// wrong background.
import axe from 'axe-core'
import { expect, test } from '../../kit'
import { placesOf } from './places'
import type { Trail } from './trail'
import { walkerOf } from './walker'
import { LONG } from './walkTests'

declare global {
  interface Window {
    axe: typeof axe
  }
}

async function faintTexts() {
  const { violations } = await window.axe.run({
    runOnly: ['color-contrast'],
    resultTypes: ['violations'],
    iframes: false,
  })
  return violations.flatMap(({ nodes }) => nodes.map(({ html, any }) => `${html} ${any[0]?.message}`))
}

const isScreenOrTabs = ({ name, start, taps }: Trail) =>
  'device' in start ? taps.length === 0 : name.endsWith('index knx')

test.for([
  ['phone', 'phoneTheme', 'dark'],
  ['pad', 'mainTheme', 'deepblue'],
] as const)('%s: every text has a contrast of 4.5', LONG, async ([size, key, dark], { start, control }) => {
  const app = await start({ size, entry: 'blank' })
  await app.page.evaluate(axe.source)
  // Else a colour may be read on its way from one theme to the next.
  await app.page.addStyleTag({ content: '*, ::before, ::after { transition: none !important }' })
  const faint: string[] = []
  async function onPlace(place: string) {
    for (const theme of [dark, 'light']) {
      await app.store(key, theme)
      faint.push(...(await app.page.evaluate(faintTexts)).map((text) => `${place}, ${theme}: ${text}`))
    }
  }

  const walker = await walkerOf(app, control, { onPlace })
  for (const trail of placesOf(control, size, { kindsOnly: true }).filter(isScreenOrTabs))
    await walker.walk(trail)
  await walker.finish()
  expect(faint).toEqual([])
})
