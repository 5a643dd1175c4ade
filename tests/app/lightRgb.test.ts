/*
 * Covers the lamp that has colour, level, white and brightness together, mostly on both screen
 * sizes. A colour travels as one number of three bytes, hue, saturation and level, each up to 255,
 * and goes out as controlDeviceBack, while white and brightness use controlDevice. The tests
 * follow that number from a control to the request and from a report back to the wheel. Several of
 * them silence the lamp's own reports or hold replies, to see which value the screen keeps
 * meanwhile.
 */
import { drag, expect, test } from '../kit'
import { dragToEnd, expectValue, slider, takeSent } from './lightKit'

const LAMP = '星空氛围灯'
const BLUE = { h: 240, s: 80, b: 100 }
const own = (color: unknown) => ({ name: '', color, isEnble: true })

test.for(['phone', 'pad'] as const)(
  '%s: colour, level and white of an RGBW lamp',
  async (size, { start, control }) => {
    // 11206527 is 0xAAFF7F. Its hue byte 170 gives 170 / 255 * 360 = 240 degrees, and its level
    // byte 127 gives 49 percent, rounded down.
    control.report(LAMP, '颜色', 11206527)
    control.report(LAMP, '白光', 40)
    const app = await start({ size, device: LAMP })
    const [wheel, level] = [slider(app, '颜色'), slider(app, '颜色亮度')]
    await expectValue(wheel, 240)
    await expectValue(level, 49)

    await dragToEnd(level)
    expect(await takeSent(app, control, 'controlDeviceBack')).toEqual([String(0xaaffff)])
    await app.tap('G')
    // 5570559 is 0x54FFFF. The hue byte 84 reads back as 118 degrees, which is why the wheel isn't
    // expected at exactly 120.
    expect(await takeSent(app, control, 'controlDeviceBack')).toEqual(['5570559'])
    await expectValue(wheel, 118)
    await drag(wheel, { to: { x: -0.1 } })
    expect(await takeSent(app, control, 'controlDeviceBack')).toEqual([String(0x7fffff)])
    await expect(app.role('radio', 'G')).toHaveAttribute('aria-checked', 'false')

    await app.tap('W')
    await dragToEnd(slider(app, '白光'))
    // W sends the reported white of 40 again, not a full one. The top of the strip is 255 on the
    // pad but 100 on the phone.
    expect(await takeSent(app, control)).toEqual(['40', size === 'pad' ? '255' : '100'])

    control.refuseNext('controlDeviceBack', '设备正忙')
    await app.tap('R')
    await app.expectToast('设备正忙')
    await app.wind(2000)
    await expectValue(wheel, 0)
    // The refused red stays on the wheel until the lamp reports something. Then the wheel returns
    // to the last colour the lamp accepted, 0x7FFFFF, whose hue byte 127 is 179 degrees.
    control.report(LAMP, '开关', '关')
    await expectValue(wheel, 179)

    control.clearRequests()
    // The lamp is off from here on. A favourite can still be marked, but no colour may go out, and
    // brightness is sent from the pad alone.
    await app.tap('B')
    await drag(wheel, { to: { y: 0 } })
    await drag(level, { to: { x: 0 } })
    await dragToEnd(slider(app, '亮度'))
    await app.settle()
    await expect(app.role('radio', 'B')).toBeChecked()
    expect(control.requests('controlDeviceBack')).toEqual([])
    expect(await takeSent(app, control)).toEqual(size === 'pad' ? ['100'] : [])
  },
)

test.for(['phone', 'pad'] as const)(
  '%s: the level dims the favourite just chosen, though the lamp is slow to report it',
  async (size, { start, control }) => {
    // The lamp no longer acts on commands, so no report brings the red back to the app. The level
    // must build on the colour just chosen: 65535 is 0x00FFFF, Home makes it 0x00FF00, and End
    // restores it.
    control.device(LAMP).traits.onCommand = () => undefined
    const app = await start({ size, device: LAMP })
    await app.tap('R')
    await slider(app, '颜色亮度').press('Home')
    await slider(app, '颜色亮度').press('End')
    expect(await takeSent(app, control, 'controlDeviceBack')).toEqual(['65535', '65280', '65535'])
    await expectValue(slider(app, '颜色'), 0)
  },
)

test.for(['phone', 'pad'] as const)('%s: up to ten favourite colours are kept', async (size, { start }) => {
  const nine = Array.from({ length: 9 }, (_, index) => own({ h: index * 10, s: 100, b: 100 }))
  const app = await start({
    size,
    device: LAMP,
    storage: { localFavoriteColor: [null, own('red'), ...nine] },
  })
  await expect(app.role('radio')).toHaveCount(13)

  await app.tap('收藏颜色')
  // The first tap saved the tenth colour, so this one has to be turned down and leave the list as
  // it is.
  await app.tap('收藏颜色')
  await app.expectToast('已保存到最大限度!')
  expect(await app.stored('localFavoriteColor')).toEqual([...nine, own(BLUE)])

  await app.tap('W')
  await expect(app.button('删除颜色')).toBeDisabled()
  // #ff0000 is hue 0 at full saturation and level, the first of the nine, so deleting it leaves
  // nine.slice(1) and the blue.
  await app.tap('收藏的颜色 #ff0000')
  await app.tap('删除颜色')
  await expect(app.button('删除颜色')).toBeDisabled()
  expect(await app.stored('localFavoriteColor')).toEqual([...nine.slice(1), own(BLUE)])
})

test.for(['phone', 'pad'] as const)(
  '%s: a lamp without a switch takes a colour, and does not look switched off',
  async (size, { start, control }) => {
    const lamp = control.device(LAMP)
    lamp.equipment_act = lamp.equipment_act.filter(({ act_name }) => act_name !== '开关')
    const app = await start({ size, device: LAMP })
    await drag(slider(app, '颜色'), { to: { x: -0.1 } })
    await dragToEnd(slider(app, '白光'))
    expect(await takeSent(app, control, 'controlDeviceBack')).toEqual([String(0x7fffff)])
    // A missing switch must not be read as one that is off, so neither class that marks a dimmed
    // page may appear.
    await expect(app.css('.turn-off, .control-frame--dimmed')).toHaveCount(0)
  },
)

test('the report of an older command does not undo the newer one on screen', async ({ start, control }) => {
  control.device(LAMP).traits.onCommand = () => undefined
  const app = await start({ device: LAMP })
  const [wheel, brightness] = [slider(app, '颜色'), slider(app, '亮度')]
  await brightness.press('Home')
  await app.tap('G')
  await app.settle()

  const replies = [control.holdNext('controlDevice'), control.holdNext('controlDeviceBack')]
  await brightness.press('End')
  await app.tap('R')
  await control.waitForRequest('controlDeviceBack', 2)
  // The first two reports repeat the older commands, Home and G, while End and R are still
  // unanswered. The white report comes last as a marker: when 30 is shown, the stale ones have
  // been received and must have changed nothing.
  control.report(LAMP, '亮度', 0)
  control.report(LAMP, '颜色', 5570559)
  control.report(LAMP, '白光', 30)
  await expectValue(slider(app, '白光'), 30)
  await expectValue(brightness, 100)
  await expectValue(wheel, 0)
  for (const reply of replies) reply()
  await app.settle()
  await expectValue(brightness, 100)
  await expectValue(wheel, 0)
})
