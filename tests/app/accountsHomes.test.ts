/*
 * Drives the pages for homes and sub-accounts on phone and pad, and checks what the user sees
 * against what the simulated cloud was asked and what the app stored. Many tests steer one answer
 * through `control`: it is refused, replaced or held back, which has to be arranged before the tap
 * that sends the request. A held answer is let go later by calling the function that `holdNext`
 * returned, so a test can act while the request is under way. Where something must not happen, the
 * app is left to settle first, since the check could otherwise pass too early.
 */
import type { Route } from 'playwright-core'
import { drag, expect, test, type App } from '../kit'

const DETAIL = '/pages/user/userDetail'

async function answer(app: App, placeholder: string | RegExp, text: string) {
  await app.field(placeholder).fill(text)
  await app.tap('确定')
}

test('phone: homes are renamed, copied, deleted and switched', async ({ start, control }) => {
  // The stored `sceneRoom` belongs to the home that is left further down, and must be gone after
  // the switch.
  const app = await start({ route: DETAIL, parameters: { page: 3 }, storage: { sceneRoom: 5 } })
  await app.tapEach('云顶公寓', '编辑家庭')
  await expect(app.field('请输入家庭名称')).toHaveValue('云顶公寓')
  await answer(app, '请输入家庭名称', '山居')
  // Four taps in a row: the row, its copy action, the row of the new copy, and the delete action
  // of that copy.
  await app.tapEach('山居', '复制家庭', '山居(副本)', '删除家庭')
  await expect(app.text('是否确定删除 "山居(副本)" ？')).toBeVisible()
  await app.declineThenConfirm('deleteHome', '山居(副本)', '删除家庭')
  await expect(app.button('山居(副本)')).toBeHidden()

  await app.tapEach('山居', '切换家庭')
  await app.declineThenConfirm('changeHome', '山居', '切换家庭')
  await expect(app.css('[data-route]')).toHaveCount(1)
  await expect(app.button('山居 当前')).toBeVisible()
  expect(await app.stored('loginInfo')).toMatchObject({ gwType: 'knx', home_role: 3, role: 1 })
  expect(await app.stored('sceneRoom')).toBeUndefined()
  // The array has to match in length too: the new home's socket is there and the old one is
  // closed. It is polled because the socket follows the switch in its own time.
  await expect.poll(() => control.sockets()).toMatchObject([{ homeId: control.home('knx').home_id }])
  await app.tap('返回')
  await expect(app.front).toHaveAttribute('data-route', '/pages/index/index')
})

test('phone: a double tap opens one sheet, however slowly it loads', async ({ start }) => {
  const app = await start({ route: DETAIL, parameters: { page: 3 } })
  // The route handler is `resolve` itself, so the request for the sheet's script hangs until the
  // test continues it. `times: 1` lets later requests through.
  const loading = new Promise<Route>(
    (resolve) => void app.page.route('**/ActionSheet*.js', resolve, { times: 1 }),
  )
  // Both clicks land while the script is still held back.
  await app.button('云顶公寓').dblclick()
  await (await loading).continue()
  await app.tap('编辑家庭')
  await expect(app.field('请输入家庭名称')).toBeVisible()
})

test('phone: the current home is handed over while a search hides it', async ({ start, control }) => {
  const app = await start({ route: DETAIL, parameters: { page: 3 } })
  // The current home is now missing from the list, so the action below can't take it from a
  // visible row.
  await app.field('搜索家庭').fill('云顶')
  await app.settle()
  await expect(app.text('湖畔小院')).toHaveCount(0)
  await app.tapEach('操作', '移交家庭')
  // The number is typed with spaces and must still find the member.
  await answer(app, '请输入移交用户的账号(手机号)', '138 0000 0002')
  await expect(app.button('云顶公寓 当前')).toBeVisible()
  expect(control.home().adminId).toBe(control.signIn('member').loginInfo.user_id)
})

test('pages of homes: a refused one is asked for again, an older search is dropped', async ({
  start,
  control,
}) => {
  const app = await start({ state: 'manyHomes', account: 'engineer', route: DETAIL, parameters: { page: 3 } })
  const rows = app.button(/^样板间/)
  await expect(rows).toHaveCount(18)
  // The next request for the list is the one that scrolling sets off, for page 2.
  control.refuseNext('homeListPage', '服务器忙')
  await rows.last().scrollIntoViewIfNeeded()
  await app.expectToast('服务器忙')
  await app.tap('加载更多')
  await expect(rows).toHaveCount(38)
  await rows.last().scrollIntoViewIfNeeded()
  await expect(rows).toHaveCount(43)
  // Page 2 appears twice: after the refusal the same page is asked for again, and none is skipped.
  // The rows grow accordingly from 18 by 20 to 38, then by 5 to 43.
  expect(control.requests('homeListPage').map(({ fields }) => fields.page)).toEqual([1, 2, 2, 3])

  // The answer to the first search is kept back until the second one has been shown.
  const release = control.holdNext('homeListPage')
  await app.field('搜索家庭').fill('样板间1')
  // Four requests for pages came before, so the fifth is the search. Without this wait the second
  // text could replace the first before anything was sent.
  await control.waitForRequest('homeListPage', 5)
  await app.field('搜索家庭').fill('样板间43')
  await expect(rows).toHaveCount(1)
  release()
  // The late answer gets its chance to do harm. Shown by mistake, it would bring several rows, as
  // 样板间1 is also the beginning of 样板间10 to 样板间19.
  await app.settle()
  await expect(rows).toHaveCount(1)

  await app.tapEach('样板间43', '加入项目', '确定', '云顶样板间', '确定')
  await app.expectToast('加入成功!')
  expect(control.requests('updateHome')).toMatchObject([{ fields: { home_name: '样板间43', project_id: 2 } }])
})

test('pad: a home that was handed over or deleted is left', async ({ start, control }) => {
  const app = await start({ size: 'pad' })
  await app.tapEach('我的', '家庭管理', '湖畔小院的更多操作', '移交家庭')
  await answer(app, '请输入移交用户的账号', '13800000002')
  await expect(app.button('云顶公寓 当前')).toBeVisible()
  expect(await app.stored('loginInfo')).toMatchObject({ home: control.home('knx').home })

  await app.tapEach('云顶公寓的更多操作', '删除家庭', '确定')
  await expect(app.text('暂无家庭')).toBeVisible()
  await expect(app.text('云顶公寓')).toHaveCount(0)
  await expect(app.button('账户管理')).toBeHidden()
  // Without a home there is nothing to listen to, so no socket may stay open.
  await expect.poll(() => control.sockets()).toEqual([])
})

test('pad: the mark follows the home that the app is in, whatever fails', async ({ start, control }) => {
  const app = await start({ size: 'pad' })
  await app.tapEach('我的', '家庭管理', '云顶公寓')
  // The code is that of a success, but the content names no home. The app must treat this as a
  // failure and stay where it is.
  control.replyNext('changeHome', { code: 200, msg: '', content: {} })
  await app.tap('确定')
  await app.expectToast('切换失败')
  await expect(app.button('湖畔小院 当前')).toBeVisible()

  // The list and the main frame ask, in either order, and the main frame says nothing of it.
  control.refuseNext('homeListPage', '服务器忙')
  control.refuseNext('homeListPage', '服务器忙')
  await app.tapEach('云顶公寓', '确定')
  await app.expectToast('服务器忙')
  // The switch itself succeeded, so the mark moves although the list couldn't be loaded again.
  await expect(app.button('云顶公寓 当前')).toBeVisible()
  await app.tapEach('湖畔小院', '确定')
  await expect(app.button('湖畔小院 当前')).toBeVisible()
})

test('pad: while a home is being made the tabs work, and no tap makes another', async ({
  start,
  control,
}) => {
  const app = await start({ size: 'pad' })
  await app.tapEach('我的', '家庭管理', '创建家庭')
  const release = control.holdNext('creatHome')
  await app.within(app.dialog).field('请输入家庭名称').fill('山居')
  await app.tap('确定')
  await control.waitForRequest('creatHome')
  // The user leaves the page and returns while the request is still open. The state of being at
  // work has to outlive the page, or the last tap would open a second dialog.
  await app.tapEach('首页', '我的', '家庭管理', '创建家庭')
  await expect(app.dialog).toHaveCount(0)
  await app.tapEach('湖畔小院的更多操作', '复制家庭')
  await app.settle()
  // Copying makes a home as well, so it is blocked for the same time.
  expect(control.requests('homeCopy')).toEqual([])
  release()
  await app.expectToast('创建成功!')
  await expect(app.button('山居')).toHaveCount(1)
})

test('a home whose making was never answered is listed, so nobody makes it twice', async ({
  start,
  control,
}) => {
  const app = await start({ size: 'pad' })
  await app.tapEach('我的', '家庭管理', '创建家庭')
  await app.within(app.dialog).field('请输入家庭名称').fill('山居')
  // The function that would release the answer is dropped on purpose: this request can only run
  // into its timeout.
  control.holdNext('creatHome')
  await app.tap('确定')
  await control.waitForRequest('creatHome')
  await app.wind(60_000)
  await app.expectToast('请求超时！')
  // The cloud has made the home although the app heard nothing of it. Seeing it in the list keeps
  // the user from trying again.
  await expect(app.button('山居')).toBeVisible()
})

test('pad: of two switches under way the last one counts', async ({ start, control }) => {
  const app = await start({ state: 'manyHomes', account: 'engineer', size: 'pad' })
  const answerFirst = control.holdNext('changeHome')
  await app.tapEach('我的', '家庭管理', '云顶公寓', '确定')
  await control.waitForRequest('changeHome')
  // Each hold takes one request, so the second is set after the first request has arrived.
  const answerLast = control.holdNext('changeHome')
  await app.tapEach('样板间1', '确定')
  await control.waitForRequest('changeHome', 2)
  // Both answers come in the order of the taps, and close together. The app must end in the home
  // tapped last.
  answerFirst()
  answerLast()
  await expect(app.button('样板间1 当前')).toBeVisible()
})

test('pad: a switch that is answered after the logout signs nobody in', async ({ start, control }) => {
  const app = await start({ size: 'pad' })
  const release = control.holdNext('changeHome')
  await app.tapEach('我的', '家庭管理', '云顶公寓', '确定', '退出登录', '确定')
  await expect(app.field('请输入手机号')).toBeVisible()
  release()
  // The token is already absent before the release, so the check means something only once the
  // late answer has been dealt with.
  await app.settle()
  expect(await app.stored('request-token')).toBeUndefined()
})

test('phone: rights belong to the chosen member and are saved one at a time', async ({ start, control }) => {
  const app = await start({ route: DETAIL, parameters: { page: 5 } })
  const room = (name: string | RegExp) => app.role('checkbox', name)
  await app.tapEach(/^13800000002/, '权限设置')
  await expect(room('客厅')).toBeChecked()

  // While the second member's rights are loading, those of the first must not be shown or be open
  // to change: 客厅 was ticked a moment ago and is now absent.
  const releaseRights = control.holdNext('getSubAccountRoom')
  await app.tapEach('返回', /^13800000003/, '权限设置')
  await expect(room(/全选/)).toBeDisabled()
  await expect(room('客厅')).toHaveCount(0)
  releaseRights()

  const releaseSave = control.holdNext('updateSubAccountRoomOwner')
  // The first tap is sent at once with one room. The other two fall into the time when its answer
  // is held, and go out together afterwards. This member starts without rooms, so the saves hold 1
  // and then 3, not 1, 2 and 3.
  await app.tapEach('客厅', '餐厅', '厨房')
  releaseSave()
  await control.waitForRequest('updateSubAccountRoomOwner', 2)
  await app.settle()
  const saves = control.requests('updateSubAccountRoomOwner')
  expect(saves.map(({ fields }) => fields.room_id.length)).toEqual([1, 3])

  control.refuseNext('updateSubAccountRoomOwner', '保存失败')
  await room(/全选/).click()
  await app.expectToast('保存失败')
  // The refused save of all rooms is taken back on screen, to the three that were saved before.
  await expect(app.css('[role="checkbox"][aria-checked="true"]')).toHaveCount(3)
})

test('rooms that a phone and a pad grant and take away at once all stay so', async ({ start }) => {
  const phone = await start({ route: DETAIL, parameters: { page: 5 } })
  const pad = await start({ size: 'pad' })
  await phone.tapEach(/^13800000002/, '权限设置')
  await pad.tapEach('我的', '账户管理', /^13800000002/, '一楼 / 餐厅')
  // The member starts with 客厅, 餐厅 and 次卧. The pad has unticked 餐厅 but not saved it. Meanwhile the
  // phone takes away 客厅 and grants 厨房, which the pad's page doesn't know.
  await phone.tapEach('客厅', '厨房')
  await phone.settle()
  await pad.tap('完成')
  await pad.expectToast('设置成功!')
  // The phone's page was loaded before the pad saved. If it sent its whole list, 餐厅 would come
  // back.
  await phone.tap('书房')
  await phone.settle()

  await pad.tap(/^13800000002/)
  await expect(pad.css('[role="checkbox"][aria-checked="true"]')).toHaveText([/厨房/, /次卧/, /书房/])
})

test('phone: members are added, removed and made administrator', async ({ start }) => {
  const app = await start({ route: DETAIL, parameters: { page: 5 } })
  await app.tapEach('+ 添加', '确定')
  await app.expectToast('输入的账号不能为空!')
  await answer(app, '请输入子账户账号', '138 0000 0006')
  await app.expectToast('添加成功!')
  await expect(app.dialog).toBeHidden()

  await drag(app.button(/^13800000006/), { from: { x: 0.8 }, to: { x: 0.3 } })
  await app.tap('删除 13800000006')
  await expect(app.text('是否确定删除 13800000006 ?')).toBeVisible()
  await app.decline('deleteSubAccount')
  // After the refusal the row has to be drawn aside again to reach its delete button.
  await drag(app.button(/^13800000006/), { from: { x: 0.8 }, to: { x: 0.3 } })
  await app.tapEach('删除 13800000006', '确定')
  await expect(app.button(/^13800000006/)).toBeHidden()

  await app.tapEach(/^13800000002/, '权限移交')
  await app.declineThenConfirm('moveHomer', /^13800000002/, '权限移交')
  await expect(app.text('用户')).toBeVisible()
  await expect(app.text('子账户')).toBeHidden()
  expect(await app.stored('loginInfo')).toMatchObject({ home_role: 1 })
})

test('a sub-account whose adding was never answered is listed', async ({ start, control }) => {
  const app = await start({ route: DETAIL, parameters: { page: 5 } })
  await app.tap('+ 添加')
  control.holdNext('addSubAccount')
  await answer(app, '请输入子账户账号', '13800000006')
  await control.waitForRequest('addSubAccount')
  await app.wind(60_000)
  await app.expectToast('请求超时！')
  await expect(app.button(/^13800000006/)).toBeVisible()
})

test('pad: rights are saved only when the user is done', async ({ start, control }) => {
  const app = await start({ size: 'pad' })
  // The tick for the first room is given up by going back, so it must appear in neither save
  // below.
  await app.tapEach('我的', '账户管理', /^13800000003/, '一楼 / 客厅', '返回', /^13800000003/, '二楼 / 主卧')
  control.refuseNext('updateSubAccountRoomOwner', '保存失败')
  await app.tap('完成')
  await app.expectToast('保存失败')
  await app.tap('完成')
  await app.expectToast('设置成功!')
  await expect(app.text('子账户')).toBeVisible()
  const bedroom = control.home().rooms.find(({ room_name }) => room_name === '主卧')?.room_id
  const saves = control.requests('updateSubAccountRoomOwner')
  // The refused save keeps the user's choice on the page, and the second tap sends the same room
  // again.
  expect(saves.map(({ fields }) => fields.room_id)).toEqual([[bedroom], [bedroom]])
})
