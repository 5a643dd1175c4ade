/*
 * Works the climate screens of air conditioners, floor heating, fresh air and combined controllers
 * on phone and pad, and judges them by the commands that reach the simulated server. A test shapes
 * a device through `control`, opens its screen, then taps, drags or presses keys. Afterwards it
 * compares the raw values from `sent` or the name=value texts from takeCommands. `sent` leaves the
 * log as it is and takeCommands empties it, so their order decides what a later check sees. Where
 * the timing of reports matters, the device's onCommand is silenced and the test reports by hand.
 */
import type { Control } from '../../simulator'
import { choice, device, level, power, raw, setting, toggle } from '../../simulator/kit'
import { drag, expect, test, type App } from '../kit'
import { takeCommands } from './commands'
import { openPanel } from './panelsKit'

async function sent(app: App, control: Control) {
  // Settling first lets commands that are still under way reach the log before it is read.
  await app.settle()
  return control.requests('controlDevice').map(({ fields }) => fields.value)
}

const SIZES = ['phone', 'pad'] as const

const expectChosen = (app: App, name: string) =>
  expect(app.button(name)).toHaveAttribute('aria-pressed', 'true')
const dialOf = (app: App) => app.role('slider', '温度')
const expectDial = (app: App, degrees: number) =>
  expect(dialOf(app)).toHaveAttribute('aria-valuenow', String(degrees))

test('phone: the air conditioner is turned by its knob alone, and reports wait for the finger', async ({
  start,
  control,
}) => {
  const AIR = '客厅空调'
  control.report(AIR, '温度', 23)
  const app = await start({ device: AIR })
  await expect(app.text('24.50℃')).toBeVisible()
  control.report(AIR, '室温', 26.5)
  await expect(app.text('26.5℃')).toBeVisible()

  const [left, top] = [
    { x: 0.065, y: 0.5 },
    { x: 0.5, y: 0.06 },
  ]
  // At 23 degrees the knob stands at `left`. This drag starts away from it and must change
  // nothing; the next one takes hold of the knob, and `top` means 30.
  await drag(dialOf(app), { from: top, to: left })
  await drag(dialOf(app), { from: left, to: top, release: false })
  await expect(app.text('30℃')).toBeVisible()
  // Arrives while the mouse button is still down: the dial stays at 30, nothing is sent yet, and
  // the release sends 30 and not 18.
  control.report(AIR, '温度', 18)
  expect(await sent(app, control)).toEqual([])
  await expectDial(app, 30)
  await app.page.mouse.up()
  expect(await sent(app, control)).toEqual(['30'])

  control.refuseNext('controlDevice', '设备正忙')
  await dialOf(app).press('ArrowDown')
  await app.expectToast('设备正忙')
  await expectDial(app, 29)
  // Ten degrees is below the scale, so the dial stands at its lowest degree, 16.
  control.report(AIR, '温度', 10)
  await expectDial(app, 16)

  await app.tap('制热')
  await expectChosen(app, '制热')
  await app.tap('高速')
  await expectChosen(app, '高速')
  // No option has this value, so 制热 has to stay marked as chosen.
  control.report(AIR, '模式', 99)
  await app.role('switch', '开关').click()
  await expect(app.role('switch', '开关')).toHaveAttribute('aria-checked', 'false')
  await expectChosen(app, '制热')
  expect((await takeCommands(app, control)).join(' ')).toBe('温度=30 温度=29 模式=制热 风速=高速 开关=关')
})

test('pad: the air conditioner knows its options by name, and rests while it is off', async ({
  start,
  control,
}) => {
  // Builds a choice whose options have a label apart from their name: { 制冷: '凉爽' } becomes name
  // 制冷, show_name 凉爽 and value '0'. The screen shows the label, while commands and reports use the
  // name.
  const labelled = (name: string, labels: Record<string, string>) =>
    choice(name, Object.keys(labels), undefined, {
      value_range: JSON.stringify(
        Object.entries(labels).map(([name, show_name], value) => ({ name, show_name, value: String(value) })),
      ),
    })
  control.addDevice(
    device('阁楼空调', '客厅', 1, [
      power(true),
      level('温度', 16, 32, 26.5),
      labelled('模式', { 制冷: '凉爽', 制热: '温暖', 节能: '省电' }),
      labelled('风速', { 高速: '三档', 低速: '一档' }),
    ]),
  )
  const app = await start({ size: 'pad', device: '阁楼空调' })
  await expect(app.text('26.5℃')).toBeVisible()
  // It measures nothing, and 0℃ would be a lie.
  await expect(app.text('--℃')).toBeVisible()
  // The text keeps the half degree, but the dial takes whole degrees and rounds 26.5 up to 27.
  await expectDial(app, 27)

  await app.tap('温暖')
  await app.button(/风速/).click()
  await expect(app.picture('c_speed_hot_1_on')).toBeVisible()
  await drag(dialOf(app), { from: { x: 0.5, y: 0.1 }, to: { x: 0.9, y: 0.98 } })
  expect(await takeCommands(app, control)).toEqual(['模式=制热', '风速=低速', '温度=32'])

  control.report('阁楼空调', '模式', '节能')
  await expect(app.text('省电')).toBeVisible()
  await expect(app.button('温暖')).toHaveAttribute('aria-pressed', 'false')

  await app.role('switch', '开关').click()
  await expect(app.text('关闭')).toBeVisible()
  // The unit is off from here on, so mode, speed and dial send nothing, and the log holds just the
  // 0 of the switch. The dial still moves to 24 on screen.
  await app.tap('凉爽')
  await app.button(/风速/).click()
  await dialOf(app).click({ position: { x: 200, y: 25 } })
  await expectDial(app, 24)
  expect(await sent(app, control)).toEqual(['0'])
  // Once the unit is on again, the 24 that was never sent gives way to the last real setting, 32.
  control.report('阁楼空调', '开关', '开')
  await expectDial(app, 32)
})

test('phone: floor heating beyond its bounds stands at the nearest degree', async ({ start, control }) => {
  control.report('公寓地暖', '温度', 35)
  const app = await start({ device: '公寓地暖' })
  await expect(app.text('32℃')).toBeVisible()
  // The reported 35 was brought down to 32, the upper bound, so plus has nowhere to go and sends
  // nothing. Minus then sends 31, and the click on the dial adds no command.
  await app.tap('＋')
  await app.tap('－')
  await dialOf(app).click({ position: { x: 200, y: 250 } })
  expect(await sent(app, control)).toEqual(['31'])
  await expect(app.picture('valve-on')).toBeVisible()

  await drag(dialOf(app), { from: { x: 0.9, y: 0.5 }, to: { x: 0.05, y: 0.6 } })
  await expect(app.text('16℃')).toBeVisible()
  await expect(app.picture('valve-off')).toBeVisible()
  await app.tap('＋')
  await app.role('switch', '开关').click()
  expect(await takeCommands(app, control)).toEqual(['温度=31', '温度=16', '温度=17', '开关=关'])
})

test.for([
  { device: 'writes 19 as 19.0', delay: 1, decimals: '.0' },
  { device: 'reports five seconds late', delay: 5, decimals: '' },
])('every tap on plus counts on a device that $device', async ({ delay, decimals }, { start, control }) => {
  const HEATING = '客厅地暖'
  control.device(HEATING).traits.onCommand = () => undefined
  control.report(HEATING, '温度', 18)
  const app = await start({ device: HEATING })
  await expect(app.text('18℃')).toBeVisible()
  await app.stopClock()
  // Each round is one second. The first eight tap plus, and after `delay` seconds each round also
  // reports the degree tapped that long ago. With a delay of 5, round 6 taps up to 24 while the
  // report says 19, and the screen must keep 24. The extra rounds let the last reports come in,
  // ending at 26.
  for (let second = 1; second <= 8 + delay; second++) {
    if (second <= 8) await app.tap('＋')
    if (second > delay) control.report(HEATING, '温度', `${18 + second - delay}${decimals}`)
    await app.settle()
    await app.wind(1000)
    await expect(app.text(`${18 + Math.min(second, 8)}℃`)).toBeVisible()
  }
  expect(await takeCommands(app, control)).toEqual(
    [19, 20, 21, 22, 23, 24, 25, 26].map((degrees) => `温度=${degrees}`),
  )
})

test('taps on plus also count with an alarm between them and the report', async ({ start, control }) => {
  const HEATING = '客厅地暖'
  control.device(HEATING).traits.onCommand = () => undefined
  control.report(HEATING, '温度', 18)
  const app = await start({ device: HEATING })
  await expect(app.text('18℃')).toBeVisible()
  await app.stopClock()
  await app.tapEach('＋', '＋')
  await expect(app.text('20℃')).toBeVisible()
  await app.settle()
  control.clearRequests()
  // Closing the alarm makes the screen read the device again, and the device still says 18 because
  // it never reported. The 20 has to outlive that, so that the next tap sends 21 and not 19.
  control.alarm()
  await app.tap('关闭')
  await control.waitForRequest('getDeviceDetail')
  await app.settle()
  await expect(app.text('20℃')).toBeVisible()
  await app.tap('＋')
  expect(await takeCommands(app, control)).toEqual(['温度=21'])
  // No tap asked for 25, so it can't be a late echo of a command, and the screen takes it over.
  control.report(HEATING, '温度', 25)
  await expect(app.text('25℃')).toBeVisible()
})

test("pad: every tap on the air conditioner's speed counts, however slow the server", async ({
  start,
  control,
}) => {
  control.device('客厅空调').traits.onCommand = () => undefined
  const app = await start({ size: 'pad', device: '客厅空调' })
  // The second tap falls before the first is answered. It has to go on from the speed just tapped,
  // 高速, to 自动, instead of sending 高速 twice.
  const answer = control.holdNext('controlDevice')
  await app.button(/风速/).click()
  await app.button(/风速/).click()
  answer()
  await expect(app.button(/风速/)).toContainText('自动')
  expect(await takeCommands(app, control)).toEqual(['风速=高速', '风速=自动'])
})

test('pad: the floor heating is set by its dial while it is on', async ({ start, control }) => {
  const app = await start({ size: 'pad', device: '客厅地暖' })
  await drag(dialOf(app), { from: { x: 0.5, y: 0.1 }, to: { x: 0.9, y: 0.98 } })
  await expectDial(app, 32)
  await app.role('switch', '开关').click()
  await expect(app.role('switch', '开关')).not.toBeChecked()
  // Home would go to the lowest degree, but the heating is off, so no third command may appear.
  await dialOf(app).press('Home')
  expect(await takeCommands(app, control)).toEqual(['温度=32', '开关=关'])
})

test('pad: a temperature chosen while the heating is off is gone once it is on', async ({
  start,
  control,
}) => {
  const HEATING = '客厅地暖'
  control.device(HEATING).traits.onCommand = () => undefined
  control.report(HEATING, '开关', '关')
  control.report(HEATING, '温度', 18)
  const app = await start({ size: 'pad', device: HEATING })
  await expectDial(app, 18)
  // With the heating off, the dial moves on screen and sends nothing. Switching on brings back the
  // reported 18, and the switch is the only command.
  await dialOf(app).press('End')
  await expectDial(app, 32)
  await app.role('switch', '开关').click()
  await expect(app.role('switch', '开关')).toBeChecked()
  await expectDial(app, 18)
  expect(await takeCommands(app, control)).toEqual(['开关=开'])
})

test.for(SIZES)(
  '%s: a device without a switch is set like one that is on',
  async (size, { start, control }) => {
    const app = await start({ size, entry: 'blank' })
    // The expected commands also steer the loop: 温度 in the text makes it press End, and 模式=排风
    // makes it tap 排风.
    const devices = { 客厅空调: '温度=30 模式=制热', 客厅地暖: '温度=32', 全屋新风: '模式=排风' }
    for (const [name, commands] of Object.entries(devices)) {
      const device = control.device(name)
      device.traits.onCommand = undefined
      // Taken out before the screen opens, so the app meets a device that never had a switch,
      // which must not be read as one that is off.
      device.equipment_act = device.equipment_act.filter(({ act_name }) => act_name !== '开关')
      await app.openDevice(name)
      if (commands.includes('温度')) await dialOf(app).press('End')
      // The group runs to the end of the text, so a mode has to stand last in its entry. Without
      // one the loop does nothing.
      for (const [, mode = ''] of commands.matchAll(/模式=(.*)/g)) await app.tap(mode)
      expect((await takeCommands(app, control)).join(' ')).toBe(commands)
      await expect(app.text('关闭')).toBeHidden()
      await app.back()
    }
  },
)

test.for(SIZES)('%s: a device without functions says so', async (size, { start, control }) => {
  const app = await start({ size, entry: 'blank' })
  for (const name of ['客厅空调', '客厅地暖', '全屋新风', '二楼新风控制器', '次卧温控器']) {
    control.device(name).equipment_act = []
    await app.openDevice(name)
    await expect(app.text(/^(暂无数据|未设置显示的设备!)$/)).toBeVisible()
    await app.back()
  }
})

test('phone: the fresh-air wheel sends what a hand chose, never what was reported', async ({
  start,
  control,
}) => {
  const app = await start({ device: '全屋新风' })
  const wheel = app.role('spinbutton', '风速')
  await wheel.press('ArrowDown')
  await app.tap('排风')
  await expectChosen(app, '排风')
  control.report('全屋新风', '风速', '高速')
  await expect(wheel).toHaveAttribute('aria-valuetext', '高速')
  // Gives a delayed command time to go out, in case the wheel took the reported 高速 for a choice.
  // The log must show 中速 alone.
  await app.wind(1000)
  await app.role('switch', '开关').click()
  expect(await takeCommands(app, control)).toEqual(['风速=中速', '模式=排风', '开关=关'])
})

test('pad: an unknown fresh-air speed is sent only once a touch has chosen one', async ({
  start,
  control,
}) => {
  control.report('全屋新风', '风速', 9)
  const app = await start({ size: 'pad', device: '全屋新风' })
  const arc = app.role('slider', '风速')
  // This touch chooses no speed, and the reported 9 is not a known one, so nothing may be sent.
  // The next touch lands on 高速 and sends it.
  await arc.click({ position: { x: 8, y: 160 } })
  expect(await sent(app, control)).toEqual([])
  await arc.click({ position: { x: 368, y: 100 } })
  await expect(arc).toHaveAttribute('aria-valuetext', '高速')
  await app.tap('内循环')
  await expectChosen(app, '内循环')
  await app.role('switch', '开关').click()
  expect(await takeCommands(app, control)).toEqual(['风速=高速', '循环=内循环', '开关=关'])
})

test.for(['phone', 'pad'] as const)(
  '%s: a fresh-air controller offers speeds in a manual mode only',
  async (size, { start, control }) => {
    const app = await start({ size, device: '二楼新风控制器' })
    await expect(app.text('0.12mg/m³')).toBeVisible()
    await app.tap('高速')
    await expectChosen(app, '高速')
    await app.tap('自动')
    await expect(app.button('高速')).toBeHidden()
    // Whole micrograms are shown and the fraction is cut off: 12.7 reads 12, not 13.
    control.report('二楼新风控制器', 'PM2.5', 12.7)
    // Back in the manual mode the speeds return, with the one chosen before still marked.
    control.report('二楼新风控制器', '模式', '手动')
    await expectChosen(app, '高速')
    await expect(app.text('12ug/m³')).toBeVisible()
    await app.role('switch', '开关').click()
    expect(await takeCommands(app, control)).toEqual(['风速=高速', '模式=自动', '开关=关'])
  },
)

test.for(['phone', 'pad'] as const)(
  '%s: the master switch rules the parts, wherever it is listed',
  async (size, { start, control }) => {
    control.addDevice(
      device('阁楼温控器', '客厅', 44, [
        toggle('空调开关', true),
        level('设置温度', 16, 32, 35),
        choice('空调风速', { 低速: '01', 中速: '02' }, '低速', { value_type: 2 }),
        toggle('总开关', true),
        setting(raw('空调显示开关', '1')),
      ]),
    )
    const app = await start({ size, device: '阁楼温控器' })
    await expect(app.role('switch', '开关')).toBeChecked()
    // The device starts at 35, above its range, so one step down leads to the upper bound 32 and
    // not to 34.
    await app.tap('降低温度')
    await app.tap('中速')
    await expectChosen(app, '中速')
    await drag(app.role('slider', '温度调节'), { to: { x: 0.37 } })
    await expect(app.text('21℃')).toBeVisible()

    await app.role('switch', '总开关').click()
    await expect(app.button('降低温度')).toBeDisabled()
    // With the master off, the pad goes on showing the part's own switch as on, while the phone
    // shows it as off.
    await expect(app.role('switch', '开关')).toHaveAttribute('aria-checked', String(size === 'pad'))
    await app.role('switch', '开关').click()
    await app.tap('低速')
    // In order: 32 from the step down, 2 for 中速, which the device lists as '02', 21 from the drag
    // and 0 from the master switch. The two taps after that add nothing.
    expect(await sent(app, control)).toEqual(['32', '2', '21', '0'])
  },
)

/** For each part: what is tapped after its switch, and all that must be sent. */
const PARTS = [
  ['空调', ['升高温度', '除湿', '高速'], '空调开关=开 设置温度=26 空调模式=除湿 空调风速=高速'],
  ['地暖', ['升高温度'], '地暖开关=开 地暖温度=23'],
  ['新风', ['排风', '中速'], '新风开关=开 新风模式=排风 新风风速=中速'],
] as const

test.for(['phone', 'pad'] as const)(
  '%s: each part of a controller works its own functions',
  async (size, { start, control }) => {
    const app = await start({ size, entry: 'blank' })
    for (const controller of ['次卧温控器', '影音室温控器']) {
      // Makes sure that the switch tapped below turns the part on, as the expected 空调开关=开
      // requires.
      control.report(controller, '空调开关', '关')
      await app.openDevice(controller)
      for (const [part, taps, commands] of PARTS) {
        await app.role('tab', part).click()
        await app.wind(500)
        await app.role('switch', '开关').click()
        await expect(app.role('switch', '开关')).toBeChecked()
        await app.tapEach(...taps)
        expect((await takeCommands(app, control)).join(' ')).toBe(commands)
      }
      await app.back()
    }
  },
)

test.for(['phone', 'pad'] as const)(
  '%s: a part that appears before the one on screen does not take its place',
  async (size, { start, control }) => {
    // This value takes 空调 out of the tabs; a kind such as 水机 brings it back, ahead of the others.
    control.report('次卧温控器', '空调', '不勾选')
    const app = await start({ size, device: '次卧温控器' })
    await expect(app.role('tab')).toHaveText(['地暖', '新风'])
    control.report('次卧温控器', '空调', '水机')
    await expect(app.role('tab')).toHaveText(['空调', '地暖', '新风'])
    // 地暖 was the first tab and is now the second. A selection remembered by position would send
    // the air conditioner's temperature here.
    await app.tap('升高温度')
    expect(await takeCommands(app, control)).toEqual(['地暖温度=23'])
  },
)

test.for(['phone', 'pad'] as const)(
  "%s: a controller's limits, calibrations and parts are set",
  async (size, { start, control }) => {
    const PANEL = '次卧温控器'
    const app = await start({ size, device: PANEL })
    await app.role('tab', '地暖').click()
    if (size === 'phone') await app.tap('设备设置')
    await app.tap('功能设置')

    await app.button(/地暖温度上限/).click()
    await app.role('spinbutton').press('ArrowDown')
    // The refused limit leaves the picker open with its choice, so a second 确定 sends 31 again
    // without another key press.
    control.refuseNext('setTempLimit', '面板正忙')
    await app.tap('确定')
    await app.expectToast('面板正忙')
    await app.tap('确定')
    await expect(app.role('spinbutton')).toBeHidden()
    expect(control.value(PANEL, '地暖温度上限')).toBe('31')
    await app.settle()
    await expect(app.button(/地暖温度上限\s*31℃/)).toBeVisible()

    // Drops both attempts at the upper limit, so the list at the end begins with the lower one.
    control.clearRequests()
    for (const row of [/地暖温度下限/, /温度传感器矫正/]) {
      await app.button(row).click()
      await app.role('spinbutton').press('ArrowDown')
      await app.tap('确定')
      await expect(app.role('spinbutton')).toBeHidden()
      await app.settle()
    }

    // 40 is shown as reported but lies beyond what can be picked, so confirming without a change
    // sends 9.
    control.report(PANEL, '湿度校准', 40)
    await app.button(/湿度传感器矫正\s*40%/).click()
    await app.tap('确定')
    await expect(app.button(/湿度传感器矫正\s*9%/)).toBeVisible()

    await app.role('radio', '氟机').click()
    await expect(app.role('radio', '氟机')).toBeChecked()
    // Taking away 空调 hides the choice of its kind as well, and leaves two tabs with 地暖 still
    // selected.
    await app.role('checkbox', '空调').click()
    await expect(app.role('radio', '氟机')).toBeHidden()
    await app.tap('返回')
    await expect(app.role('tab')).toHaveCount(2)
    await expect(app.role('tab', '空调')).toBeHidden()
    await expect(app.role('tab', '地暖')).toHaveAttribute('aria-selected', 'true')
    expect((await takeCommands(app, control)).join(' ')).toBe(
      'editAct 地暖温度下限=17 温度校准=1 湿度校准=9 空调=氟机 空调=不勾选',
    )
  },
)

test.for(['phone', 'pad'] as const)(
  '%s: a controller that is read again gains and loses functions',
  async (size, { start, control }) => {
    const panel = control.device('次卧温控器')
    const all = panel.equipment_act
    // Filters the full list each time. The second call therefore gives 室温 back as well as taking
    // 空调风速 away.
    const without = (name: string) => all.filter((fn) => fn.act_name !== name)
    panel.equipment_act = without('室温')
    const app = await start({ size, device: '次卧温控器' })
    if (size === 'phone') await app.tap('设备设置')
    await app.tapEach('功能设置', /温度传感器矫正/)
    panel.equipment_act = without('空调风速')
    // Confirming makes the app read the controller again, which is how the changed list reaches an
    // open screen.
    await app.tap('确定')
    await expect(app.role('spinbutton')).toBeHidden()
    await app.settle()
    await app.tap('返回')
    control.report('次卧温控器', '室温', 11)
    await expect(app.text(/^11\.0/)).toBeVisible()
    await expect(app.text('风速调节')).toBeHidden()
  },
)

test.for(['phone', 'pad'] as const)(
  '%s: every climate screen survives damaged functions',
  async (size, { start, control }) => {
    // Every function has the value 'x' and a range that breaks off after its first brace, except
    // 温度, whose range can be parsed but has a min of 9 above its max of 1.
    const damaged = ['开关', '温度', '模式', '风速', '室温', '湿度', 'TVOC', '设置温度', '空调模式'].map(
      (name) =>
        raw(name, 'x', {
          value_range: name === '温度' ? '[{"name":"min","value":9},{"name":"max","value":1}]' : '{',
        }),
    )
    const app = await start({ size, entry: 'blank' })
    for (const category of [1, 5, 6, 51, 43]) {
      control.addDevice(
        device(`坏设备${category}`, '客厅', category, [...damaged, setting(raw('空调', '0'))]),
      )
      await app.openDevice(`坏设备${category}`)
      await expect(app.role('heading', new RegExp(`坏设备${category}`))).toBeVisible()
      // Either word in the text would mean that a damaged value had been calculated with or
      // printed.
      await expect(app.text(/NaN|undefined/)).toHaveCount(0)
      await app.back()
    }
  },
)

test("pad: a panel's page sets the limits of both parts, and follows the panel", async ({
  start,
  control,
}) => {
  const PANEL = '次卧温控器'
  control.report(PANEL, '空调', '不勾选')
  const app = await openPanel(start, control, 'pad', PANEL)
  await app.tap('功能设置')
  await app.button(/地暖温度下限/).click()
  await app.role('spinbutton').press('ArrowDown')
  await app.tap('确定')
  await expect(app.button(/地暖温度下限\s*17℃/)).toBeVisible()
  // Reported by the panel while its settings are open, so the row must change without being read
  // anew by hand.
  control.report(PANEL, '空调温度上限', 28)
  await expect(app.button(/空调温度上限\s*28℃/)).toBeVisible()

  await app.role('checkbox', '空调').click()
  await expect(app.role('radio', '水机')).toBeChecked()
  // 地暖 comes twice, first to untick it and then to tick it again, hence 不勾选 and later 勾选 in the
  // list below.
  for (const part of ['地暖', '新风', '地暖']) {
    await app.role('checkbox', part).click()
    // Lets one change come to rest before the next click, so that each starts from the state the
    // last one left.
    await app.settle()
  }
  expect((await takeCommands(app, control)).join(' ')).toBe(
    'editAct 地暖温度下限=17 空调=水机 地暖=不勾选 新风=不勾选 地暖=勾选',
  )
  await app.tap('关闭')
  await expect(app.text('面板模式选择')).toBeHidden()
  await expect(app.text('通用设置')).toBeVisible()
})

test("an unanswered limit doesn't block the controller's other limits", async ({ start, control }) => {
  const app = await start({ size: 'pad', device: '次卧温控器' })
  // The first limit never gets an answer. The second 确定 must not send it again, and 取消 has to free
  // the page so that another limit can be opened and set.
  control.swallowNext('setTempLimit')
  await app.tapEach('功能设置', /空调温度上限/, '确定', '确定', '取消', /空调温度下限/)
  expect(control.requests('setTempLimit')).toHaveLength(1)
  await app.role('spinbutton').press('ArrowDown')
  await app.tap('确定')
  await expect(app.button(/空调温度下限\s*17℃/)).toBeVisible()
})
