/*
 * Exercises the scene tab as admin and as member: favourites, order, card style, pictures, hiding,
 * deleting, timer tasks and backup. Most tests act through the tab and then read the simulated
 * home or the browser's storage, because what is on the screen alone does not prove what was
 * saved. Several change the simulated home directly, behind the app's back, to stand for another
 * phone or for lost data. Favourites are polled, since their saving finishes some time after the
 * tap.
 */
import type { Control } from '../../simulator'
import { expect, test } from '../kit'
import { sceneNamed } from './sceneEditing'
import { listed, menuEntries, openSceneTab } from './sceneTab'

const idOf = (control: Control, name: string) => sceneNamed(control, name).groups_func_id

/**
 * Gives the names in the order in which the server keeps the favourites. An id whose scene is gone
 * yields `undefined` rather than being skipped, so a leftover favourite makes the comparisons
 * fail.
 */
function favourites(control: Control) {
  const { scenes, favourites } = control.home()
  return favourites.map(
    ({ info_id }) => scenes.find((scene) => scene.groups_func_id === info_id)?.groups_func_name,
  )
}

test('stars never drop other favourites', async ({ start, control }) => {
  const app = await start()
  await app.settle()
  // While the favourites cannot be loaded, the app doesn't know which ones exist. A star tapped
  // then must send nothing, because a list built from that state would lack the others.
  control.replyAlways('getUsedSceneData', { code: 500, msg: '服务器忙' })
  await openSceneTab(app)
  await app.tap('常用 客厅全关')
  await app.settle()
  expect(control.requests('addCommonlyUsed')).toEqual([])

  control.heal()
  // The first star's reply is held while a second star is tapped in another room. Both have to end
  // up in the list, so the second must not be built on the state from before the first.
  const release = control.holdNext('addCommonlyUsed')
  await app.tapEach('常用 客厅全关', '餐厅', '常用 用餐')
  release()
  await expect.poll(() => favourites(control)).toEqual(['回家', '离家', '晚安', '客厅全关', '用餐'])
  await expect(app.button('常用 用餐')).toHaveAttribute('aria-pressed', 'true')

  await app.tapEach('客厅', '大卡片样式', '常用 客厅全关')
  await expect(app.button('常用 客厅全关')).toHaveAttribute('aria-pressed', 'false')
  // A deleted favourite is no part of the next list sent.
  await app.tapEach('更多 回家', '删除场景', '确定')
  await app.expectToast('删除成功!')
  // The star was taken off above, so this puts 客厅全关 back, at the end of the list and after 用餐.
  await app.tap('常用 客厅全关')
  await expect.poll(() => favourites(control)).toEqual(['离家', '晚安', '用餐', '客厅全关'])

  // Nor one that was chosen on another phone since.
  const { user_id } = control.home().favourites[0]!
  // The entry goes straight into the simulated home and the app isn't told. Taking 用餐 off must
  // therefore start from the server's list; working from the app's own would lose 夜读.
  control.home().favourites.push({ user_often_id: 9001, user_id, info_id: idOf(control, '夜读') })
  await app.tapEach('餐厅', '常用 用餐')
  await expect.poll(() => favourites(control)).toEqual(['离家', '晚安', '客厅全关', '夜读'])
  await app.tap('常用 用餐')
  await expect.poll(() => favourites(control)).toEqual(['离家', '晚安', '客厅全关', '夜读', '用餐'])
  // The star sits on a card that runs its scene when tapped, so none of the star taps may have
  // reached the card.
  expect(control.requests('controlScene')).toEqual([])
})

test('order, style, pictures and hidden scenes; a delete tidies the storage', async ({ start, control }) => {
  const [home, away, allOff] = ['回家', '离家', '客厅全关'].map((name) => idOf(control, name))
  const { room_id } = sceneNamed(control, '回家')
  // `id` is the position in the room, and the order is the reverse of the names above, so that it
  // can't be mistaken for an unsorted list.
  const sortArray = [allOff, away, home].map((groups_func_id, id) => ({ id, groups_func_id }))
  const orderKey = `${control.signIn('admin').loginInfo.home}SceneSort`
  const app = await openSceneTab(
    await start({ user: { debugging: true }, storage: { [orderKey]: [{ room_id, sortArray }] } }),
  )
  expect(await listed(app)).toEqual(['客厅全关', '离家', '回家'])

  await app.tapEach('小卡片样式', '更多 离家')
  await expect
    .poll(() => menuEntries(app))
    .toEqual(['更换图标', '编辑场景', '复制场景', '第三方支持', '隐藏', '删除场景'])
  await app.tapEach('更换图标', '图标6')
  await expect(app.picture('s-icon-7')).toBeVisible()
  // Choosing an icon stores the background as well. The label 图标6 belongs to the file numbered 7.
  expect(await app.stored('sceneImgs')).toEqual([
    { id: away, img: '/static/sceneImgs/s-back-1.png', icon: '/static/sceneImgs/s-icon-7.png' },
  ])

  await app.tapEach('更多 离家', '删除场景', '确定')
  await app.expectToast('删除成功!')
  expect(await app.stored('sceneImgs')).toEqual([])
  // Deleting the middle scene removes its entry but renumbers nothing: positions 0 and 2 remain.
  expect(await app.stored(orderKey)).toEqual([{ room_id, sortArray: [sortArray[0], sortArray[2]] }])

  await app.tapEach('更多 回家', '隐藏')
  await app.settle()
  await expect(app.text('场景 2')).toBeVisible()
  // A debugging user still sees the hidden scene, hence the count of 2 above. Storing the plain
  // sign-in ends that, and leaving the tab and coming back makes the list count again: one scene.
  await app.store('loginInfo', control.signIn('admin').loginInfo)
  await app.tapEach('首页', '场景')
  await expect(app.text('场景 1')).toBeVisible()
  await expect(app.button('小卡片样式')).toHaveAttribute('aria-pressed', 'true')
  await app.tap('客厅全关')
  await app.expectToast('执行成功')
  expect(await listed(app)).toEqual(['客厅全关'])
})

test('the list waits for the socket, and a floor without rooms can be left', async ({ start, control }) => {
  const home = control.home()
  home.floors.push({ ...home.floors[0], floor_id: 9999, floor_name: '阁楼' })
  control.refuseSockets()
  // The remembered floor is the one without rooms, so the tab opens on it once the connection
  // stands.
  const app = await start({ storage: { sceneFloor: 9999 } })
  await app.tap('场景')
  await expect(app.text('连接后显示场景')).toBeVisible()
  control.refuseSockets(false)
  // Gives the app time to try the socket again after the refusals have ended.
  await app.wind(3000)
  await expect(app.text('还没有房间')).toBeVisible()
  await app.tapEach('阁楼', home.floors[0]?.floor_name ?? '', '客厅')
  await expect(app.button('回家')).toBeVisible()
  expect(await app.stored('sceneRoom')).toBe(sceneNamed(control, '回家').room_id)
})

test('a member gets the picture chooser in place of the menu', async ({ start }) => {
  const app = await openSceneTab(await start({ account: 'member' }))
  await expect(app.button(/^常用/)).toBeHidden()
  await expect(app.role('tab', '自动化')).toBeHidden()
  // For a member the same button leads directly to the pictures, with no menu entry in between.
  await app.tapEach('更多 回家', '背景3')
  await expect(app.picture('sb-img-3')).toBeVisible()
})

test('a timer task is opened in its own editor, and deleted', async ({ start }) => {
  const app = await openSceneTab(await start({ home: 'knx' }))
  await app.tap('定时')
  await expect(app.text('已启用定时任务')).toBeVisible()
  await app.tapEach('更多 定时开帘', '编辑定时任务')
  await expect(app.front).toHaveAttribute('data-route', /KNX_TimerTaskPage/)
  await app.back()
  await app.tapEach('大卡片样式', '更多 定时开帘', '删除定时任务', '确定')
  await expect(app.text('这个房间还没有定时任务')).toBeVisible()
  // Timer tasks keep their card style under a key of their own.
  expect(await app.stored('autoStyle')).toBe(1)
})

test('a backup brings a lost scene back', async ({ start, control }) => {
  const app = await start({ route: '/pages/user/sync_scene' })
  await app.tap('立即备份')
  await app.declineThenConfirm('backupSceneData', '立即备份')
  await app.expectToast('备份成功!')
  await expect(app.text(/^上一次备份：\d{4}年\d\d月\d\d日 \d\d:\d\d:\d\d$/)).toBeVisible()
  // This drops the first scene on the server, which has to be 回家 for the last check to prove that
  // the backup restored it.
  control.home().scenes.shift()
  await app.tap(/^恢复数据/)
  await app.declineThenConfirm('restoreSceneData', /^恢复数据/)
  await app.expectToast('恢复成功!')
  expect(sceneNamed(control, '回家')).toBeDefined()
})
