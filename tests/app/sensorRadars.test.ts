/*
 * Checks the screens of the presence radar and the fall radar, on phone and pad where they differ.
 * Commands go out as requests, while new values and history rows come back as socket frames, so a
 * reply of 200 alone proves nothing; several tests pull the two apart to see what the screen does.
 * `takeCommands` gives the commands since it was last called, refused ones included, so its place
 * in a test matters. Alarm pushes involve two states: the value on the device and this phone's own
 * `AlarmPush` list in storage.
 */
import { functionNamed, rangeOf } from '../../simulator/kit'
import { expect, test } from '../kit'
import { takeCommands } from './commands'
import { rowsOf, scrollToEnd, SIZES } from './sensorKit'

const PRESENCE = '书房存在雷达'
const FALL = '卫生间跌倒雷达'

test.for(SIZES)(
  '%s: the presence radar is set up, and its alarms silenced',
  async (size, { start, control }) => {
    const app = await start({ size, device: PRESENCE })
    await expect(app.text('当前有人')).toBeVisible()
    if (size === 'pad') await app.tap('功能设置')

    await app.button(/最远距离/).click()
    // `7` is out of range and sends nothing. `2.26` is rounded to 2.3 metres and sent in tenths,
    // as `23`, which is why a single command is expected after both.
    for (const typed of ['7', '2.26']) {
      await app.within(app.role('group', '最远距离')).button(/米/).click()
      await app.role('textbox', '最远距离').fill(typed)
      await app.tap('确定')
    }
    await app.expectToast('请输入正确的值!')
    await expect(app.button(/最远距离/)).toContainText('2.3米')
    expect(control.requests('controlDevice').map(({ fields }) => [fields.is_set, fields.value])).toEqual([
      [2, '23'],
    ])

    await app.button(/雷达侦测方式/).click()
    await app.role('radio', '移动侦测').click()
    await expect(app.button(/雷达侦测方式/)).toContainText('移动侦测')

    for (const row of [/灵敏度/, /延时关灯时间/, /光感高值设置/, /光感低值设置/]) {
      await app.button(row).click()
      await app.tapEach('增加', '确定')
    }
    await app.tapEach(/是否联动灯光/, '否', /光感是否启用/, '是', /指示灯模式/, '有人时亮')
    // The commands carry the device's function names, which differ in part from the labels tapped:
    // 是否联动灯光 on the screen is 是否联动关灯 on the device.
    expect(await takeCommands(app, control)).toEqual([
      ...[
        '最远距离=23',
        '雷达侦测方式=移动侦测',
        '灵敏度设置=71',
        '延时关灯时间=31',
        '光感高值=401',
        '光感低值=51',
      ],
      ...['是否联动关灯=否', '是否启用光感=是', '指示灯设置=有人时亮'],
    ])

    const push = app.role('switch', '告警通知')
    // After a refusal the switch has to stay on and the phone must note nothing, or the alarms
    // would be silenced here though the device still sends them.
    control.refuseNext('controlSet', '设备正忙')
    await push.click()
    await app.expectToast('设备正忙')
    await expect(push).toBeChecked()
    expect(await app.stored('AlarmPush')).toBeFalsy()

    await app.wind(2000)
    await push.click()
    const id = control.device(PRESENCE).equipment_id
    await expect.poll(() => app.stored('AlarmPush')).toEqual([{ id, status: false }])
    await expect(push).not.toBeChecked()

    await app.wind(500)
    await app.role('switch', '灯光开关').click()
    await expect(app.role('switch', '灯光开关')).not.toBeChecked()
    // `slice(1)` leaves out the refused attempt, which was recorded like the accepted one.
    expect((await takeCommands(app, control)).slice(1)).toEqual(['controlOnly 告警推送=关', '开关=关'])
  },
)

test.for(SIZES)(
  '%s: what this phone has silenced shows as off, and one tap brings its alarms back',
  async (size, { start, control }) => {
    const switches = { [PRESENCE]: '告警通知', 厨房水浸: '告警推送', 入户门锁: '告警推送' }
    const idOf = (name: string) => control.device(name).equipment_id
    const AlarmPush = Object.keys(switches).map((name) => ({ id: idOf(name), status: false }))
    const app = await start({ size, entry: 'blank', storage: { AlarmPush } })
    for (const [name, label] of Object.entries(switches)) {
      // The device says on while this phone's list says off. The list must win in what the switch
      // shows, and one tap must then bring both to on instead of switching the device off.
      control.report(name, '告警推送', '开')
      await app.openDevice(name)
      if (size === 'pad' && name === PRESENCE) await app.tap('功能设置')
      const push = app.role('switch', label)
      await expect(push).toHaveAttribute('aria-checked', 'false')
      await push.click()
      await expect(push).toBeChecked()
      await expect.poll(() => app.stored('AlarmPush')).toContainEqual({ id: idOf(name), status: true })
      expect(control.value(name, '告警推送')).toBe('1')
      await app.back()
      // On the pad the settings of the presence radar are a further screen, so it takes a second
      // step back.
      if (size === 'pad' && name === PRESENCE) await app.back()
    }
  },
)

test.for(SIZES)('%s: the presence history pages', async (size, { start, control }) => {
  const app = await start({ size, device: PRESENCE })
  await app.tap(size === 'phone' ? '感应变化记录' : '监控记录')
  await expect(rowsOf(app)).toHaveCount(50)
  for (const title of ['有人状态', '无人状态'])
    await expect(rowsOf(app).filter({ hasText: title })).toHaveCount(25)
  await scrollToEnd(app)
  await expect(rowsOf(app)).toHaveCount(100)

  // On the phone the history is a page that keeps its 100 rows. On the pad the new state starts
  // the list afresh with the first page of 50.
  control.report(PRESENCE, '人体存在状态', '无人')
  await expect(rowsOf(app)).toHaveCount(size === 'phone' ? 100 : 50)
  await app.back()
  await expect(app.text('当前无人')).toBeVisible()
})

test.for([
  [PRESENCE, '感应变化记录'],
  [FALL, '历史记录'],
] as const)(
  '%s: no mask stays when its history does not come',
  async ([device, link], { start, control }) => {
    const app = await start({ device })
    const heal = control.replyAlways('getDeviceHistory', { code: 500, msg: '网关正忙' })
    await app.tap(link)
    await app.expectToast('网关正忙')
    await expect(app.mask).toBeHidden()

    heal()
    // The request is accepted, but no frame with rows follows. The mask may wait for one, though
    // not for ever: it has to be gone within ten seconds.
    control.replyAlways('getDeviceHistory', { code: 200 })
    await app.tap(link)
    await expect(app.mask).toBeVisible()
    await app.wind(10_000)
    await expect(app.mask).toBeHidden()
  },
)

test.for(SIZES)('%s: fall detection shows as on only when it is', async (size, { start, control }) => {
  const app = await start({ size, device: FALL })
  const stay = app.role('switch', '驻留开关')
  control.refuseNext('controlDevice', '设备正忙')
  await stay.click()
  await app.expectToast('设备正忙')
  await expect(stay).not.toBeChecked()

  // Accepted, but the radar never reports.
  await app.wind(2000)
  // This stands in for the device's part: the server agrees, yet no new value is reported. The
  // switch must fall back to off and not go by the reply.
  control.replyNext('controlDevice', { code: 200 })
  await stay.click()
  await app.settle()
  await app.wind(10_000)
  await expect(stay).not.toBeChecked()

  // Not even answered.
  const fall = app.role('switch', '跌倒开关')
  // With no answer at all the switch must return to on, its last known state, as the user would
  // otherwise believe that detection has ended.
  control.swallowNext('controlDevice')
  await fall.click()
  await app.wind(10_000)
  await expect(fall).toBeChecked()

  await stay.click()
  await expect(stay).toBeChecked()
  await expect.poll(() => control.value(FALL, '驻留开关')).toBe('1')
  // All four attempts were sent: the refused one, the one never reported, the one never answered,
  // and the last, which took effect.
  expect(await takeCommands(app, control)).toEqual([
    '驻留开关=开',
    '驻留开关=开',
    '跌倒开关=关',
    '驻留开关=开',
  ])
  control.report(FALL, '跌倒告警', 1)
  await expect(app.role('status', '警示状态')).toHaveText('跌倒告警')
})

test.for(SIZES)('%s: fall records, settings and the alarm window', async (size, { start, control }) => {
  const app = await start({ size, device: FALL })
  await app.tap('历史记录')
  await expect(rowsOf(app)).toHaveCount(50)
  await app.tap('告警记录')
  await expect(rowsOf(app)).toHaveCount(6)
  const { num } = functionNamed(control.device(FALL), '跌倒告警')
  const payload = { historyList: [{ time: 1, value: '1' }] }
  // The frame has the right function number but belongs to another device, so it must add no row.
  control.pushFrame({ action: 'push_history', topic: { number: 'another', num }, payload })
  await app.settle()
  await expect(rowsOf(app)).toHaveCount(6)

  await app.tap('功能设置')
  // `181` is above the range and is refused. `12abc` is read as 12 and accepted, so only `跌倒时间=12`
  // appears among the commands.
  for (const typed of ['181', '12abc']) {
    await app.button(/跌倒时间设置/).click()
    await app.field('请输入时间').fill(typed)
    await app.tap('确定')
  }
  await app.expectToast('设置值不在范围内！')
  await expect(app.button(/跌倒时间设置/)).toContainText('12s')
  await app.within(app.role('group', '跌倒响应')).button('增加').click()
  await expect(app.role('group', '跌倒响应')).toContainText('4')
  await app.within(app.role('group', '高度/厘米')).button('减少').click()
  await app.button(/驻留时间设置/).click()
  await app.field('请输入时间').fill('20')
  await app.tap('确定')
  expect(await takeCommands(app, control)).toEqual(['跌倒时间=12', '灵敏度=4', '安装高度=239', '驻留时间=20'])
  await app.tap('返回')
  // Coming back from the settings has to show the six alarm records again, not the fifty of the
  // other list.
  await expect(rowsOf(app)).toHaveCount(6)

  const summary = app.button(/告警推送时间/)
  await summary.click()
  // Sunday is ticked and the window left without saving, so on the next opening it must be
  // unticked again.
  await app.role('checkbox', '周日').click()
  await app.back()
  await summary.click()
  await expect(app.role('checkbox', '周日')).not.toBeChecked()
  await app.role('checkbox', '周一').click()
  await app.role('spinbutton', '结束时').press('ArrowDown')
  await app.role('switch', '告警推送时间').click()
  // A report that arrives while the window is open must not throw away the edits made so far.
  control.report(FALL, '人体存在状态', '有人')

  const save = size === 'phone' ? '保存' : '确 定'
  control.refuseNext('updateFallDownPushTime', '稍后再试')
  await app.tap(save)
  await app.expectToast('稍后再试')
  await app.tap(save)
  await app.expectToast('保存成功!')
  await expect(summary).toContainText('08:00-21:00, 周二、周三、周四、周五关闭')
  // Times are minutes since midnight: 08:00 is 480 and 21:00 is 1260. Monday was unticked, and the
  // `0` goes with the switch being turned off.
  const stored = rangeOf(functionNamed(control.device(FALL), '告警通知')).map(({ value }) => value)
  expect(stored).toEqual(['[480,1260]', '[2,3,4,5]', '0', expect.stringMatching(/^\d{4}-\d\d-\d\d$/)])
  expect('ref_num' in (await control.waitForRequest('updateFallDownPushTime')).fields).toBe(size === 'phone')
})

test('quick taps on plus raise the radar by as many centimetres, however slow the server', async ({
  start,
  control,
}) => {
  // The radar accepts commands but never reports, so the number on the screen can rise only by the
  // taps themselves.
  control.device(FALL).traits.onCommand = () => undefined
  const app = await start({ device: FALL })
  await app.tapEach('设备设置', '功能设置')
  // The first reply is held during all three taps. Each has to count on from the one before;
  // counting from the last reported height of 240 would send 241 three times.
  const answer = control.holdNext('controlDevice')
  const higher = app.within(app.role('group', '高度/厘米')).button('增加')
  for (let taps = 0; taps < 3; taps++) await higher.click()
  answer()
  expect(await takeCommands(app, control)).toEqual(['安装高度=241', '安装高度=242', '安装高度=243'])
  await expect(app.role('group', '高度/厘米')).toContainText('243')
})

test.for(SIZES)(
  '%s: the alarm window reads as another phone has left it',
  async (size, { start, control }) => {
    const app = await start({ size, device: FALL })
    const alarms = functionNamed(control.device(FALL), '告警通知')
    // The change is made after the app has started, so the screen must fetch the window anew: 540
    // minutes are 09:00.
    alarms.value_range = String(alarms.value_range).replace('480', '540')
    await app.tap('历史记录')
    await app.button(/09:00-20:00/).click()
    await expect(app.role('spinbutton', '开始时')).toHaveAttribute('aria-valuetext', '09')
  },
)

test('a member reaches the alarm window, but no settings, and the records open only when asked for', async ({
  start,
  control,
}) => {
  control.device(FALL).room_id = control.device('电视插座').room_id
  const app = await start({ account: 'member', device: FALL })
  // Requests are accepted but bring no rows, which leaves it to the frames pushed below when the
  // records open.
  control.replyAlways('getDeviceHistory', { code: 200 })
  await app.tap('历史记录')
  const payload = { page: 1, count: 0, historyList: [] }
  const topic = { number: control.device(FALL).ref_num, num: '1' }
  // A frame for another radar must not open the records, even though this one is waiting for its
  // own.
  control.pushFrame({ action: 'push_history', topic: { ...topic, number: 'another' }, payload })
  await app.settle()
  await expect(app.button(/告警推送时间/)).toBeHidden()
  control.pushFrame({ action: 'push_history', topic, payload })
  await expect(app.button(/告警推送时间/)).toBeVisible()
  await expect(app.button('功能设置')).toBeHidden()

  await app.tap('返回')
  control.pushFrame({ action: 'push_history', topic, payload })
  // The alarm is sent after the late frame, so once it shows, that frame has been dealt with. Only
  // then does the hidden button prove that the records have not opened again.
  control.report(FALL, '跌倒告警', 1)
  await expect(app.role('status', '警示状态')).toHaveText('跌倒告警')
  await expect(app.button(/告警推送时间/)).toBeHidden()
})
