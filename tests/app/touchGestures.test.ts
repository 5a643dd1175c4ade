// Swipes of a real finger: they cost no later tap, and those that scroll send nothing.
import type { Locator } from 'playwright-core'
import type { Control } from '../../simulator'
import { aimAt, describe, expect, fingerOn, swipe, tapAt, test, touchTap, type App } from '../kit'
import { actionRows, edit, sceneNamed } from './sceneEditing'

/** So low that every control screen scrolls. */
const LOW_PHONE = { width: 320, height: 340 }
const LOW_PAD = { width: 960, height: 320 }

const card = (app: App, name: string) => app.role('article', name)
const topOf = async (locator: Locator) => (await locator.boundingBox())!.y

/**
 * Settles first, so that a late command is counted as well. The result is ordered by kind and not
 * by time, so compare its length or emptiness, not its order.
 */
async function commands(app: App, control: Control) {
  await app.settle()
  return (['controlDevice', 'controlDeviceBack', 'androidControl'] as const).flatMap((each) =>
    control.requests(each),
  )
}

/** Waits for slides to end, and no longer: an unseen fling lasts about a second. */
const cameToRest = (app: App) =>
  app.page.evaluate(() =>
    Promise.allSettled(
      document
        .getAnimations()
        .filter((each) => each.effect?.getTiming().iterations === 1)
        .map((each) => each.finished),
    ),
  )

// Each test inside runs with and without animations, since a swipe may cost no tap in either case.
describe.for([
  { motion: true, touch: true },
  { motion: false, touch: true },
])('motion $motion', (screen) => {
  test.for(['phone', 'pad'] as const)(
    '%s: a switch takes the tap after a brisk swipe to its room',
    async (size, { start, control }) => {
      const app = await start({ ...screen, size })
      await app.role('tab', '客厅').click()
      // Far enough to turn the page also where a busy machine makes a slow drag of it.
      const by = { x: size === 'pad' ? -450 : -250 }
      // The start is given as a share of the card's size and the way in pixels: this one begins
      // near the lower right corner and goes left.
      await swipe(card(app, '电视墙灯带'), { from: { x: 0.9, y: 0.8 }, by })
      await expect(app.role('tab', '餐厅')).toHaveAttribute('aria-selected', 'true')
      // The tap follows as soon as the tab is marked, without a wait for the slide to end, because
      // a tap this early is the one that could get lost.
      await touchTap(app.role('switch', '餐边柜灯'))
      // Exactly one command: the tap's own. The swipe began on a lamp's card and must not have
      // sent another.
      await expect.poll(() => commands(app, control)).toHaveLength(1)
    },
  )

  test('a flicked row opens no value, and its "删除" takes the next tap', async ({ start, control }) => {
    const app = await start({ ...screen, entry: 'blank' })
    await edit(app, sceneNamed(control, '用餐'))
    const row = actionRows(app).first()
    await swipe(row, { from: { x: 0.85, y: 0.3 }, by: { x: -250 } })
    // The key slides in with the row, so the row has to stand still before the tap is aimed.
    await cameToRest(app)
    await touchTap(row.getByRole('button', { name: '删除' }))
    // One row left shows that the tap reached the key. The missing dialog shows that neither the
    // flick nor the tap opened the row's value.
    await expect(actionRows(app)).toHaveCount(1)
    await expect(app.dialog).toHaveCount(0)
  })

  test("a card's key takes the tap after a flick of its slider", async ({ start, control }) => {
    const app = await start({ ...screen, storage: { mainStyle: 1 } })
    await swipe(app.within(card(app, '客厅吊灯')).role('slider'), { from: { x: 0.2 }, by: { x: 200 } })
    await touchTap(app.role('switch', '客厅吊灯'))
    // '0' means off, which the flick of the slider alone would not bring about: the tap on the
    // switch got through.
    await expect.poll(() => control.value('客厅吊灯', '开关')).toBe('0')
  })

  test('a swipe beside a menu closes it, and costs no tap', async ({ start }) => {
    const app = await start({ ...screen, size: 'pad' })
    await app.tap('更多')
    // Starts two menu widths to the left of the menu and half its height below it, so the finger
    // never touches the menu itself.
    await swipe(app.role('menu'), { from: { x: -2, y: 1.5 }, by: { y: -250 } })
    await expect(app.role('menu')).toBeHidden()
    await touchTap(app.role('tab', '餐厅'))
    await expect(app.role('tab', '餐厅')).toHaveAttribute('aria-selected', 'true')
  })
})

const dial = (app: App) => app.role('slider', '温度')
const wheel = (app: App) => app.role('slider', '颜色')
const shutter = (app: App) => app.role('img', /^卷帘合上/)

// Each start lies on the control but beside its knob, as shares of the control's width and height.
// A start on the knob would turn it, as the next test shows.
test.for([
  ['phone', '公寓地暖', dial, { x: 0.5, y: 0.5 }],
  ['phone', '客厅空调', dial, { x: 0.6, y: 0.5 }],
  ['phone', 53, wheel, { x: 0.8, y: 0.5 }],
  ['phone', '影音室卷帘', shutter, { x: 0.5, y: 0.2 }],
  ['phone', '客厅窗帘', (app: App) => app.role('img', /合上/), { x: 0.3, y: 0.8 }],
  ['pad', '公寓地暖', dial, { x: 0.5, y: 0.6 }],
] as const)(
  '%s, %s: a swipe up from beside the knob scrolls and sends nothing',
  async ([size, device, controlOf, from], { start, control }) => {
    const app = await start({ size, device, touch: true })
    await app.page.setViewportSize(size === 'pad' ? LOW_PAD : LOW_PHONE)
    await controlOf(app).scrollIntoViewIfNeeded()
    // Measured after the scroll into view, which may move the control itself.
    const before = await topOf(controlOf(app))
    // The 10 px sideways must not make a turn of it, since the 90 px upwards prevail.
    await swipe(controlOf(app), { from, by: { x: 10, y: -90 }, duration: 200 })
    expect(await commands(app, control)).toEqual([])
    // That nothing was sent could also mean that the swipe never arrived. The control's move up
    // the window proves that it did, and that it scrolled.
    await expect.poll(() => topOf(controlOf(app))).toBeLessThan(before)
  },
)

test('a finger on the knob turns it upwards too, and sideways from anywhere', async ({ start, control }) => {
  const app = await start({ device: 53, touch: true, viewport: LOW_PHONE })
  await wheel(app).evaluate((element) => element.scrollIntoView({ block: 'center' }))
  const before = await topOf(wheel(app))
  await swipe(app.css('.wheel__knob'), { by: { y: -60 } })
  await expect.poll(() => commands(app, control)).toHaveLength(1)
  // This one starts beside the knob, where an upward swipe would scroll. Going sideways it has to
  // turn the wheel, so the count rises from 1 to 2.
  await swipe(wheel(app), { from: { x: 0.8, y: 0.7 }, by: { x: -60 } })
  await expect.poll(() => commands(app, control)).toHaveLength(2)
  // The window is low enough to scroll, yet neither turn may have moved the page at all.
  expect(await topOf(wheel(app))).toBe(before)
})

test('where nothing scrolls, a shutter follows a finger from anywhere, but a disc is no knob', async ({
  start,
  control,
}) => {
  const app = await start({ device: '影音室卷帘', touch: true })
  await swipe(shutter(app), { from: { y: 0.2 }, by: { y: 60 } })
  await expect.poll(() => commands(app, control)).toHaveLength(1)

  // The shutter's command would otherwise still be in the list, and the check for an empty one
  // would fail.
  control.clearRequests()
  await app.openDevice('客厅地暖')
  // The upward move that scrolls a low window has nothing to scroll here, and still it must not be
  // taken for a turn of the dial.
  await swipe(dial(app), { by: { x: 10, y: -90 } })
  expect(await commands(app, control)).toEqual([])
})

test('a slider takes a tap, and a finger that rests on it', async ({ start, control }) => {
  const app = await start({ touch: true, storage: { mainStyle: 1 } })
  const level = app.within(card(app, '客厅吊灯')).role('slider')
  await touchTap(level, { at: { x: 0.3 } })
  await expect.poll(() => commands(app, control)).toHaveLength(1)
  // Read once the tap's command is in, so that a later change can only come from the resting
  // finger.
  const before = await level.getAttribute('aria-valuenow')
  const finger = fingerOn(app.page)
  await finger.down(await aimAt(level, { x: 0.7 }))
  // So a phone's browser reports a long press, after which it makes no click.
  await level.dispatchEvent('contextmenu')
  // The value has to move while the finger is still down, before it is lifted.
  await expect(level).not.toHaveAttribute('aria-valuenow', before!)
  await finger.up()
  // No click follows a long press, so the slider may not depend on one to send the second command.
  await expect.poll(() => commands(app, control)).toHaveLength(2)
})

test('a finger that stops a coasting list on a slider sends nothing', async ({ start, control }) => {
  const app = await start({ touch: true, motion: true, state: 'large', storage: { mainStyle: 2 } })
  await app.role('slider').first().waitFor()
  // Old browsers don't mark the touch that stops a list.
  await app.page.evaluate(() => Object.defineProperty(TouchEvent.prototype, 'cancelable', { value: true }))
  // Each slider covers the window, so that the finger meets one wherever the list has come to.
  await app.page.addStyleTag({
    content: `[role="slider"]::after { content: ''; position: absolute; inset: -400px; z-index: 9 }
      article, article * { overflow: visible !important; content-visibility: visible !important }`,
  })
  // The handle keeps the counts in the page, where the listeners go on raising them. They listen
  // on the window in the capture phase, so they hear an event even if the app stops it further in.
  // Only events on a slider count.
  const heard = await app.page.evaluateHandle(() => {
    const counts = { pointerup: 0, click: 0 }
    for (const type of ['pointerup', 'click'] as const)
      addEventListener(
        type,
        ({ target }) => (target as Element).closest('[role="slider"]') && counts[type]++,
        true,
      )
    return counts
  })
  // On a busy machine the list may be at rest by then: that makes a real tap, with a click, and another try.
  const stops = async () => {
    // A flick of 300 px in 60 ms leaves the list coasting, and the tap has to follow at once to
    // catch it.
    await swipe(app.front, { from: { y: 0.8 }, by: { y: -300 }, duration: 60 })
    await tapAt(app.page, { x: 195, y: 500 })
    await app.settle()
    // A swipe that scrolls ends in pointercancel and adds nothing here. A real tap adds 1 to both
    // counts, a stop only to pointerup: after one of each, 2 - 1 leaves 1 stop.
    return heard.evaluate(({ pointerup, click }) => pointerup - click)
  }
  await expect.poll(stops, { timeout: 30_000 }).toBeGreaterThan(0)
  // Tries that came too late were real taps and rightly sent a command each. A stop that sent one
  // too would make more commands than clicks.
  expect(await commands(app, control)).toHaveLength(await heard.evaluate(({ click }) => click))
})
