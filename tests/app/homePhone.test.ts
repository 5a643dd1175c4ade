/*
 * Covers the phone's home: cards and their inline controls, rooms and floors, favourite scenes,
 * the search and the weather. Commands go out as requests and device states come back as socket
 * frames, and many tests pit the two against each other by holding a reply while a newer frame
 * arrives; the newer state must win. Others cut or refuse the connection and check that the app
 * catches up afterwards. Time is moved by hand with `wind`, which is how holds, reconnects and
 * timeouts are reached without waiting.
 */
import { drag, expect, longPress, test, touchTap } from '../kit'
import type { App } from '../kit/app'

const OFF_GRID = '设备已离网，请重新入网该设备!'
const card = (app: App, name: string) => app.role('article', name)
/**
 * The name must be followed by a space or the end, so that a longer name with the same beginning
 * doesn't match.
 */
const face = (app: App, name: string) => app.button(new RegExp(`^${name}( |$)`))
const expectRoom = (app: App, name: string) =>
  expect(app.role('tab', name)).toHaveAttribute('aria-selected', 'true')
const expectPage = (app: App, route: string) => expect(app.front).toHaveAttribute('data-route', route)

test('cards switch their devices, follow them and keep their state when refused', async ({
  start,
  control,
}) => {
  const app = await start()
  await app.role('switch', '沙发射灯').click()
  await expect(card(app, '沙发射灯')).toContainText('客厅 | 已开启')
  expect(control.value('沙发射灯', '开关')).toBe('1')

  await app.role('switch', '客厅筒灯').click()
  await control.waitForRequest('androidControl')
  expect(control.requests('androidControl')[0]?.fields).not.toHaveProperty('gateway_id')

  await control.waitForSocket()
  // For this curtain position 100 is the closed end, as the next check on its card shows.
  control.report('客厅窗帘', '位置', 100)
  control.setOnline('电视插座', false)
  await expect(card(app, '客厅窗帘')).toContainText('已关闭')
  await expect(card(app, '电视插座')).toContainText('设备离线')
  await expect(card(app, '客厅温湿度')).toContainText('23.60℃')

  control.refuseNext('controlDevice', '网关离线')
  await app.role('switch', '客厅吊灯').click()
  await app.expectToast('网关离线')
  // Leaving the room and returning shows that the refused switch is on in the app's data too, and
  // not just on the card that was tapped.
  await touchTap(app.role('tab', '餐厅'))
  await expectRoom(app, '餐厅')
  await app.tap('客厅')
  await expect(app.role('switch', '客厅吊灯')).toBeChecked()

  await app.tap('玄关')
  // The switches rest for half a second after one was turned off.
  await app.wind(500)
  await app.role('switch', '全屋安防').click()
  await expect(card(app, '全屋安防')).toContainText('布放')
})

test('rooms go round under a swipe, and floor, room and style are remembered', async ({ start, control }) => {
  const app = await start()
  // A swipe to the left goes on to the next room. To the right from 客厅 it wraps round to the last
  // one, 设备间. Neither may count as a tap on the card, so the page stays the same.
  await drag(card(app, '电视墙灯带'), { to: { x: -1 } })
  await expectRoom(app, '餐厅')
  await expectPage(app, '/pages/index/index')
  await app.tap('客厅')
  await drag(card(app, '客厅吊灯'), { to: { x: 2 } })
  await expectRoom(app, '设备间')

  await app.tap('一楼')
  await app.tap('二楼')
  await app.tap('书房')
  await app.tap('列表样式')
  await app.restart()
  await expectRoom(app, '书房')
  await expect(card(app, '书房台灯')).toContainText('开启 90%')

  const home = control.home()
  const upstairs = control.record('书房台灯').room_id
  const floorId = home.rooms.find((room) => room.room_id === upstairs)?.floor_id
  // The upstairs rooms vanish while the app still remembers one of them. It has to come up with an
  // empty floor, from which the other floor can be reached.
  control.replyAlways('getRoomList', {
    code: 200,
    content: { list: home.rooms.filter((room) => room.floor_id !== floorId) },
  })
  await app.restart()
  await expect(app.text('还没有房间')).toBeVisible()
  await app.tap('二楼')
  await app.tap('一楼')
  await expect(card(app, '客厅吊灯')).toBeVisible()
})

test('favourite scenes don’t wait for the rooms: late ones would push the cards from under a finger', async ({
  start,
  control,
}) => {
  const showRooms = control.holdNext('getRoomList')
  const app = await start()
  // The room list is still held here. Scenes that waited for it would never be asked for and the
  // test would stop at this line.
  await control.waitForRequest('getUsedSceneData')
  showRooms()
  await expect(app.button('回家')).toBeVisible()
})

test('a card’s slider with reversed bounds sends nothing', async ({ start, control }) => {
  const brightness = control.device('客厅吊灯').equipment_act.find((fn) => fn.act_name === '亮度')!
  // The range is stored as JSON text; here min is 100 and max is 1, which leaves the slider no
  // valid span.
  brightness.value_range = JSON.stringify([
    { name: 'min', value: '100' },
    { name: 'max', value: '1' },
  ])
  const app = await start({ storage: { mainStyle: 1 } })
  await drag(app.within(card(app, '客厅吊灯')).role('slider'), { to: { x: 0.2 } })
  await app.settle()
  expect(control.requests('controlDevice')).toEqual([])
})

test('the inline controls send their commands and open nothing', async ({ start, control }) => {
  // An empty position must read as --% and not as 0%.
  control.device('客厅窗帘').equipment_act.find((fn) => fn.act_name === '位置')!.value = ''
  const app = await start({ storage: { mainStyle: 1 } })
  await expect(card(app, '客厅窗帘')).toContainText('开启 --%')
  // The drag ends beyond the right edge, at 1.2 times the way, and has to stop at 100%. The whole
  // drag makes one command, not one for each move.
  await drag(app.within(card(app, '客厅吊灯')).role('slider'), { to: { x: 1.2 } })
  await expect(card(app, '客厅吊灯')).toContainText('开启 100%')
  await expect.poll(() => control.value('客厅吊灯', '亮度')).toBe('100')
  expect(control.requests('controlDevice')).toHaveLength(1)

  const warmer = app.within(card(app, '客厅空调')).button('提高温度')
  await warmer.click()
  await expect.poll(() => control.value('客厅空调', '温度')).toBe('27')
  control.refuseNext('controlDevice', '网关离线')
  await warmer.click()
  await app.expectToast('网关离线')
  // The second step was refused, so the card goes back to the 27 the simulator holds.
  await expect(card(app, '客厅空调')).toContainText('27℃')

  control.replyNext('androidControl', { code: 200 })
  await app.button('下一首').click()
  await control.waitForRequest('androidControl')
  // The player's command names its gateway, unlike the one for 客厅筒灯 in the first test, though both
  // use the same operation.
  expect(control.requests('androidControl')[0]?.fields).toHaveProperty('gateway_id')
  await app.settle()
  await app.button('播放').click()
  await expect(app.button('暂停')).toBeVisible()
  await expectPage(app, '/pages/index/index')
})

test('a tap opens a control page, a long hold the settings, and neither a lost device', async ({
  start,
  control,
}) => {
  const app = await start()
  // 600 ms is too long for a tap and too short for the settings. The 2,000 ms that follow would
  // set off a hold timer that was not cancelled on release.
  await longPress(face(app, '客厅吊灯'), 600)
  await app.wind(2000)
  await expectPage(app, '/pages/index/index')

  await longPress(face(app, '客厅吊灯'), 2100)
  await expectPage(app, '/pages/home/deviceSetting')
  await app.back()
  await app.settle()
  control.clearRequests()
  const releaseDetail = control.holdNext('getDeviceDetail')
  await face(app, '客厅吊灯').click()
  await control.waitForRequest('getDeviceDetail')
  // This frame overtakes the page's reply, and the home shows it before its own reply is there.
  control.report('客厅吊灯', '开关', '关')
  await expect.poll(() => app.page.locator('[aria-label="客厅吊灯"].lit').count()).toBe(0)
  // The held reply arrives after the frame that turned the lamp off, and the page must keep
  // showing OFF.
  releaseDetail()
  await expect(app.text('OFF')).toBeVisible()
  // The home's own list is held as well, so 已关闭 has to come from the frame received while the
  // control page was in front.
  const releaseList = control.holdNext('getDeviceList')
  await app.back()
  await expect(card(app, '客厅吊灯')).toContainText('已关闭')
  releaseList()
  await app.settle()

  control.setInNetwork('客厅吊灯', false)
  await expect(card(app, '客厅吊灯')).toContainText('设备离网')
  await face(app, '客厅吊灯').click()
  await app.expectToast(OFF_GRID)
  await app.role('switch', '客厅吊灯').click()
  // The tap on the card asked once and the switch asks again, hence the second request; no command
  // may follow either.
  await control.waitForRequest('getOffGridState', 2)
  await face(app, '电视插座').click()
  await app.settle()
  await expectPage(app, '/pages/index/index')
  expect(control.requests('controlDevice')).toEqual([])
})

test.for([
  ['wifi', 'controlScene', '回家'],
  ['knx', 'controlFixedScene', '会客'],
] as const)(
  '%s: a favourite runs once and stays marked',
  async ([home, operation, name], { start, control }) => {
    const app = await start({ home })
    const release = control.holdNext(operation)
    // With the reply held, the second click falls into the running scene and must be ignored.
    await app.button(name).dblclick()
    release()
    await app.expectToast('执行成功')
    await touchTap(app.role('tab', '场景'))
    await expect(app.role('tab', '场景')).toHaveAttribute('aria-selected', 'true')
    expect(control.requests(operation)).toHaveLength(1)
    await app.restart()
    await expect(app.button(name)).toHaveAttribute('aria-current', 'true')
  },
)

// 设备隐藏 takes an engineer or debugging, and 面板管理 a home that is online and not knx. Debugging while
// offline therefore leaves the first two entries. The last number tells whether the add button is
// there.
test.for([
  [{ account: 'admin' }, ['房间管理', '设备管理', '面板管理'], 1],
  [{ account: 'engineer', home: 'wifi' }, ['房间管理', '设备管理', '面板管理', '设备隐藏'], 0],
  [{ user: { debugging: true } }, ['房间管理', '设备管理', '面板管理', '设备隐藏'], 1],
  [{ user: { debugging: true, online: false } }, ['房间管理', '设备管理'], 0],
  [{ home: 'knx' }, ['房间管理', '设备管理'], 0],
] as const)('%j is offered %j', async ([options, entries, addButtons], { start }) => {
  const app = await start(options)
  await app.tap('更多')
  await expect.poll(() => app.role('menuitem').allInnerTexts()).toEqual(entries)
  await expect(app.button('添加设备')).toHaveCount(addButtons)
  await app.tap('房间管理')
  await expectPage(app, '/pages/home/manageDetail')
})

test('a lost socket is told, and nothing that happened meanwhile is missed', async ({ start, control }) => {
  const app = await start()
  await expect(card(app, '客厅吊灯')).toContainText('已开启')
  await control.waitForSocket()
  // New sockets are refused before the open one is closed, or the app could be connected again at
  // once.
  control.refuseSockets()
  control.closeSockets()
  await expect(app.text('网络异常，请检查网络连接')).toBeVisible()
  await app.settle()
  // No socket is open, so this change can reach the app only through the list it loads after
  // reconnecting.
  control.report('客厅吊灯', '开关', '关')

  control.clearRequests()
  const release = control.holdNext('getDeviceList')
  control.refuseSockets(false)
  await app.wind(3000)
  // The request must be out before the next report, so that the report falls between the request
  // and its reply.
  await control.waitForRequest('getDeviceList')
  // This frame overtakes a reply that doesn't know of it.
  control.report('沙发射灯', '开关', '开')
  await expect(card(app, '沙发射灯')).toContainText('已开启')
  release()
  await expect(card(app, '客厅吊灯')).toContainText('已关闭')
  await expect(card(app, '沙发射灯')).toContainText('已开启')
  await expect(app.text('网络异常，请检查网络连接')).toBeHidden()
})

test('the devices are fetched during the splash, and what changes meanwhile is not lost', async ({
  start,
  control,
}) => {
  const app = await start({ entry: 'splash' })
  await control.waitForRequest('getDeviceList')
  control.report('沙发射灯', '开关', '开')
  await expect(card(app, '沙发射灯')).toContainText('已开启')
  // The home takes over the list fetched during the splash. A second request would hide a report
  // lost in between.
  expect(control.requests('getDeviceList')).toHaveLength(1)
})

test('a load that fails says so and can be tried again', async ({ start, control }) => {
  // The returned function ends the dropping, and calling it before the retry lets the same load
  // succeed.
  const heal = control.dropAlways('getDeviceList')
  const app = await start()
  await app.expectToast('请求超时！')
  await app.settle()
  heal()
  await app.tap('重新加载')
  await expect(card(app, '客厅吊灯')).toBeVisible()
})

test.for([
  ['phone', 'getFloorList'],
  ['phone', 'getDeviceList'],
  ['pad', 'getDeviceList'],
] as const)(
  '%s: waiting for %s leaves the way to the other tabs open',
  async ([size, silent], { start, control }) => {
    const release = control.holdNext(silent)
    const app = await start({ size })
    // Room tabs prove that the floors have loaded and that the wait is for the devices. With the
    // floor list held there are none to look for.
    if (silent === 'getDeviceList') await expect(app.role('tab', '餐厅')).toBeVisible()
    await control.waitForRequest(silent)
    await app.role('tab', '我的').click()
    await expect(app.role('tab', '我的')).toHaveAttribute('aria-selected', 'true')
    release()
  },
)

test('the search finds by name, and its cards stay live behind a control page', async ({
  start,
  control,
}) => {
  control.device('客厅吊灯').equipment_name = '100%吊灯'
  const app = await start()
  await app.tap('搜索设备')
  await app.field('请输入设备名称').fill('%吊')
  // Typing alone finds nothing; the search runs on the button or on Enter. The % is meant
  // literally and must match 100%吊灯 alone.
  await expect(app.role('article')).toHaveCount(0)
  await app.button('搜索').click()
  await expect(app.role('article')).toHaveCount(1)
  // A phone's keyboard stays over the results for as long as the field has the focus.
  await app.field('请输入设备名称').press('Enter')
  await expect(app.field('请输入设备名称')).not.toBeFocused()

  // The page has the devices of the chosen floor alone.
  await app.field('请输入设备名称').fill('书房台灯')
  await app.button('搜索').click()
  await expect(app.text('一楼没有找到相关设备')).toBeVisible()
  await app.field('请输入设备名称').fill('%吊')
  await app.button('搜索').click()

  await face(app, '100%吊灯').click()
  await expectPage(app, '/pages/home/deviceDetail')
  // Reported while the control page covers the search, so the card has to be right as soon as it
  // is seen again.
  control.report('100%吊灯', '亮度', 15)
  await app.back()
  await expect(card(app, '100%吊灯')).toContainText('开启 15%')
  control.report('100%吊灯', '开关', '关')
  await expect(card(app, '100%吊灯')).toContainText('关闭 15%')
})

test('the weather follows the chosen place, which is kept only when it is known', async ({
  start,
  control,
}) => {
  const app = await start()
  const weather = app.role('region', '天气')
  await expect(weather).toContainText('22℃晴优')
  // The answer for 黄浦 is held until 长安 has been chosen and shown. Coming last, it must not replace
  // the weather of the newer choice.
  const answerLate = control.holdNext('/weather')
  await app.tapEach('北京·东城', '上海', '上海', '黄浦')
  await control.waitForRequest('/weather', 2)
  await app.tapEach('上海·黄浦', '河北省', '石家庄', '长安')
  await expect(weather).toContainText('-3℃小雪')
  answerLate()
  await app.settle()
  await expect(weather).toContainText('-3℃小雪')
  expect(await app.stored('positionLocal')).toEqual({ cityName: '石家庄', districtName: '长安' })

  await app.tap('石家庄·长安')
  for (const name of ['海南省', '三沙']) await app.tap(name)
  await app.expectToast('未获取到当前城市的天气信息!')
  // A place without weather is not taken over: the button keeps the former one.
  await expect(app.button('石家庄·长安')).toBeVisible()
})

test('the weather is asked for again when the home is shown and the answer is old', async ({
  start,
  control,
}) => {
  const app = await start()
  const weather = app.role('region', '天气')
  const visit = () => app.tapEach('搜索设备', '返回')
  await expect(weather).toContainText('22℃')
  await visit()
  await app.settle()
  // The answer is still fresh, so coming back to the home asks for nothing.
  expect(control.requests('/weather')).toHaveLength(1)

  // A phone that wakes has no network yet.
  control.dropNext('/weather')
  // Replies are used up in order: the request on return is lost, and the one after it gets 9℃.
  control.replyNext('/weather', { data: { now: { temp: '9', weather: '阴' } } })
  await app.page.clock.fastForward('12:00:00')
  await visit()
  await control.waitForRequest('/weather', 2)
  // The reconnect is what brings the second attempt after the lost one.
  control.closeSockets()
  await expect(weather).toContainText('9℃阴')
  await expect(app.button('北京·东城')).toBeVisible()

  // Lit on its stand, it is neither shown again nor reconnected.
  await app.settle()
  control.replyNext('/weather', { data: [] })
  control.replyNext('/weather', { data: { now: { temp: '8', weather: '阴' } } })
  // The empty list carries no weather, so the app has to ask again by itself within these 55
  // minutes to reach 8℃. None of the failed attempts may raise a toast.
  await app.wind(55 * 60_000)
  await expect(weather).toContainText('8℃阴')
  expect(await app.toasts()).toEqual([])
})

test('an account without a current home is given its default one', async ({ start, control }) => {
  control.refuseNext('getDefaultHome', '请稍后再试')
  const app = await start({ user: { home: '' } })
  await app.expectToast('请稍后再试')
  // The first request was refused at the start. Tapping the home's tab makes the second, which
  // fills in the stored home and its type.
  await app.role('tab', '首页').click()
  await control.waitForSocket()
  expect(await app.stored('loginInfo')).toMatchObject({
    home: control.signIn().loginInfo.home,
    gwType: 'wifi',
  })
  expect(control.requests('getDefaultHome')).toHaveLength(2)
})

test("the article's pictures open in the preview, and a comment is declined", async ({ start }) => {
  const app = await start({ route: '/pages/found/foundDetail' })
  await expect(app.text('共12条评论')).toBeVisible()
  await app.field('请输入').fill('真不错')
  await app.tap('发送')
  await app.expectToast('暂不支持发表评论')
  // The declined text stays in the field, so nothing typed is lost.
  await expect(app.field('请输入')).toHaveValue('真不错')
  await app.tap('查看第1张图片')
  await expect(app.dialog).toBeVisible()
})
