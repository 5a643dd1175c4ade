/*
 * Works a gallery of widgets in a real browser and compares what they report with what was done to
 * them. The pages come from one sample server, and each test opens its own window through the
 * `open` fixture, for a mouse or for a finger. Widgets append their reports to
 * `window.gallery.emitted`; `expectEmitted` compares the whole list and then empties it, so each
 * call covers what happened since the last. The gallery's clock is installed before the page
 * loads, which lets tests step through holds and rests.
 */
import type { Locator, Page } from 'playwright-core'
import { afterAll, beforeAll } from 'vitest'
import { expect, test as kitTest } from '../kit'
import { fingerOn, type Point } from '../kit/finger'
import { locatorsIn } from '../kit/locators'
import { watchProblems } from '../kit/watch'
import { openWindow } from '../kit/window'
import { serveSample } from './serveSample'
import type { gallery } from './widgets/galleryState'

let sample: Awaited<ReturnType<typeof serveSample>>
beforeAll(async () => void (sample = await serveSample('widgets')))
afterAll(() => sample.close())

type Hand = 'mouse' | 'finger'
const hands: Hand[] = ['mouse', 'finger']

/** Real input, so that the browser itself decides what is a scroll, a tap or a click. */
function pointerOf(page: Page, hand: Hand) {
  const finger = fingerOn(page)
  // The pointer's last position. `down` sets it and `move` builds on it, so moves are relative and
  // add up.
  let at = { x: 0, y: 0 }
  const goTo = (point: Point) => (hand === 'mouse' ? page.mouse.move(point.x, point.y) : finger.move(point))
  return {
    async down(locator: Locator, x?: number) {
      // Hovering scrolls the element into view. Measured before that, the box could give a point
      // that is off the screen.
      await locator.hover()
      const box = (await locator.boundingBox())!
      // `x` counts from the element's left edge, and the middle is taken without it. The height is
      // always the middle.
      at = { x: box.x + (x ?? box.width / 2), y: box.y + box.height / 2 }
      await (hand === 'mouse' ? goTo(at).then(() => page.mouse.down()) : finger.down(at))
    },
    async move(dx: number, dy: number) {
      // Five small steps instead of one jump, so that the page sees a movement with a direction:
      // `move(90, 0)` goes 18 px at a time.
      for (let step = 0; step < 5; step++) await goTo((at = { x: at.x + dx / 5, y: at.y + dy / 5 }))
    },
    up: () => (hand === 'mouse' ? page.mouse.up() : finger.up()),
  }
}

async function showGallery(page: Page, hand: Hand) {
  // Has to come before `goto`, so that the page's scripts find the installed clock from their
  // first timer on.
  await page.clock.install()
  await page.goto(sample.url)
  const emitted = () => page.evaluate(() => window.gallery.emitted)
  return {
    page,
    ...locatorsIn(page),
    pointer: pointerOf(page, hand),
    emitted,
    /** Waits for exactly these reports, and forgets them. */
    async expectEmitted(...reports: string[]) {
      await expect.poll(emitted).toEqual(reports)
      await page.evaluate(() => void (window.gallery.emitted = []))
    },
    // `void` drops the result of `Object.assign`, which would otherwise send the whole gallery
    // back out of the page.
    set: (values: Partial<typeof gallery>) =>
      page.evaluate((values) => void Object.assign(window.gallery, values), values),
    async keys(...keys: string[]) {
      for (const key of keys) await page.keyboard.press(key)
    },
  }
}

const test = kitTest.extend<{ open: (hand?: Hand) => ReturnType<typeof showGallery> }>({
  open: async ({ browser }, use) => {
    const problems: string[] = []
    let page: Page | undefined
    await use(async (hand = 'mouse') => {
      page = await openWindow(browser, sample.url, { touch: hand === 'finger' })
      watchProblems(page, problems)
      return showGallery(page, hand)
    })
    // A test that never calls `open` has no page to close. The problems are compared after the
    // closing, so those that come up during it count too.
    await page?.context().close()
    expect(problems).toEqual([])
  },
})

test.for(hands)('%s: a slider follows, ignores reports while held and sends once', async (hand, { open }) => {
  const { role, pointer, set, emitted, expectEmitted } = await open(hand)
  const slider = role('slider', '位置')
  await pointer.down(slider, 150)
  await pointer.up()
  await expectEmitted('changing 50', 'changed 50')

  // Three pixels make one point here: 150 px gives 50, and 90 more give 80. The 5 that arrives
  // while the slider is held must not pull it back.
  await pointer.down(slider, 150)
  await pointer.move(90, 0)
  await set({ level: 5 })
  await expect(slider).toHaveAttribute('aria-valuenow', '80')
  // This goes to 350 px, past the end, and 60 px below the slider. The value stops at 100, and the
  // height doesn't matter.
  await pointer.move(110, 60)
  await pointer.up()
  await expect
    .poll(async () => (await emitted()).filter((report) => report.startsWith('changed')))
    .toEqual(['changed 100'])

  // Clears the `changing` reports that the filter above skipped. With the lamp off, a press in the
  // middle of the brightness slider must leave it at 7 and not make it 50.
  await set({ level: 7, emitted: [], lampIsOn: false })
  await expect(slider).toHaveAttribute('aria-valuenow', '7')
  await pointer.down(role('slider', '亮度'))
  await pointer.up()
  await expect(role('slider', '亮度')).toHaveAttribute('aria-valuenow', '7')

  await pointer.down(role('slider', '宽条'))
  // From the middle, 50 px add 25 points. This slider reports the end of the drag alone, without
  // steps on the way.
  await pointer.move(50, 0)
  await pointer.up()
  await expectEmitted('bar 75')
})

test('a finger that scrolls past a slider leaves it alone, and a held key sends once', async ({ open }) => {
  const { page, role, pointer, set, expectEmitted } = await open('finger')
  const slider = role('slider', '位置')
  const top = async () => (await slider.boundingBox())!.y
  const before = await top()
  await pointer.down(slider, 250)
  await set({ level: 30 })
  // Mostly upwards, so the browser takes it for a scroll. The press at 250 px must not count
  // either, and the value stays at the 30 that was set meanwhile.
  await pointer.move(5, -70)
  await pointer.up()
  await expect.poll(top).toBeLessThan(before)
  await expect(slider).toHaveAttribute('aria-valuenow', '30')

  await slider.focus()
  await page.keyboard.down('ArrowRight')
  // A second `down` without an `up` is how a held key repeats. Each repeat is a change, but
  // `changed` waits for the release.
  await page.keyboard.down('ArrowRight')
  await page.keyboard.up('ArrowRight')
  await expectEmitted('changing 31', 'changing 32', 'changed 32')
})

test('switches only report, and their kind rests after a tap on one that is on', async ({ open }) => {
  const { page, role, expectEmitted } = await open('finger')
  await role('switch', '关着').waitFor()
  // Holds the clock still, so that the rest after a tap is measured by `runFor` alone and not by
  // how fast the test runs.
  await page.clock.pauseAt(Date.now() + 600_000)
  await role('switch', '关着').tap()
  // A switch reports the state it is in and doesn't turn by itself, so two taps give "off" twice.
  // A tap on one that is off starts no rest.
  await role('switch', '关着').press('Space')
  await role('switch', '亮着').click()
  await expectEmitted('off', 'off', 'on')
  await expect(role('switch', '亮着')).toBeChecked()

  await page.clock.runFor(300)
  // 300 ms after the "on", both switches of that kind are still silent, while 平板 is of another
  // kind and answers.
  for (const name of ['亮着', '关着', '平板']) await role('switch', name).click()
  await expectEmitted('pad')
  // Makes 500 ms in all since the "on", and by then the rest must be over.
  await page.clock.runFor(200)
  await role('switch', '亮着').click()
  await expectEmitted('on')
})

test.for(hands)(
  '%s: a long press is no tap, and its dialog reports its buttons alone',
  async (hand, { open }) => {
    const { page, button, text, role, pointer, expectEmitted } = await open(hand)
    // A click with no press before it still counts as a tap, as when a script or an assistive tool
    // sends one.
    await button('长按').dispatchEvent('click')
    await expectEmitted('tapped')
    await pointer.down(button('长按'))
    await page.clock.runFor(500)
    await expect(role('dialog', '提示')).toBeVisible()
    // The release that ends a long press must give "released" and no "tapped" after it.
    await pointer.up()
    await expectEmitted('released')

    // A click on the dialog's text must report nothing. 确定 doesn't close the dialog either, or 取消
    // could not be clicked after it.
    await text('是否确定退出登录?').click()
    await button('确定').click()
    await button('取消').click()
    await expectEmitted('confirm -1', 'cancel')
    await page.mouse.click(5, 5)
    await expect(role('dialog', '提示')).toBeHidden()
  },
)

test('a prompt and a menu work by keyboard and give the focus back', async ({ open }) => {
  const { page, button, role, keys, expectEmitted } = await open()
  await button(/^改名/).press('Enter')
  await expect(role('textbox', '房间名称')).toBeFocused()
  await page.keyboard.type('2')
  await keys('Tab', 'Tab', 'Tab', 'Enter')
  await expectEmitted('renamed 客厅2')
  await expect(button(/^改名/)).toBeFocused()
  await keys('Enter')
  // The gallery only notes the new name and keeps its own, so the prompt opens with 客厅 again and
  // not with what was typed before.
  await expect(role('textbox', '房间名称')).toHaveValue('客厅')
  await keys('Escape')

  await button('更多').press('Enter')
  await expect(role('menu', '更多')).toBeVisible()
  await keys('ArrowDown', 'ArrowDown', 'Enter')
  await expectEmitted('menu delete')
  await expect(button('更多')).toBeFocused()
})

test('a field neither reports nor cuts a syllable that is being composed', async ({ open }) => {
  const { page, role, keys, expectEmitted } = await open()
  const field = role('textbox', '名称')
  const name = () => page.evaluate(() => window.gallery.name)
  // Ordinary key presses can't leave a text half composed, so the composition is driven through
  // the browser's debugging protocol.
  const inputMethod = await page.context().newCDPSession(page)
  await field.fill('我的')
  await inputMethod.send('Input.imeSetComposition', { text: 'dawoshi', selectionStart: 7, selectionEnd: 7 })
  // This Enter belongs to the input method. The single "enter" at the end of the test proves that
  // it was not reported.
  await field.dispatchEvent('keydown', { key: 'Enter', isComposing: true })
  await expect(field).toHaveValue('我的dawoshi')
  expect(await name()).toBe('我的')
  await inputMethod.send('Input.insertText', { text: '大卧室' })
  // The field holds four characters. The composition could stand at nine, but once the syllables
  // are settled, 我的大卧室 loses its fifth.
  await expect(field).toHaveValue('我的大卧')
  expect(await name()).toBe('我的大卧')
  await keys('Enter')
  await expectEmitted('enter')
})

test('the number editor steps, and a refused text stops the tap that would save it', async ({ open }) => {
  const { page, button, role, expectEmitted } = await open()
  // Finds buttons inside this editor alone, since the gallery has a second one for 时长.
  const distance = locatorsIn(page, role('group', '距离'))
  await distance.button('增加').click()
  await distance.button(/^2\.4/).click()
  await role('textbox', '距离').fill('7')
  await button('保存').click()
  await expect(page.getByText('请输入正确的值!')).toBeVisible()
  await button('保存').click()
  // After the refused 7 the button still shows 2.4, so the wrong text has not replaced the last
  // good value.
  await distance.button(/^2\.4/).click()
  // Two decimals are rounded to one: 4.56 is saved as 4.6.
  await role('textbox', '距离').fill('4.56')
  await button('保存').click()
  await expectEmitted('saved ', 'saved 2.4', 'saved 4.6')

  await button('20').click()
  // Too large a number is held to 100 while it is typed. Too small a one is corrected on Enter: 5
  // becomes 10, and the focus goes to the button with that value.
  await role('textbox', '时长').pressSequentially('500')
  await expect(role('textbox', '时长')).toHaveValue('100')
  await role('textbox', '时长').fill('5')
  await role('textbox', '时长').press('Enter')
  await expect(button('10')).toBeFocused()
})

test.for(hands)('%s: wheels turn, and confirming takes where they come to rest', async (hand, { open }) => {
  const { button, role, pointer, expectEmitted } = await open(hand)
  await button(/^日期/).click()
  await role('spinbutton', '月').press('ArrowDown')
  // Turning to February pulls the day back to one that the month has.
  await expect(role('spinbutton', '日')).toHaveAttribute('aria-valuetext', '28日')
  await button('确定').click()
  await expectEmitted('date 2 28')

  await button(/^日期/).click()
  // The date confirmed before was only reported, so the picker opens at January again.
  await expect(role('spinbutton', '月')).toHaveAttribute('aria-valuetext', '1月')
  await pointer.down(role('spinbutton', '月'))
  await pointer.move(0, -550)
  await pointer.up()
  // Sent at once, while the wheel may still be turning. The result must be where it comes to rest,
  // December, with all 31 days open to it again.
  await button('确定').dispatchEvent('click')
  await expectEmitted('date 12 31')
})

test.for(hands)('%s: a row is dragged to another place without being opened', async (hand, { open }) => {
  const { page, role, css, pointer, set, emitted } = await open(hand)
  const rows = role('list', '房间').getByRole('listitem')
  await pointer.down(rows.first(), 40)
  // A row is lifted only after a hold, so the clock runs on before the first movement.
  await page.clock.runFor(550)
  await pointer.move(0, 20)
  await expect(css('.sortable-fallback')).toBeVisible()
  await pointer.move(0, 105)
  await expect(rows).toHaveText(['卧室', '厨房', '客厅', '书房'])
  // An update arrives in the middle of the drag, with the old order and one more room. On release
  // the dragged order must win, and 阳台 joins at the end.
  await set({ rooms: ['客厅', '卧室', '厨房', '书房', '阳台'] })
  await pointer.up()
  await expect(rows).toHaveText(['卧室', '厨房', '客厅', '书房', '阳台'])
  expect(await page.evaluate(() => window.gallery.rooms.join())).toBe('卧室,厨房,客厅,书房,阳台')

  await set({ dragsByHandle: true })
  // By the handle no hold is needed: the drag starts with the movement itself.
  await pointer.down(rows.first().locator('[data-drag-handle]'))
  await pointer.move(0, 20)
  await expect(css('.sortable-fallback')).toBeVisible()
  await pointer.move(0, 50)
  await expect(rows).toHaveText(['厨房', '卧室', '客厅', '书房', '阳台'])
  await pointer.up()
  await expect.poll(() => page.evaluate(() => window.gallery.rooms[0])).toBe('厨房')
  // Nothing was reported in the whole test, so neither drag has opened a row.
  expect(await emitted()).toEqual([])
})

test('the keyboard lifts, moves and drops a row, and Escape puts it back', async ({ open }) => {
  const { page, role, keys } = await open()
  const rows = role('list', '房间').getByRole('listitem')
  await role('listitem', '客厅').focus()
  // The first Space lifts 客厅, two steps take it to third place and the next Space drops it there.
  // Then it is lifted again and moved up by one.
  await keys('Space', 'ArrowDown', 'ArrowDown', 'Space', 'Space', 'ArrowUp')
  await expect(rows).toHaveText(['卧室', '客厅', '厨房', '书房'])
  // Escape undoes the second lift alone: the row returns to third place, where it was dropped, and
  // not to the top where it began.
  await keys('Escape')
  await expect(rows).toHaveText(['卧室', '厨房', '客厅', '书房'])
  await expect(role('listitem', '客厅')).toBeFocused()
  expect(await page.evaluate(() => window.gallery.rooms.join())).toBe('卧室,厨房,客厅,书房')
})
