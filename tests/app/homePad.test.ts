/*
 * Covers the pad's home: its tiles, the device search, the floors and rooms, and the menu. Tiles
 * show a state that comes from loaded lists as well as from pushed reports, so the tests change
 * the simulated home behind the app's back and then wait for the tile or the pop-up over it to
 * follow. Several of them go into the search or to another tab and back, since coming back is what
 * makes the home look at its rooms again.
 */
import type { Id } from '../../src/types/records'
import { expect, test } from '../kit'
import type { App } from '../kit/app'

const OFF_GRID = '设备已离网，请重新入网该设备!'
const tile = (app: App, name: string) => app.role('article', name)
/**
 * A tile's button reads as the device's name, a space and more text; the space in the pattern
 * keeps out devices whose longer names begin the same way.
 */
const tapTile = (app: App, name: string) => app.button(new RegExp(`^${name} `)).click()

test('tiles come page by page, in the stored order of each list', async ({ start, control }) => {
  const orderOf = (room_id: Id, name: string) => ({
    room_id,
    sortArray: [{ id: 0, equipment_id: control.record(name).equipment_id }],
  })
  // Room id 0 stands for the 全屋 list. Each order names a single device, which must come first
  // while the others follow it.
  const orders = [orderOf(0, '书房台灯'), orderOf(control.record('客厅吊灯').room_id, '电视插座')]
  const app = await start({
    size: 'pad',
    storage: { [`${control.signIn().loginInfo.home}deviceSort`]: orders },
  })
  const tiles = app.role('article')
  await expect(tiles).toHaveCount(20)
  await expect(tiles.first()).toContainText('书房台灯')
  // Scrolling to the last of the first 20 tiles brings in the other 16. Changing the room and
  // returning starts again at 20.
  await tiles.last().scrollIntoViewIfNeeded()
  await expect(tiles).toHaveCount(36)

  await app.role('tab', '客厅').click()
  await expect(tiles.first()).toContainText('电视插座')
  await expect(tile(app, '客厅五恒末端')).toHaveCount(0)
  await app.role('tab', '全屋').click()
  await expect(tiles).toHaveCount(20)
})

test('tiles are live after another tab, and a pop-up after a reload', async ({ start, control }) => {
  const app = await start({ size: 'pad' })
  await app.role('tab', '我的').click()
  await app.role('tab', '首页').click()
  await app.role('switch', '厨房灯').click()
  await expect(tile(app, '厨房灯')).toContainText('厨房 | 已开启')
  // A report is pushed to open sockets, so sending it before the app has connected would lose it.
  await control.waitForSocket()
  control.report('厨房灯', '开关', '关')
  await expect(tile(app, '厨房灯')).toContainText('已关闭')

  await tapTile(app, '客厅吊灯')
  await expect(app.dialog).toContainText('80%')
  control.closeSockets()
  // Renamed while the socket is down, so the open pop-up can learn the name only from the reload
  // after reconnecting. From here on the device is looked up as 大吊灯.
  control.device('客厅吊灯').equipment_name = '大吊灯'
  await expect(app.text('网络异常，请检查网络连接')).toBeVisible()
  await app.wind(3000)
  await expect(app.dialog).toContainText('大吊灯')
  control.report('大吊灯', '亮度', 35)
  await expect(app.dialog).toContainText('35%')
  await app.tap('关闭窗口')
  await expect(app.dialog).toBeHidden()
})

test.for([
  ['admin', 1],
  ['engineer', 0],
] as const)('%s: the settings of a plain or a lost device', async ([account, popups], { start, control }) => {
  const app = await start({ size: 'pad', account, home: 'wifi' })
  for (const name of ['厨房灯', '花架灯']) {
    await tapTile(app, name)
    await app.settle()
    await expect(app.dialog).toHaveCount(popups)
    await app.page.keyboard.press('Escape')
    await expect(app.dialog).toHaveCount(0)
  }
  // For the engineer the plain lamp does nothing and the lost one gives this toast; the admin gets
  // a pop-up for both and no toast.
  expect(await app.toasts()).toEqual(popups ? [] : [OFF_GRID])
  await app.role('switch', '花架灯').click()
  // The switch of a lost device leads to another question about its state, where a command would
  // otherwise go out.
  await control.waitForRequest('getOffGridState', 2)
  expect(control.requests('controlDevice')).toEqual([])
})

test('the search covers every floor and hosts the pop-ups', async ({ start, control }) => {
  const app = await start({ size: 'upright' })
  await app.tap('搜索设备')
  await app.field('请输入设备名称').fill('灯')
  await app.button('搜索').click()
  await app.role('switch', '书房台灯').click()
  await expect(tile(app, '书房台灯')).toContainText('已关闭')
  await tapTile(app, '花架灯')
  await app.expectToast(OFF_GRID)
  expect(control.requests('getOffGridState')).toEqual([])

  await tapTile(app, '书房台灯')
  await expect(app.dialog).toContainText('90%')
  await app.tap('关闭窗口')
  await app.tap('返回')
  await expect(app.role('tab', '全屋')).toBeVisible()
})

test('a device renamed from the search shows its new name there', async ({ start }) => {
  const app = await start({ size: 'pad' })
  await expect(tile(app, '厨房灯')).toBeVisible()
  await app.tap('搜索设备')
  await app.field('请输入设备名称').fill('厨房')
  await app.button('搜索').click()
  await tapTile(app, '厨房灯')
  await app.button(/^设备名称/).click()
  // The name dialog lies over the settings pop-up, so the last dialog is the one with the field.
  await app.within(app.dialog.last()).role('textbox').fill('厨房顶灯')
  await app.tap('确定')
  await expect(tile(app, '厨房顶灯')).toBeVisible()
  await expect(app.dialog).toHaveCount(0)
})

test('a member whose only room is upstairs finds it, also after another tab', async ({ start, control }) => {
  const upstairs = control.record('次卧灯').room_id
  control.home().members.forEach((member) => (member.roomIds = [upstairs]))
  const app = await start({ size: 'pad', account: 'member' })
  await expect(app.role('tab', '次卧')).toBeVisible()
  await app.role('tab', '场景').click()
  await expect(app.role('tab', '次卧')).toBeVisible()
  await app.role('tab', '首页').click()
  await expect(tile(app, '次卧灯')).toBeVisible()

  // The floor that is shown stays, whatever comes to another one.
  control.home().members.forEach((member) => member.roomIds.push(control.record('客厅吊灯').room_id))
  await app.tap('搜索设备')
  await app.tap('返回')
  await expect(tile(app, '客厅吊灯')).toBeVisible()
  await expect(app.role('tab', '次卧')).toBeVisible()
  // The room ids went from 次卧 to 次卧 and 客厅; taking off the first leaves 客厅. The floor on show is
  // now without rooms, and the home has to change to the other one.
  control.home().members.forEach(({ roomIds }) => roomIds.shift())
  await app.tap('搜索设备')
  await app.tap('返回')
  await expect(app.role('tab', '客厅')).toBeVisible()

  // One that was chosen by hand stays, though it is empty.
  await app.tapEach('一楼', '二楼')
  await expect(app.text('还没有房间')).toBeVisible()
  await app.tapEach('搜索设备', '返回')
  await app.settle()
  await expect(app.text('还没有房间')).toBeVisible()
})

test('offline, the menu refuses every entry and stays open', async ({ start }) => {
  const app = await start({ size: 'pad', user: { online: false } })
  await expect(app.button('添加设备')).toHaveCount(0)
  await app.tap('更多')
  await app.tap('房间管理')
  await app.expectToast('当前为离线模式!')
  await expect(app.role('menuitem', '面板管理')).toBeVisible()
})
