/*
 * Runs a climate page against a simulated home, with taps going in through the app and results
 * read back from the page, from the simulator's values and from its request log. Each test opens
 * the page through openSystem and then steers the replies: the next request can be held, refused
 * or counted, while reports arrive apart from it. The order matters, because a hold or refusal
 * catches the next matching request, so it is set up just before the step that sends it.
 */
import type { Control } from '../../simulator'
import { device, power } from '../../simulator/kit'
import { expect, longPress, test, type App } from '../kit'
import { takeCommands } from './commands'

/**
 * The hosts handed to the page are picked by category 58 and then looked up as records by name, so
 * a host added with addDevice has to be there before this call. A size of 'pad' gives the path
 * /pages/home/pad_constantSystemPage, and any other size the one without the prefix.
 */
function openSystem(app: App, control: Control, size: string, kind: 'wifi' | 'knx' = 'wifi') {
  const { floors, rooms, devices } = control.home(kind)
  return app.open(`/pages/home/${size === 'pad' ? 'pad_' : ''}constantSystemPage`, {
    floor: floors,
    room: rooms,
    device: devices
      .filter((each) => each.category_id === 58)
      .map((host) => control.record(host.equipment_name)),
  })
}

test.for([
  ['phone', 'wifi', '五恒主机', '客厅五恒末端'],
  ['pad', 'knx', '公寓五恒主机', '公寓客厅末端'],
] as const)(
  '%s, %s: host and terminal are worked and followed',
  async ([size, home, host, terminal], { start, control }) => {
    const app = await start({ size, home, entry: 'blank' })
    await openSystem(app, control, size, home)
    await app.tap('制热')
    await expect(app.button('制热')).toHaveAttribute('aria-pressed', 'true')
    await expect(app.button('数据')).toBeHidden()
    await app.role('switch', '主机开关').click()
    await expect(app.role('switch', '主机开关')).toHaveAttribute('aria-checked', 'false')
    // The host is off by now, so this tap may only bring the toast. The mode stays at '1', left by
    // 制热, and 通风 is missing from the commands taken further down.
    await app.tap('通风')
    await app.expectToast('请先打开主机开关!')
    expect(control.value(host, '模式')).toBe('1')
    control.report(host, '生活热水', 52)
    await expect(app.text('52℃')).toBeVisible()

    // Only the phone has to change tabs to reach the terminals.
    if (size === 'phone') await app.tap('全屋环境')
    await app.button(new RegExp(terminal)).click()
    await app.role('switch', '地辐射').click()
    await expect(app.role('switch', '地辐射')).toBeChecked()
    await app.tap('睡眠')
    await expect(app.button('睡眠')).toHaveAttribute('aria-pressed', 'true')
    await app.role('switch', '顶辐射').click()
    await app.tap('高速')
    await app.role('switch', '风盘').click()
    // Taking the commands also clears the request log, which is why the temperature check below
    // can expect exactly one entry.
    expect((await takeCommands(app, control)).join(' ')).toBe(
      '模式=制热 开关=关 地辐射开关=开机 运行模式=睡眠 顶辐射开关=关机 风盘风速=高速 风盘开关=关机',
    )

    // With the clock stopped the gaps between presses are exact. Three presses 300 ms apart must
    // not send anything on their own. The last gap grows to 300 + 200 = 500 ms, and then a single
    // command carries the sum, 27.
    await app.stopClock()
    for (let press = 0; press < 3; press++) {
      await app.tap('升高温度')
      await app.wind(300)
    }
    await app.wind(200)
    await app.settle()
    expect(control.requests('controlDevice').map(({ fields }) => fields)).toMatchObject([
      { value: '27', types: 1 },
    ])

    await app.tap('降低温度')
    // Escape comes before the 500 ms are over, so the step from 27 to 26 is still waiting to be
    // sent and must reach the terminal all the same.
    await app.page.keyboard.press('Escape')
    await app.wind(500)
    await expect.poll(() => control.value(terminal, '设定温度')).toBe('26')
  },
)

test('phone: frames reach what is not on show, and a reply for another host is dropped', async ({
  start,
  control,
}) => {
  control.addDevice(device('二号主机', '设备间', 58, [power()]))
  const app = await start({ entry: 'blank' })
  await openSystem(app, control, 'phone')
  await app.settle()
  // The page has settled, so the hold catches the request for the second host and not the one made
  // on opening. That first one is still in the log, hence the count of 2 below.
  const release = control.holdNext('getZhGatewaySubDevice')
  await app.tap('五恒主机')
  await app.role('radio', '二号主机').click()
  await control.waitForRequest('getZhGatewaySubDevice', 2)
  // A socket that opens again takes the mask away, and with it the wait for the reply.
  control.closeSockets()
  await expect.poll(async () => (await app.wind(3000), app.mask.isVisible())).toBe(false)
  await app.tap('二号主机')
  await app.role('radio', '五恒主机').click()
  await expect(app.mask).toBeHidden()
  // The second host's reply comes only now, with the first host chosen again. The list opened next
  // must still show the first host's terminal.
  release()
  await app.settle()

  await app.tap('全屋环境')
  await expect(app.button(/客厅五恒末端/)).toBeVisible()
  // Both reports concern something out of sight: a terminal on the second floor while the list is
  // on the first, and the host while its own tab is closed. They must show once the test goes
  // there.
  control.report('主卧五恒末端', '地辐射开关', '开机')
  control.report('五恒主机', '模式', '除湿')
  await app.tap('一楼')
  await app.role('menuitem', '二楼').click()
  await expect(app.button(/主卧五恒末端.*已开启\s*地辐射开关/)).toBeVisible()
  await app.tap('暖通首页')
  await expect(app.button('除湿')).toHaveAttribute('aria-pressed', 'true')
})

test.for(['phone', 'pad'] as const)(
  '%s: an engineer sets numbers and options',
  async (size, { start, control }) => {
    // Starting at 59.5 puts the value close to its end: one step down gives 59.4, and holding the
    // button for three seconds must stop at 60 and not run past it.
    control.report('五恒主机', '水箱温度', 59.5)
    const app = await start({ size, account: 'engineer', entry: 'blank' })
    await openSystem(app, control, size)
    await app.tap('数据')
    await expect(app.text('31.2℃')).toBeVisible()
    await expect(app.button(/室外温度/)).toBeHidden()

    await app.button(/水箱温度/).click()
    await app.tap('减少')
    await expect(app.role('status')).toHaveText('59.4')
    await longPress(app.button('增加'), 3000)
    await app.tap('确定')
    await expect(app.button(/水箱温度\s*60℃/)).toBeVisible()
    expect(control.requests('controlDevice')[0]?.fields).toMatchObject({ is_set: 1, value: '60', types: 1 })

    await app.tap('末端数据')
    await app.button(/主卧五恒末端\s*二楼 \| 主卧/).click()
    await app.button(/顶辐射电动阀\s*打开/).click()
    await app.role('radio', '关闭').click()
    await app.tap('确定')
    await expect(app.button(/顶辐射电动阀\s*关闭/)).toBeVisible()
    // The page shows the option by its name, while the device holds its value, '0' for 关闭.
    expect(control.value('主卧五恒末端', '顶辐射电动阀')).toBe('0')
  },
)

test.for(['phone', 'pad'] as const)(
  '%s: the devices tab opens the system, and loads again after it',
  async (size, { start, control }) => {
    const app = await start({ size })
    await app.tap('设备')
    await app.button(/^智能五恒/).click()
    await expect(app.text('48℃')).toBeVisible()
    await app.settle()
    // Settling and clearing first means that only a list request made after going back can satisfy
    // the wait.
    control.clearRequests()
    await app.tap('返回')
    await control.waitForRequest('getDeviceList')
  },
)

test('phone: a failed list is not told as an empty one, and a frame outlives an older reply', async ({
  start,
  control,
}) => {
  const app = await start({ entry: 'blank' })
  control.refuseNext('getZhGatewaySubDevice', '网关正忙')
  await openSystem(app, control, 'phone')
  await app.expectToast('网关正忙')
  await app.tap('全屋环境')
  await expect(app.text('末端设备加载失败')).toBeVisible()

  const release = control.holdNext('getZhGatewaySubDevice')
  await app.tap('暖通首页')
  await control.waitForRequest('getZhGatewaySubDevice', 2)
  // The first list failed, so the page has no terminals when this report comes in, and the reply
  // that brings them is released later. The switch must still read as on.
  control.report('客厅五恒末端', '地辐射开关', '开机')
  control.report('五恒主机', '生活热水', 52)
  await expect(app.text('52℃')).toBeVisible()
  release()
  await app.tap('全屋环境')
  await expect(app.button(/客厅五恒末端.*已开启\s*地辐射开关/)).toBeVisible()
})

test('pad: terminals that failed to load are asked for again, from the list and from the data', async ({
  start,
  control,
}) => {
  const app = await start({ size: 'pad', account: 'engineer', entry: 'blank' })
  control.refuseNext('getZhGatewaySubDevice', '网关正忙')
  await openSystem(app, control, 'pad')
  await app.expectToast('网关正忙')
  // The second refusal is for the retry in the list, so the terminals are still missing when the
  // data is opened. The retry there succeeds, and after closing the list has to be filled as well.
  control.refuseNext('getZhGatewaySubDevice', '网关正忙')
  await app.tap('重试')
  await app.settle()
  await app.tapEach('数据', '混水中心')
  await expect(app.text('数据加载失败')).toBeVisible()
  await app.tap('重试')
  await expect(app.button(/^混水中心/)).toBeVisible()
  await app.tap('关闭')
  await expect(app.button(/客厅五恒末端/)).toBeVisible()
})

test('phone: a host whose terminals can’t be read doesn’t show another’s', async ({ start, control }) => {
  control.addDevice(device('二号主机', '设备间', 58, [power()]))
  const app = await start({ entry: 'blank' })
  await openSystem(app, control, 'phone')
  await app.settle()
  // The first host's terminals have loaded by now, so there is something old that could stay on
  // show. After the refusal the tab must tell of the failure and not keep the earlier list.
  control.refuseNext('getZhGatewaySubDevice', '网关正忙')
  await app.tap('五恒主机')
  await app.role('radio', '二号主机').click()
  await app.expectToast('网关正忙')
  await app.tap('全屋环境')
  await expect(app.text('末端设备加载失败')).toBeVisible()
  await expect(app.button(/客厅五恒末端/)).toBeHidden()
})
