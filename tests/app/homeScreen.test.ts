// The app as it runs from an icon: on the whole screen, around a notch and a home bar.
import type { Locator } from 'playwright-core'
import { expect, test, type App } from '../kit'

/** How far an element stays from each edge of the window, with its list scrolled to the end. */
async function marginsOf(locator: Locator) {
  // The margins are measured once, without retries, so the element must be on screen first; one
  // that isn't laid out would give a rectangle of zeros.
  await expect(locator).toBeVisible()
  return locator.evaluate((element) => {
    // The browser cuts 1e6 down to the furthest scroll position, and an ancestor that can't scroll
    // stays at 0, so none has to be singled out.
    for (let above = element.parentElement; above; above = above.parentElement) above.scrollTop = 1e6
    const { top, right, bottom, left } = element.getBoundingClientRect()
    // A rectangle counts `right` and `bottom` from the window's left and top. In a window 812
    // high, an element that ends at 778 has a bottom margin of 34.
    return { top, left, right: innerWidth - right, bottom: innerHeight - bottom }
  })
}

async function openSheet(app: App) {
  await app.open('/pages/user/video_income')
  await app.tap('添加地址')
}

test('bars and the ends of lists keep clear of notch and home bar', async ({ start }) => {
  const app = await start({ viewport: { width: 375, height: 812 }, insets: { top: 47, bottom: 34 } })
  expect((await marginsOf(app.role('tab', '我的'))).bottom).toBeGreaterThanOrEqual(34)
  await app.open('/pages/found/foundDetail')
  expect((await marginsOf(app.button('返回'))).top).toBeGreaterThanOrEqual(47)
  expect((await marginsOf(app.text('期待更多这样的分享。').last())).bottom).toBeGreaterThanOrEqual(34)
})

// An iPhone grants no lock.
test('a phone on its side keeps clear of the notch there', async ({ start }) => {
  const app = await start({
    viewport: { width: 812, height: 375 },
    insets: { left: 47, right: 47, bottom: 21 },
  })
  await openSheet(app)
  for (const part of [app.page.locator('[data-front]'), app.dialog]) {
    const { left, right } = await marginsOf(part)
    // The smaller side decides: margins of 47 and 20 give 20, and the test fails.
    expect(Math.min(left, right)).toBeGreaterThanOrEqual(47)
  }
})

test.for([
  ['phone', ['portrait-primary', 0]],
  ['pad', [0]],
] as const)(
  '%s: the start asks the system for %j, and its bar takes a dark theme',
  async ([size, asked], { start }) => {
    const app = await start({ size, storage: { phoneTheme: 'dark', mainTheme: 'black' } })
    await app.page.addInitScript(() => {
      const asked: unknown[] = []
      const note = async (request: unknown) => void asked.push(request)
      Object.assign(screen.orientation, { lock: note })
      Object.assign(navigator, { setAppBadge: note, asked })
    })
    await app.restart()
    expect(await app.page.evaluate('navigator.asked')).toEqual(asked)
    await app.open('/pages/found/foundDetail')
    const bar = app.page.locator('meta[name=theme-color]')
    await expect(bar).toHaveAttribute('content', size === 'phone' ? '#171514' : '#151517')
  },
)
