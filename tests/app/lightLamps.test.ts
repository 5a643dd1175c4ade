/*
 * Operates the lamp pages on phone and pad and compares two things: the commands that reach the
 * simulator, and what the controls show once replies and reports come in. Most tests act on a
 * slider or switch and then call takeSent, which waits for the replies, returns the values and
 * empties the request log, so an expectation covers just the actions since the previous call.
 * Reports are injected at chosen moments to settle whether the finger, the reply or the lamp
 * decides what is shown. Some tests alter the simulated device before the start, because the page
 * builds its controls from that data.
 */
import { device, level, power, raw } from '../../simulator/kit'
import { drag, expect, test } from '../kit'
import { dragToEnd, expectValue, slider, takeSent, turnRing } from './lightKit'

const LAMP = '电视墙灯带'

test('phone: the ring sends once when the finger lifts, and a report wins', async ({ start, control }) => {
  const app = await start({ device: LAMP })
  const ring = slider(app, '亮度')
  await expect(app.text('客厅 | 电视墙灯带')).toBeVisible()

  await turnRing(ring, 20, 40)
  // The first turn was let go at 40, while this one is still held at 75. No request may exist
  // until the mouse goes up, and the first one to arrive must carry 75.
  await turnRing(ring, 60, 75, false)
  control.report(LAMP, '亮度', 10)
  // The temperature report follows the brightness report and serves as a marker: once 3000K is
  // shown, the 10 has had its chance to move the ring, so 75% means that the held finger wins.
  control.report(LAMP, '色温', 3000)
  await expect(app.button('色温: 3000K')).toBeVisible()
  await expect(ring).toContainText('75%')
  expect(control.requests('controlDevice')).toEqual([])
  await app.page.mouse.up()
  const { equipment_id, gateway_id, ref_num, types } = control.record(LAMP)
  const { fields } = await control.waitForRequest('controlDevice')
  expect(fields).toEqual({ equipment_id, gateway_id, ref_num, types, is_set: 1, num: '2', value: '75' })
  await app.settle()

  // The reply is held back so that the lamp's 30 arrives between the command for 50 and its reply.
  // The late reply must not put 50 back.
  const reply = control.holdNext('controlDevice')
  await turnRing(ring, 75, 50)
  await control.waitForRequest('controlDevice', 2)
  control.report(LAMP, '亮度', 30)
  await expectValue(ring, 30)
  reply()
  await app.settle()
  await expectValue(ring, 30)

  // A refusal brings a toast but leaves the ring at 45; the next report from the lamp is what
  // corrects it to 30.
  control.refuseNext('controlDevice', '设备正忙')
  await turnRing(ring, 30, 45)
  await app.expectToast('设备正忙')
  await expectValue(ring, 45)
  control.report(LAMP, '亮度', 30)
  await expectValue(ring, 30)

  // Values outside the range still need a sensible display: 120 is shown as 100, and a temperature
  // of 0 as 6500K.
  control.report(LAMP, '亮度', 120)
  control.report(LAMP, '色温', 0)
  await expect(app.button('色温: 6500K')).toBeVisible()
  await expectValue(ring, 100)
})

test('phone: strips, the switch and a typed colour temperature', async ({ start, control }) => {
  const app = await start({ device: LAMP })
  // Both drags end slightly outside their strip, at 1.02 and -0.02 of its width, so the values
  // must stop at the ends. For the colour that is 255, a high byte of 0 and a low byte of 255.
  await dragToEnd(slider(app, '色温'))
  await drag(slider(app, '颜色'), { to: { x: -0.02 } })
  expect(await takeSent(app, control)).toEqual(['6500', '255'])

  await app.tap('开关')
  await expect(app.text('OFF')).toBeVisible()
  // With the lamp off, the phone's strip sends nothing, so the switch's 0 is the one value taken.
  await drag(slider(app, '色温'), { to: { x: 0.1 } })
  expect(await takeSent(app, control)).toEqual(['0'])

  await app.tap('色温: 6500K')
  await expect(app.role('textbox', '色温值')).toHaveValue('6500')
  await app.role('textbox', '色温值').fill('')
  await app.tap('确定')
  await app.expectToast('请输入正确的值!')
  await app.role('textbox', '色温值').fill('3300K')
  // The refused attempt must leave the dialog open with its text, since the second 确定 follows
  // without retyping. The K typed after 3300 does no harm.
  control.refuseNext('controlDevice', '设备正忙')
  await app.tap('确定')
  await app.expectToast('设备正忙')
  await app.wind(2000)
  await app.tap('确定')
  await expect(app.dialog).toBeHidden()
  await expect(app.button('色温: 3300K')).toBeVisible()
})

test('phone: without a brightness the ring sets the colour, or else the temperature', async ({
  start,
  control,
}) => {
  const app = await start({ device: '次卧暖光灯' })
  // The figures fit a range of 2700 to 6500: position 34 gives 2700 + 0.34 * 3800 = 3992, and
  // position 50 gives 4600.
  await expect(slider(app, '色温')).toContainText('3992K')
  await turnRing(slider(app, '色温'), 34, 50)
  expect(await takeSent(app, control)).toEqual(['4600'])
  await expectValue(slider(app, '色温'), 50)

  // This brightness exists but doesn't count, because of its is_show entry. One slider remains,
  // and the colour takes it ahead of the temperature.
  const hidden = raw('亮度', '50', { value_range: '[{"name":"is_show","value":"1"}]' })
  const functions = [power(true), hidden, level('色温', 2700, 6500, 4000), level('颜色', 0, 65535, 21759)]
  control.addDevice(device('无级彩灯', '客厅', 29, functions))
  await app.openDevice('无级彩灯')
  await expect(app.text('RGB')).toBeVisible()
  await expect(app.role('slider')).toHaveCount(1)
  // The start value 21759 is 84 * 256 + 255 and lies at position 42. The high byte grows as the
  // position falls, reaching 127 at 25, while the low byte stays 255.
  await turnRing(slider(app, '颜色'), 42, 25)
  expect(await takeSent(app, control)).toEqual([String(127 * 256 + 255)])
  await expectValue(slider(app, '颜色'), 25)
})

test.for(['phone', 'pad'] as const)(
  '%s: damaged ranges send nothing and show no nonsense',
  async (size, { start, control }) => {
    // Each function is damaged differently: a range that isn't valid JSON, a level that isn't a
    // number, a minimum above the maximum, and a colour that is a word.
    const broken = [
      raw('开关', '1', { value_range: '{' }),
      raw('亮度', 'x'),
      level('色温', 6500, 2700, 4000),
      raw('颜色', 'red'),
    ]
    control.addDevice(device('坏灯', '客厅', 29, broken))
    const app = await start({ size, device: '坏灯' })
    await app.tap('开关')
    await dragToEnd(slider(app, '色温'))
    expect(await takeSent(app, control)).toEqual([])
    expect(await app.page.content()).not.toMatch(/NaN|undefined/)
  },
)

test('pad: the sliders and the wheel work while the lamp is off, and a tap picks nothing', async ({
  start,
  control,
}) => {
  control.report(LAMP, '开关', '关')
  const app = await start({ size: 'pad', device: LAMP })
  await expect(app.picture('c_lamp_off')).toBeVisible()
  await dragToEnd(slider(app, '亮度'))
  await dragToEnd(slider(app, '色温'))
  // A click without movement must send nothing, so the three values below belong to the three
  // drags. The last, 32639, is 127 * 256 + 127: unlike the phone's ring, the wheel also sets the
  // low byte.
  await slider(app, '颜色').click()
  await drag(slider(app, '颜色'), { to: { x: 0.25 } })
  expect(await takeSent(app, control)).toEqual(['100', '6500', '32639'])

  // The pad prints the reported 150 as it is, where the phone's ring stops at 100.
  control.report(LAMP, '亮度', 150)
  control.report(LAMP, '开关', '开')
  await expect(app.picture('c_lamp_on')).toBeVisible()
  await expect(app.text('亮度 150%')).toBeVisible()
})

test('pad: only the switch of an Android lamp goes its own way', async ({ start, control }) => {
  const app = await start({ size: 'pad', device: '书房屏控灯' })
  await app.tap('开关')
  await expect(app.role('switch', '开关')).toBeChecked()
  // The switch travels as androidControl, which takeSent doesn't read by default. That is why the
  // list below holds nothing but the brightness.
  expect(control.requests('androidControl')[0]?.fields).not.toHaveProperty('gateway_id')
  await dragToEnd(slider(app, '亮度'))
  expect(await takeSent(app, control)).toEqual(['100'])
})

test('phone: each channel is switched by itself and keeps its state through a value without meaning', async ({
  start,
  control,
}) => {
  const app = await start({ device: '花园通断器' })
  const channel = (name: string) => app.role('switch', name)
  await app.tap('浇花')
  await expect(channel('浇花')).toBeChecked()
  const { ref_num, equipment_act } = control.record('花园通断器')
  expect(equipment_act.map(({ value }) => value)).toEqual(['1', '1', '0'])

  const report = (num: string, value: string) =>
    control.pushFrame({ action: 'push_equipment', topic: { number: ref_num, num }, payload: { value } })
  // 7 means neither on nor off, so 地灯 keeps the 1 it had, while the valid 1 for channel 3 switches
  // 喷泉 on.
  report('1', '7')
  report('3', '1')
  await expect(channel('地灯')).toBeChecked()
  await expect(channel('喷泉')).toBeChecked()
})

test.for([
  ['an administrator', 1, { device: LAMP }],
  ['a member', 0, { device: LAMP, account: 'member' }],
  ['the administrator of a KNX home', 0, { device: '公寓主灯', home: 'knx' }],
] as const)('%s is offered %i ways to the settings', async ([, count, options], { start }) => {
  const app = await start(options)
  // Waiting for the slider matters where the count is 0: before the page is drawn, a missing
  // button would prove nothing.
  await expect(slider(app, '亮度')).toBeVisible()
  await expect(app.button('设备设置')).toHaveCount(count)
})

test.for([
  ['phone', '电视插座', 'last'],
  ['phone', '客厅吊灯', 'last'],
  ['phone', '星空氛围灯', 'last'],
  ['pad', '电视插座', 'first'],
  ['pad', '星空氛围灯', 'first'],
] as const)(
  '%s: of two functions with one name, %s takes the %s',
  async ([size, name, which], { start, control }) => {
    control.report(name, '开关', '开')
    const functions = control.device(name).equipment_act
    // The twins share the names but get new numbers, for example 2 becomes 92. The accepted
    // numbers are worked out before the twins are pushed, so for 'first' they are the original
    // ones.
    const twins = functions.map((fn) => ({ ...fn, num: `9${fn.num}` }))
    const taken = (which === 'last' ? twins : [...functions]).map(({ num }) => num)
    functions.push(...twins)
    const app = await start({ size, device: name })
    await app.settle()
    // Pressing a key on each slider makes its function send something, so the number it uses can
    // be checked. Lamp colours may go out as controlDeviceBack, hence the two logs joined below.
    for (const strip of await app.role('slider').all()) await strip.press('ArrowLeft')
    await app.tap(name === '电视插座' ? '关闭' : '开关')
    await app.settle()
    const sent = [...control.requests('controlDevice'), ...control.requests('controlDeviceBack')]
    // Without this line the next check would also pass if nothing had been sent at all.
    expect(sent).not.toEqual([])
    expect(sent.filter(({ fields }) => !taken.includes(fields.num))).toEqual([])
  },
)
