/*
 * Covers sensors with a history, valves, sirens and air monitors, and the alarm card that lies
 * over whatever is open. Histories arrive in pages of fifty through socket frames, apart from the
 * replies to the requests for them, so pages are refused, delayed or overtaken on purpose. The
 * alarm tests ask the opposite question: what a finger already down, a dialog or a step back may
 * still do once the card is there. Where timing decides, the clock or the animations are stopped
 * and moved by hand.
 */
import { functionNamed } from '../../simulator/kit'
import { aimAt, drag, expect, holdAnimations, test, touchTap } from '../kit'
import { takeCommands } from './commands'
import { rowsOf, scrollToEnd, SIZES } from './sensorKit'

test.for(SIZES)(
  '%s: each history has every row once, whatever happens to its pages',
  async (size, { start, control }) => {
    const app = await start({ size, device: '阳台幕帘' })
    await expect(rowsOf(app)).toHaveCount(50)
    await app.settle()
    // Both histories have loaded their first pages by now. Clearing leaves only the later pages in
    // the list of requests checked below.
    control.clearRequests()

    // A refused page must not be counted as read: the next approach to the end asks for page 2
    // again, hence `1/2` twice.
    control.refuseNext('getDeviceHistory', '网关正忙')
    await scrollToEnd(app)
    await app.expectToast('网关正忙')

    // The frame arrives before its reply.
    const release = control.holdNext('getDeviceHistory')
    await scrollToEnd(app)
    await expect(rowsOf(app)).toHaveCount(100)
    release()

    await app.tap('防拆报警记录')
    await expect(rowsOf(app).first()).toContainText('防拆报警解除')
    await scrollToEnd(app)
    await expect(rowsOf(app)).toHaveCount(60)

    // The 100 rows read before are still there, so the next request is for page 3, which adds the
    // last 20. A further scroll to the end finds nothing more to ask for.
    await app.tap('红外报警记录')
    await scrollToEnd(app)
    await expect(rowsOf(app)).toHaveCount(120)
    await scrollToEnd(app)
    await app.settle()
    expect(control.requests('getDeviceHistory').map(({ fields }) => `${fields.num}/${fields.page}`)).toEqual([
      '1/2',
      '1/2',
      '3/2',
      '1/3',
    ])

    // A new event starts the list again from the first page, so that the rows don't shift against
    // the pages already read.
    control.report('阳台幕帘', '报警开关', '开')
    await expect(rowsOf(app)).toHaveCount(50)
    await expect(rowsOf(app).first()).toContainText('有人经过')
  },
)

test('a first page that failed is not shown as an empty history', async ({ start, control }) => {
  control.refuseNext('getDeviceHistory')
  const app = await start({ device: '总水阀' })
  await expect(app.button('重试')).toBeVisible()
  await expect(app.text('暂无记录')).toBeHidden()
  await app.tap('重试')
  await expect(rowsOf(app)).toHaveCount(5)
})

test.for(SIZES)('%s: a valve closes only when that was accepted', async (size, { start, control }) => {
  // The function is renamed before the start, so the valve has to work whatever name its switch
  // bears. The pad also shows that name as the label.
  functionNamed(control.device('总水阀'), '开关').act_name = '阀门开关'
  const app = await start({ size, device: '总水阀' })
  const close = size === 'phone' ? '关闭' : '阀门开关'
  const mark = app.role('status', '报警状态')
  control.refuseNext('controlDevice', '阀门卡住')
  await app.tap(close)
  await app.expectToast('阀门卡住')
  await expect(mark).toHaveText('阀门开启')

  await app.tap(close)
  await expect(mark).toBeHidden()
  await expect(rowsOf(app).first()).toContainText('阀门关闭')
  expect(control.value('总水阀', '阀门开关')).toBe('0')
})

test('a sensor in an unknown state has its records all the same', async ({ start, control }) => {
  // 7 is neither on nor off; the state can't be named, but the records must load without it.
  control.report('厨房烟感', '报警开关', 7)
  const app = await start({ device: '厨房烟感' })
  await expect(rowsOf(app)).toHaveCount(3)
})

test.for(SIZES)('%s: smoke is told as smoke, and its end as its end', async (size, { start, control }) => {
  const app = await start({ size, device: '厨房烟感' })
  await expect(rowsOf(app)).toHaveCount(2)
  control.report('厨房烟感', '报警开关', '开')
  await expect(rowsOf(app).first()).toContainText('烟雾报警')
  if (size === 'phone') await expect(app.role('status', '报警状态')).toHaveText('烟雾报警')
  control.report('厨房烟感', '报警开关', '关')
  await expect(rowsOf(app).first()).toContainText('设备正常')
  await expect(app.role('status', '报警状态')).toBeHidden()
})

test('a siren that went off by itself is silenced by one tap', async ({ start, control }) => {
  const app = await start({ device: '声光报警器' })
  await expect(app.text('暂无记录')).toBeVisible()
  control.report('声光报警器', '开关', '开')
  await expect(app.role('status', '报警状态')).toHaveText('声光报警')
  await app.tap('声光报警开关')
  const { fields } = await control.waitForRequest('controlDevice')
  // The siren was switched on by its own report, not by this phone. The first tap must send `0`,
  // which it would not if the app went by its own last command.
  expect([fields.value, fields.gateway_id]).toEqual(['0', undefined])

  await app.role('switch', '告警推送').click()
  await expect(app.role('switch', '告警推送')).not.toBeChecked()
  // Here the choice is expected on the device alone; this phone's list stays empty.
  expect(await app.stored('AlarmPush')).toBeFalsy()
})

test('an emergency call shows until five seconds after the last press', async ({ start, control }) => {
  const app = await start({ device: '床头紧急按钮' })
  const mark = app.role('status', '报警状态')
  await expect(app.text('暂无记录')).toBeVisible()
  // With the clock stopped only `wind` moves time. At the second check 6 s have passed since the
  // first press but 3 s since the second, so the second must have restarted the five seconds.
  // Another 2 s complete them.
  await app.stopClock()
  for (const presses of [1, 2]) {
    control.report('床头紧急按钮', '报警开关', '开')
    await expect(rowsOf(app)).toHaveCount(presses)
    await app.wind(3000)
    await expect(mark).toHaveText('紧急呼叫')
  }
  await app.wind(2000)
  await expect(mark).toBeHidden()
})

test.for(SIZES)(
  '%s: an alarm covers any screen, and only its cross closes it',
  async (size, { start, control }) => {
    const app = await start({ size, device: '客厅温湿度' })
    const card = app.role('alertdialog', '告警')
    await expect(app.text('湿度:52.4%')).toBeVisible()
    await expect(app.text('23.6℃')).toBeVisible()
    control.alarm()
    await expect(card).toHaveText(/湖畔小院.*厨房水浸.*溢水告警/)
    await expect(app.within(card).role('alert')).toHaveText(/厨房水浸.*溢水告警/)
    await app.back()
    await app.settle()
    await expect(card).toHaveText(/厨房水浸/)

    // A name that looks like markup has to appear letter by letter and not as bold text.
    control.device('入户门磁').equipment_name = '<b>门</b>'
    control.alarm('<b>门</b>', { fn: '电量', value: 15 })
    await expect(card).toHaveText(size === 'phone' ? /<b>门<\/b>电量过低.*低电量告警:15%/ : /<b>门<\/b>告警/)
    await app.tap('关闭')
    await expect(card).toBeHidden()
    // The screen under the card must still be alive and take new readings once it is uncovered.
    control.report('客厅温湿度', '湿度', '45')
    await expect(app.text(size === 'phone' ? '湿度:45.0%' : '湿度:45%')).toBeVisible()

    // `{` is broken JSON; the page has to open all the same, and its cross has to work.
    await app.open('/pages/user/alarmPage', { info: '{' })
    await expect(card).not.toContainText('undefined')
    await app.tap('关闭')
    await expect(card).toBeHidden()
  },
)

test.for(SIZES)(
  '%s: an alarm takes no tap that was meant for what it covers, and neither does the next',
  async (size, { start, control }) => {
    const app = await start({ size, touch: true })
    const card = app.role('alertdialog', '告警')
    const moveTo = await holdAnimations(app.page)
    for (const sensor of ['厨房水浸', '入户门磁']) {
      control.alarm(sensor)
      await expect(card).toContainText(sensor)
      // A tap at 390 ms of the card's animation is ignored and one at 410 ms counts, so the limit
      // lies between them. The second alarm comes while the first card is still open and must
      // start the wait anew.
      await moveTo(390)
      await touchTap(app.within(card).button('关闭'))
      await app.settle()
      await expect(card).toBeVisible()
      await moveTo(410)
    }
    await touchTap(app.within(card).button('关闭'))
    await expect(card).toBeHidden()
  },
)

test('a slider that an alarm covers is set as it was last seen, wherever the finger goes', async ({
  start,
  control,
}) => {
  const app = await start({ device: '客厅窗帘' })
  const slider = app.role('slider', '位置')
  await drag(slider, { from: { x: 0.3 }, to: { x: 0.6 }, release: false })
  // The value is read while the finger is still down. The move to the corner after the alarm must
  // not change it, so this is what has to be sent.
  const seen = await slider.getAttribute('aria-valuenow')
  control.alarm()
  await expect(app.role('alertdialog', '告警')).toBeVisible()
  await app.page.mouse.move(10, 10)
  await app.page.mouse.up()
  expect(await takeCommands(app, control)).toEqual([`位置=${seen}`])
})

test('a finger that holds a card when an alarm comes opens nothing over it', async ({ start, control }) => {
  const app = await start()
  const { x, y } = await aimAt(app.role('article', '客厅吊灯'), { x: 0.2 })
  await app.page.mouse.move(x, y)
  await app.stopClock()
  await app.page.mouse.down()
  control.alarm()
  await expect(app.role('alertdialog', '告警')).toBeVisible()
  // Three seconds are ample for a long press to fire. The alarm must have called it off, or its
  // window would open over the card.
  await app.wind(3000)
  await app.settle()
  await expect(app.role('alertdialog', '告警')).toBeVisible()
})

test('no dialog lies over an alarm', async ({ start, control }) => {
  const app = await start({ route: '/pages/user/userDetail', parameters: { page: 0 } })
  await expect(app.text('重要提示')).toBeVisible()
  control.alarm()
  await expect(app.role('alertdialog', '告警')).toBeVisible()
  await expect(app.text('重要提示')).toBeHidden()
})

test.for(SIZES)(
  '%s: the air-quality box and the KNX monitor show their readings',
  async (size, { start, control }) => {
    const box = await start({ size, device: '空气盒子' })
    await expect(box.role('group', 'CO2')).toContainText('520')
    control.report('空气盒子', 'CO2', '415.9')
    // The phone cuts the decimals off and doesn't round: 415.9 becomes 415, not 416.
    await expect(box.role('group', 'CO2')).toContainText(size === 'phone' ? '415ppm' : '415.9ppm')

    const monitor = await start({ size, device: '公寓空气盒子' })
    await expect(monitor.text(/^613/)).toBeVisible()
    control.report('公寓空气盒子', '室内CO2', '415.4')
    await expect(monitor.text(/^415( ppm)?$/)).toBeVisible()
  },
)
