/*
 * Checks how pictures, figures and buttons of motorised covers follow taps, replies and reports on
 * both screen sizes. Most tests silence the simulated device, so that movement on the page comes
 * from the app's own run or from a report the test sends. They then wait for the picture, stop the
 * clock and wind it by hand, which makes a position after a given time exact. The picture's label
 * tells where the cover is drawn and the figure tells the number shown, and the two may differ
 * during a run. Commands are read from the request log, in the order sent.
 */
import type { Control } from '../../simulator'
import { functionNamed } from '../../simulator/kit'
import { drag, expect, test, type App } from '../kit'
import { takeCommands } from './commands'

const SIZES = ['phone', 'pad'] as const

const picture = (app: App) => app.css('[role="img"][aria-label*="%"]')
const expectPicture = (app: App, label: string) => expect(picture(app)).toHaveAttribute('aria-label', label)
/**
 * The number sits in one of two elements, one of which puts a caption before it. The pattern is
 * anchored at both ends, so that 30 doesn't pass for 130, and '--' stands for an unknown position.
 */
const expectFigure = (app: App, figure: number | '--') =>
  expect(app.css('.figure__number, .field__caption')).toHaveText(new RegExp(`^(开启百分比: )?${figure}%$`))
const expectHighlight = (app: App, name: string) =>
  expect(app.button(name)).toHaveAttribute('aria-pressed', 'true')

/** A device that accepts commands and says nothing, so that the app's own runs can be watched. */
function silence(control: Control, name: string, ...without: string[]) {
  // This changes the simulated device in place and for the rest of the test, so functions to be
  // left out are named before the device is opened.
  const device = control.device(name)
  device.traits.onCommand = () => undefined
  device.equipment_act = device.equipment_act.filter(({ act_name }) => !without.includes(act_name))
  // The log is read anew at each call, so the returned function can be polled. It lists refused
  // commands too, and starts over when the log is cleared.
  return () =>
    control.requests('controlDevice').map(({ fields: { num, value } }) => {
      return `${device.equipment_act.find((fn) => fn.num === num)?.act_name} ${value}`
    })
}

async function stand(app: App) {
  // The picture has to be there before the clock stops, since from then on time passes only
  // through wind.
  await expect(picture(app)).toBeVisible()
  await app.stopClock()
}

/** Taps, waits for the reply and lets the picture run. */
async function run(app: App, name: string, ms = 0) {
  await app.tap(name)
  await app.settle()
  if (ms > 0) await app.wind(ms)
}

test.for(SIZES)(
  '%s: a curtain travels, reports on the way and can be paused',
  async (size, { start, control }) => {
    const app = await start({ size, device: '客厅窗帘' })
    await expectFigure(app, 30)
    await app.tap('关闭')
    // The curtain starts at 30 and closing leads to 100. Passing 35 shows that it reports on its
    // way, and staying below 100 after the pause shows that it was really stopped.
    await expect.poll(() => Number(control.value('客厅窗帘', '位置'))).toBeGreaterThan(35)
    await run(app, '暂停')

    const stoppedAt = Number(control.value('客厅窗帘', '位置'))
    expect(stoppedAt).toBeLessThan(100)
    await expectFigure(app, stoppedAt)
    await expectPicture(app, `布帘合上 ${stoppedAt}%`)
  },
)

test('phone: a curtain follows replies, reports and a finger on its picture', async ({ start, control }) => {
  const sent = silence(control, '客厅窗帘')
  const app = await start({ device: '客厅窗帘' })
  await stand(app)

  control.refuseNext('controlDevice', '设备正忙')
  await run(app, '关闭', 3000)
  await expectHighlight(app, '暂停')
  await expectPicture(app, '布帘合上 30%')

  // The picture runs at 10% a second, so two seconds take it from 30 to 50. The report of 45 then
  // ends the run: two more seconds leave it at 45.
  await run(app, '关闭', 2000)
  await expectHighlight(app, '关闭')
  await expectPicture(app, '布帘合上 50%')
  control.report('客厅窗帘', '位置', 45)
  await expectHighlight(app, '暂停')
  await app.wind(2000)
  await expectPicture(app, '布帘合上 45%')

  // The finger stays down, so the report of 80 may move neither the picture nor the figure. At
  // 0.147 of the width the curtain is 29% closed, twice that fraction, and the command goes out
  // only on release. The next drag ends past the right edge, which counts as 0.
  await drag(picture(app), { from: { x: 0.4 }, to: { x: 0.147 }, release: false })
  control.report('客厅窗帘', '位置', 80)
  await app.settle()
  await expectPicture(app, '布帘合上 29%')
  await expectFigure(app, 45)
  await app.page.mouse.up()
  await drag(picture(app), { from: { x: 0.6 }, to: { x: 1.02 } })
  await expect.poll(sent).toEqual(['开关 0', '开关 0', '位置 29', '位置 0'])
})

test.for([
  { device: '客厅窗帘', open: '打开', name: '布帘', at: 30, afterOneSecond: 20 },
  { device: '影音室卷帘', open: '上升', name: '卷帘', at: 100, afterOneSecond: 95 },
])(
  'pad: $device sets off at the tap, goes back when refused and stops at a pause',
  async (cover, { start, control }) => {
    silence(control, cover.device)
    const app = await start({ size: 'pad', device: cover.device })
    await stand(app)

    // The command gets no reply at all. The picture sets off at once regardless, runs for a second
    // (30 to 20 for the curtain, 100 to 95 for the slower shutter) and returns to its start after
    // the timeout.
    control.swallowNext('controlDevice')
    await app.tap(cover.open)
    await app.wind(1000)
    await expectPicture(app, `${cover.name}合上 ${cover.afterOneSecond}%`)
    await app.wind(60_000)
    await app.expectToast('请求超时！')
    await app.wind(2000)
    await expectPicture(app, `${cover.name}合上 ${cover.at}%`)

    await run(app, cover.open, 1000)
    // Three seconds after the pause the picture must still be where one second of running took it.
    await run(app, '暂停', 3000)
    await expectPicture(app, `${cover.name}合上 ${cover.afterOneSecond}%`)

    control.report(cover.device, '位置', 60)
    await app.settle()
    await app.wind(5000)
    await expectPicture(app, `${cover.name}合上 60%`)
  },
)

test('pad: a refused position does not pull the next run back', async ({ start, control }) => {
  silence(control, '客厅窗帘')
  const app = await start({ size: 'pad', device: '客厅窗帘' })
  await stand(app)
  control.refuseNext('controlDevice', '设备正忙')
  await app.role('slider', '位置').press('End')
  await app.expectToast('设备正忙')
  await app.wind(3000)
  await expectFigure(app, 30)

  await run(app, '关闭')
  // A report of the switch says nothing of the position, so it must not end the run: two seconds
  // still lead from 30 to 50. The refused 100 from before must leave no trace either.
  control.report('客厅窗帘', '开关', '关')
  await app.settle()
  await app.wind(2000)
  await expectPicture(app, '布帘合上 50%')
})

test.for(SIZES)(
  '%s: a reply moves the layer that was chosen at the tap',
  async (size, { start, control }) => {
    const sent = silence(control, '主卧双层帘')
    // The two layers stand at different positions, 70 and 30, so a mix-up of the layers would show
    // in the figure.
    control.report('主卧双层帘', '纱帘位置', 70)
    const app = await start({ size, device: '主卧双层帘' })
    await stand(app)
    await expectFigure(app, 30)

    await app.tap('布帘')
    // The reply is held while the choice moves from 布帘 to 纱帘. Once released, it must run the layer
    // that was chosen at the tap: 布帘 goes from 30 to 20 and 纱帘 stays at 70.
    const release = control.holdNext('controlDevice')
    await app.tapEach('打开', '纱帘')
    await control.waitForRequest('controlDevice')
    release()
    await app.settle()
    await app.wind(1000)
    await expectFigure(app, 70)
    await expectPicture(app, '纱帘合上 70%')

    await app.tap('双帘')
    // The pair has a position of its own, still 30, although one of its layers is already drawn at
    // 20.
    await expectFigure(app, 30)
    await expectPicture(app, size === 'phone' ? '布帘合上 20%，纱帘合上 70%' : '布帘合上 20%')
    await app.role('slider', '位置').press('End')
    await expect.poll(sent).toEqual(['布帘开关 1', '双帘位置 100'])
  },
)

test.for(SIZES)(
  '%s: day and night run apart, and one position places both',
  async (size, { start, control }) => {
    const sent = silence(control, '次卧日夜帘')
    const app = await start({ size, device: '次卧日夜帘' })
    await stand(app)

    await run(app, '打开', 1000)
    await app.tap('夜帘')
    // Opening the day layer for a second must not have moved the night layer. In turn, closing the
    // night layer from 40 to 50 leaves the day layer at 20.
    await expectPicture(app, '夜帘合上 40%')
    await run(app, '关闭', 1000)
    await run(app, '暂停', 1000)
    await expectPicture(app, '夜帘合上 50%')
    await app.tap('日帘')
    await expectPicture(app, '日帘合上 20%')
    // Each layer has its own switch, but the pause is a function without a layer in its name.
    expect(sent()).toEqual(['日帘开关 1', '夜帘开关 0', '暂停 2'])

    control.report('次卧日夜帘', '位置', 90)
    await expectPicture(app, '日帘合上 90%')
    await app.tap('夜帘')
    await expectPicture(app, '夜帘合上 90%')
  },
)

test('phone: a double curtain takes a KNX value only when the frame names it', async ({ start, control }) => {
  const curtain = control.device('公寓双层帘')
  const push = (number: string, name: string, value: string) => {
    const topic = { number, num: functionNamed(curtain, name).state_num }
    control.pushFrame({ action: 'push_knx_value', topic, payload: { value } })
  }
  const app = await start({ device: '公寓双层帘' })
  // Frames travel over the socket, so none is pushed before it is open.
  await control.waitForSocket()
  // These two carry the right function numbers but the number of another device, so they must be
  // ignored. Only the third names this curtain, and it moves one layer, leaving 布帘 at 30.
  push('another', '布帘位置', '90')
  push('another', '双帘位置', '90')
  push(curtain.ref_num, '纱帘位置', '60')
  await expectPicture(app, '布帘合上 30%，纱帘合上 60%')
  await expectFigure(app, 30)
  // Nor has it gone into the record, which is read when a layer is chosen.
  await app.tap('布帘')
  await expectFigure(app, 30)
})

test.for(SIZES)('%s: a cover says no position that it does not know', async (size, { start, control }) => {
  const app = await start({ size, entry: 'blank' })
  for (const name of ['客厅窗帘', '书房百叶帘', '主卧双层帘']) {
    silence(control, name)
    // Positions are matched by the end of their name, because the double curtain has one for each
    // layer and one for the pair.
    for (const fn of control.device(name).equipment_act) if (fn.act_name.endsWith('位置')) fn.value = ''
    await app.openDevice(name)
    await expectFigure(app, '--')
    // No digit may stand before the dashes. The end of the label is left open, as some covers add
    // more after the percentage.
    await expect(picture(app)).toHaveAttribute('aria-label', /^[^\d]*合上 --%/)
    control.report(name, name === '主卧双层帘' ? '双帘位置' : '位置', 20)
    await expectFigure(app, 20)
    await app.back()
  }
})

test.for(SIZES)(
  '%s: whatever stops a cover on its way, its picture stays where it reports',
  async (size, { start, control }) => {
    const app = await start({ size, entry: 'blank' })
    for (const [name, position] of [
      ['书房百叶帘', '位置'],
      ['次卧日夜帘', '位置'],
      ['主卧双层帘', '布帘位置'],
    ] as const) {
      silence(control, name)
      await app.openDevice(name)
      await run(app, '关闭')
      // The report comes in while the run to 100 is under way and must end it. Ten seconds are
      // ample for a run that was still going to show itself.
      control.report(name, position, 60)
      await expect(picture(app)).toHaveAttribute('aria-label', /帘合上 60%/)
      await app.wind(10_000)
      await expect(picture(app)).toHaveAttribute('aria-label', /帘合上 60%/)
      await app.back()
    }
  },
)

test('without a position each layer shows its switch', async ({ start, control }) => {
  silence(control, '次卧日夜帘', '位置')
  const app = await start({ device: '次卧日夜帘' })
  // With no position to go by, a layer counts as 0 when its switch is on and as 100 when it is
  // off, so a report of the switch alone moves the night layer from 100 to 0.
  await expectPicture(app, '日帘合上 0%')
  await expect(app.role('slider', '位置')).toBeHidden()
  await app.tap('夜帘')
  await expectPicture(app, '夜帘合上 100%')
  control.report('次卧日夜帘', '夜帘开关', '开')
  await expectPicture(app, '夜帘合上 0%')
})

test.for(SIZES)('%s: a blind pauses what was tapped last', async (size, { start, control }) => {
  silence(control, '书房百叶帘')
  const app = await start({ size, device: '书房百叶帘' })
  await stand(app)

  await run(app, '关闭')
  await run(app, '角度上', 1000)
  // The slats were tapped last, so this pause stops them, at 10°.
  await run(app, '暂停', 1000)
  await expectPicture(app, '百叶帘合上 70%，叶片 10°')

  await run(app, '角度上')
  await run(app, '打开', 1000)
  // Here the opening was tapped last. It ran for a second, from 70 to 60, and stops there, while
  // the slats go on during the ten seconds until they reach their end, 90° on the phone and 85° on
  // the pad.
  await run(app, '暂停', 10_000)
  await expectPicture(app, `百叶帘合上 60%，叶片 ${size === 'phone' ? 90 : 85}°`)

  // A position ends the run that was heading elsewhere.
  await run(app, '打开', 1000)
  await app.role('slider', '位置').press('End')
  await app.settle()
  await app.wind(3000)
  await expect(picture(app)).toHaveAttribute('aria-label', /合上 100%/)

  // A refused position stays where it was dragged.
  control.refuseNext('controlDevice', '设备正忙')
  await app.role('slider', '位置').press('Home')
  await app.expectToast('设备正忙')
  await app.wind(3000)
  // This differs from the curtain on the pad, which goes back to 30 after a refused position.
  await expectFigure(app, 0)
  await expect(picture(app)).toHaveAttribute('aria-label', /合上 0%/)
})

test.for(SIZES)('%s: vanes turn once the device agrees', async (size, { start, control }) => {
  const app = await start({ size, device: '餐厅梦幻帘' })
  control.refuseNext('controlDevice', '设备正忙')
  await run(app, '右调光')
  await expectPicture(app, '梦幻帘合上 20%，叶片 -45°')
  await app.tap('右调光')
  // After the reply the phone shows the new angle at once, while the pad only says that the vanes
  // are turning and names the angle after the pause.
  await expectPicture(app, `梦幻帘合上 20%，叶片${size === 'phone' ? ' 45°' : '转动中'}`)
  await app.tap('暂停')
  await expectPicture(app, '梦幻帘合上 20%，叶片 45°')
})

/**
 * Each row holds a device, its buttons in the order they are tapped and the commands expected in
 * that same order. Both lists are joined by spaces, so no name may contain one.
 */
const BUTTONS = [
  ['客厅窗帘', '打开 暂停 关闭', '开关=开 暂停=暂停 开关=关'],
  ['书房百叶帘', '打开 关闭 角度上 角度下 暂停', '开关=开 开关=关 角度调节=角度上 角度调节=角度下 暂停=暂停'],
  [
    '餐厅梦幻帘',
    '打开 关闭 左调光 右调光 暂停',
    '开关=开 开关=关 左右调光暗=左调光 左右调光暗=右调光 暂停=暂停',
  ],
  ['厨房推窗器', '打开 暂停 关闭', '开关=开 暂停=暂停 开关=关'],
  ['影音室卷帘', '上升 暂停 下降', '开关=开 暂停=暂停 开关=关'],
] as const

test.for(SIZES)('%s: each button of a cover sends its own command', async (size, { start, control }) => {
  const app = await start({ size, entry: 'blank' })
  for (const [name, buttons, commands] of BUTTONS) {
    silence(control, name)
    await app.openDevice(name)
    for (const button of buttons.split(' ')) {
      // The opening button is called 打开 or 开启 depending on the cover, and the anchors keep longer
      // names out.
      await app.button(button === '打开' ? /^(打开|开启)$/ : button).click()
      await app.settle()
    }
    // Taking the commands clears the log, so each row is compared with its own commands only.
    expect((await takeCommands(app, control)).join(' '), name).toBe(commands)
    await app.back()
  }
})

test('phone: a shutter without limits stays where it reports, and counts when a run ends', async ({
  start,
  control,
}) => {
  const sent = silence(control, '影音室卷帘', '有无限位')
  control.report('影音室卷帘', '位置', 40)
  const app = await start({ device: '影音室卷帘' })
  await stand(app)
  await app.wind(10_000)
  await expectPicture(app, '卷帘合上 40%')

  await run(app, '最佳位置', 1000)
  await expectHighlight(app, '最佳位置')
  // The figure doesn't count along: one second into the run it still says 40, and when the run
  // ends a second later it changes to 60. No report is involved, as the device is silent.
  await expectFigure(app, 40)
  await app.wind(1000)
  await expectFigure(app, 60)
  await expectHighlight(app, '暂停')

  await drag(picture(app), { to: { y: 0.292 } })
  await expect.poll(sent).toEqual(['位置 60', '位置 29'])
})

test.for(SIZES)(
  '%s: a shutter takes no position until its limits are set',
  async (size, { start, control }) => {
    const sent = silence(control, '影音室卷帘')
    control.report('影音室卷帘', '有无限位', '无')
    const app = await start({ size, device: '影音室卷帘' })
    await stand(app)
    await app.wind(10_000)

    // Without limits the command itself still goes out, but the picture doesn't run. A drag, and
    // on the pad the 50% button, must send nothing, which leaves 开关 1 as the only command.
    await run(app, '上升', 3000)
    await expectPicture(app, '卷帘合上 100%')
    await drag(picture(app), { to: { y: 0.2 } })
    await app.expectToast('请先设置上、下限位!')
    if (size === 'pad') await run(app, '50%')
    await app.wind(3000)
    expect(sent()).toEqual(['开关 1'])

    control.report('影音室卷帘', '有无限位', '有')
    await expectPicture(app, '卷帘合上 100%')
    // Once the limits are reported a drag counts. On the pad 0.95 of the height is already fully
    // closed, and on the phone a point just past the lower edge is taken as 100.
    await drag(picture(app), { to: { y: size === 'pad' ? 0.95 : 1.01 } })
    await expect.poll(sent).toEqual(['开关 1', '位置 100'])
  },
)

test.for(SIZES)('%s: a window turns at the pace of its travel length', async (size, { start, control }) => {
  silence(control, '厨房推窗器')
  // Whatever is not called "右" is hinged on the left.
  const direction = functionNamed(control.device('厨房推窗器'), '开启方向')
  direction.value_range = String(direction.value_range).replaceAll('左', '正向')
  const app = await start({ size, device: '厨房推窗器' })
  await stand(app)
  await expectPicture(app, '窗扇向左打开 40%')

  await run(app, '关闭', 4000)
  // Four seconds take the window from 40 to 20, so it turns at 5% a second.
  await expectPicture(app, '窗扇向左打开 20%')
  await expectHighlight(app, size === 'phone' ? '暂停' : '关闭')
  // During the run the phone's figure already says 0, while the pad keeps the last known 40. The
  // report of 30 settles both and ends the run.
  await expectFigure(app, size === 'phone' ? 0 : 40)

  control.report('厨房推窗器', '位置', 30)
  await expectFigure(app, 30)
  await app.wind(2000)
  await expectPicture(app, '窗扇向左打开 30%')

  control.report('厨房推窗器', '开启方向', '右')
  control.report('厨房推窗器', '位置', 0)
  await expectPicture(app, '窗扇向右打开 0%')
})

test.for(SIZES)('%s: channels are switched and renamed', async (size, { start, control }) => {
  const app = await start({ size, device: '天窗推杆' })
  const channel = (name: string) => app.role('switch', name)
  await channel('开关1').click()
  await expect(channel('开关1')).toBeChecked()
  await channel('开关1').click()
  await expect(channel('开关1')).toHaveAttribute('aria-checked', 'false')
  // Switching a channel on sends 0 and switching it off sends 2. For the second channel the off
  // command reads as 暂停 at the end of this test.
  expect(control.requests('controlDevice').map(({ fields }) => fields)).toMatchObject([
    { value: '0', types: 1 },
    { value: '2', types: 1 },
  ])
  control.report('天窗推杆', '开关2', '开')
  await expect(channel('开关2')).toBeChecked()

  await app.button('开关2').click()
  const field = app.role('textbox', '开关名称')
  await expect(field).toHaveValue('开关2')
  await field.fill('')
  await app.tap('确定')
  await app.expectToast('输入的名称不能为空!')
  await field.fill('推开')
  // A socket that opens again has the record fetched anew under the dialog.
  control.clearRequests()
  control.closeSockets()
  // Each turn winds three seconds on, to let the socket come back. The log was cleared just
  // before, so a detail request in it can only be the new fetch.
  await expect
    .poll(async () => (await app.wind(3000), control.requests('getDeviceDetail').length))
    .toBeGreaterThan(0)
  await app.settle()
  control.refuseNext('updateFuncNameByPanel', '名称重复')
  await app.tap('确定')
  await app.expectToast('名称重复')
  // Nothing is typed again, so the name has to survive both the fetched record and the refusal,
  // and the two requests compared below are alike.
  await app.tap('确定')
  await app.expectToast('修改成功!')
  await expect(channel('推开')).toBeChecked()
  // The function is still found as 开关2, since a rename changes only the name on show. The commands
  // at the end use that name too.
  const renamed = { num: functionNamed(control.device('天窗推杆'), '开关2').num, show_name: '推开' }
  expect(control.requests('updateFuncNameByPanel')).toMatchObject([{ fields: renamed }, { fields: renamed }])

  await channel('推开').click()
  await expect(channel('推开')).not.toBeChecked()
  await app.wind(500)
  await channel('推开').click()
  expect(await takeCommands(app, control)).toEqual(['开关2=暂停', '开关2=开'])
})

test.for(SIZES)(
  '%s: a double curtain without a common position shows its last one',
  async (size, { start, control }) => {
    silence(control, '主卧双层帘', '双帘位置')
    control.report('主卧双层帘', '纱帘位置', 70)
    const app = await start({ size, device: '主卧双层帘' })
    // With no position for the pair, the figure falls back to that of 纱帘, 70, and not to the 30 of
    // 布帘.
    await expectFigure(app, 70)
  },
)

test.for(SIZES)(
  '%s: a shutter without a best position is not sent to one',
  async (size, { start, control }) => {
    const sent = silence(control, '影音室卷帘', '最佳位置')
    await run(await start({ size, device: '影音室卷帘' }), '最佳位置')
    // The function is gone from the device, so the button may be tapped but no command follows,
    // not even one with an empty target.
    expect(sent()).toEqual([])
  },
)

test.for(SIZES)(
  '%s: each layer of a double curtain is drawn where it is, whatever the pair reports',
  async (size, { start, control }) => {
    silence(control, '主卧双层帘')
    control.report('主卧双层帘', '布帘位置', 100)
    const app = await start({ size, device: '主卧双层帘' })
    // The pattern is tied to the start of the label only, as the phone names the second layer
    // after the first.
    const expectCloth = () => expect(picture(app)).toHaveAttribute('aria-label', /^布帘合上 100%/)
    await expectFigure(app, 30)
    await expectCloth()
    // The pair's position moves the figure from 30 to 20, but 布帘 has its own position of 100 and
    // stays drawn there.
    control.report('主卧双层帘', '双帘位置', 20)
    await expectFigure(app, 20)
    await expectCloth()
  },
)

test.for(SIZES)(
  '%s: no slider can be moved for a layer without a position',
  async (size, { start, control }) => {
    silence(control, '主卧双层帘', '纱帘位置')
    const app = await start({ size, device: '主卧双层帘' })
    await expect(app.role('slider', '位置')).toBeEnabled()
    await app.tap('纱帘')
    // The slider stays in place but is disabled, because the other choices of the same curtain
    // still have a position.
    await expect(app.role('slider', '位置')).toBeDisabled()
  },
)

test.for(SIZES)(
  '%s: a window without a position counts as its switch says',
  async (size, { start, control }) => {
    silence(control, '厨房推窗器', '位置')
    control.report('厨房推窗器', '开关', '开')
    const app = await start({ size, device: '厨房推窗器' })
    // A window's percentage tells how far it is open, so a switch that is on counts as 100, the
    // reverse of a curtain.
    await expectPicture(app, '窗扇向左打开 100%')
    await expectFigure(app, 100)
    await app.tap('关闭')
    // The silent device reports nothing after the tap, so the app's own handling of the command
    // brings the figure to 0.
    await expectFigure(app, 0)
  },
)
