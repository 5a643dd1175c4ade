/*
 * Exercises the pages that add, rename, delete, sort and hide rooms, devices and scenes, on the
 * phone and on the pad. `manage` enters such a page from the menu, while other tests open it
 * directly by route and parameters. `dragToTop` and `rowNames` work together: one moves a row, the
 * other reads the order from the page, and storage or a restart then tells whether the order was
 * kept. Refusals are tried before the successful step, so each test also shows that the page can
 * still be used after one.
 */
import { drag, expect, fingerOn, test } from '../kit'
import type { App } from '../kit/app'

const DENIED = '您没有此权限!'
/**
 * Reads the names in document order, so the result is the current sorting, including the one shown
 * in the middle of a drag.
 */
const rowNames = (app: App) =>
  app.role('listitem').evaluateAll((rows) => rows.map((row) => row.getAttribute('aria-label')))

async function manage(app: App, entry: string) {
  await app.button('更多').click()
  await app.tap(entry)
  await expect(app.role('heading', entry)).toBeVisible()
}

/**
 * Drags by the handle where the row has one and by the row itself otherwise. The button is
 * released only after the row has arrived in first place, because the list rearranges during the
 * drag and an early release could drop the row elsewhere.
 */
async function dragToTop(app: App, name: string) {
  const row = app.role('listitem', name)
  const handle = row.locator('[data-drag-handle]')
  await drag((await handle.count()) > 0 ? handle : row, { to: app.role('listitem').first(), release: false })
  await expect.poll(async () => (await rowNames(app))[0]).toBe(name)
  await app.page.mouse.up()
}

test('phone: a room is made once, renamed, dragged and deleted', async ({ start, control }) => {
  const app = await start()
  await manage(app, '房间管理')
  await expect(app.button('设备间')).toBeVisible()
  await expect(app.button('主卧')).toHaveCount(0)

  await app.tap('新增房间')
  // The field drops all of these characters, which leaves an empty name and thus the message for
  // one. The hyphen in 茶-室 further down disappears the same way.
  await app.field('房间名称').fill('？!😀')
  await app.tap('确定')
  await app.expectToast('房间名称不能为空!')
  await app.field('房间名称').fill('客厅')
  await app.tap('确定')
  await app.expectToast('房间名称已存在')
  await app.field('房间名称').fill('茶-室')
  await expect(app.field('房间名称')).toHaveValue('茶室')
  // The double click must not make the room twice.
  await app.button('确定').dblclick()
  await app.expectToast('新增成功!')
  await app.tap('茶室')
  // Four presses of 确定 led to two requests: the empty name sent none, the taken name 客厅 one and
  // the double click one.
  expect(control.requests('addRoom')).toHaveLength(2)
  await expect(app.field('房间名称')).toHaveValue('茶室')
  await app.field('房间名称').fill('琴房')
  await app.tap('确定')
  await expect(app.button('琴房')).toBeVisible()

  await app.tap('编辑')
  await expect(app.role('listitem', '厨房')).toBeVisible()
  await dragToTop(app, '厨房')
  await app.tapEach('移除琴房', '删除')
  await expect(app.page.getByRole('dialog', { description: '是否确定删除 琴房 ?' })).toBeVisible()
  await app.declineThenConfirm('deleteRoom', '移除琴房', '删除')
  await app.expectToast('删除成功!')
  await expect(app.role('listitem')).toHaveCount(6)
  // After the restart the order can come only from what was kept. The filter compares just the two
  // rooms in question, so other tabs do not matter.
  await app.restart()
  await expect(
    app
      .within(app.role('tablist', '房间'))
      .role('tab')
      .filter({ hasText: /厨房|客厅/ })
      .first(),
  ).toHaveText('厨房')
})

test('phone: a room whose making was never answered is listed', async ({ start, control }) => {
  const app = await start()
  await manage(app, '房间管理')
  await app.tap('新增房间')
  await app.field('房间名称').fill('茶室')
  // The hold must be in place before the tap, or the request would be answered at once.
  control.holdNext('addRoom')
  await app.tap('确定')
  // The clock may move only once the request is out; otherwise the minute could pass before there
  // is anything to give up on.
  await control.waitForRequest('addRoom')
  await app.wind(60_000)
  await app.tap('取消')
  // The name appears although the app got no answer, so leaving the form must bring the list up to
  // date with the server.
  await expect(app.button('茶室')).toBeVisible()
})

test('pad: the scene lists have an order of their own; rooms are added and swiped away', async ({
  start,
  control,
}) => {
  const { home } = control.signIn().loginInfo
  const app = await start({
    size: 'pad',
    route: '/pages/home/areaDeviceManage',
    parameters: { pageType: 2, floor_id: -1 },
  })
  await expect(app.role('listitem', '厨房')).toBeVisible()
  await dragToTop(app, '厨房')
  // The order goes under the key of the scene lists. The key `roomSort` of the ordinary room list
  // must stay empty, as the next check confirms.
  await expect
    .poll(() => app.stored(`${home}sceneRoomSort`))
    .toContainEqual(expect.objectContaining({ id: 0, room_name: '厨房' }))
  expect(await app.stored(`${home}roomSort`)).toBeFalsy()

  await app.tapEach('编辑', '新增房间', '确定')
  await app.expectToast('输入的房间名称不能为空!')
  await app.field('请输入房间名称').fill('茶室')
  await app.tap('确定')
  await app.expectToast('添加成功!')
  await app.tap('茶室')
  // The field is now found by the old name, which it shows in place of the former hint.
  await app.within(app.dialog).field('茶室').fill('琴房')
  await app.tap('确定')
  await app.expectToast('修改成功!')
  await app.wind(2000)
  // Swiping the row far to the left uncovers its delete button, which is then sought within the
  // group of this room.
  await drag(app.button('琴房'), { to: { x: 0.1 } })
  await app.within(app.role('group', '琴房')).button('删除').click()
  await expect(app.dialog).toContainText('是否确认删除 琴房 ?')
  await app.tap('确定')
  await expect(app.button('琴房')).toHaveCount(0)
  // One room was added and one deleted, so the number is back to that of the start.
  expect(control.home().rooms).toHaveLength(11)
})

test('a member changes no room, and a KNX home is only sorted', async ({ start }) => {
  const route = { route: '/pages/home/manageDetail', parameters: { pageType: 0, type: 0, floor_id: -1 } }
  const app = await start({ account: 'member', ...route })
  // 编辑 and 移除客厅 only uncover the next button. The three refusals belong to the other taps:
  // renaming, adding and the final deletion.
  await app.tapEach('客厅', '新增房间', '编辑', '移除客厅', '删除')
  await expect.poll(() => app.toasts()).toEqual([DENIED, DENIED, DENIED])
  await expect(app.dialog).toBeHidden()

  const knx = await start({ home: 'knx', ...route })
  await expect(knx.role('listitem')).toHaveCount(4)
  await expect(knx.role('button')).toHaveCount(1)
})

// The second value is the one word in which the messages of phone and pad differ.
test.for([
  ['phone', '其它'],
  ['pad', '别的'],
] as const)('%s: devices are sorted and moved to another room', async ([size, other], { start, control }) => {
  const app = await start({ size })
  await app.role('tab', '客厅').click()
  await expect(app.role('article', '客厅吊灯')).toBeVisible()
  await manage(app, '设备管理')
  // The names are taken from the page, so the test does not rely on the order in which the home
  // lists its devices.
  const [first = '', second = '', third = ''] = (await rowNames(app)) as string[]
  await dragToTop(app, third)
  // Moving the third row up pushes the others down by one and leaves their mutual order alone.
  await expect.poll(async () => (await rowNames(app)).slice(0, 3)).toEqual([third, first, second])

  // Selecting all and then clearing the selection leaves nothing chosen, so the move is refused.
  await app.tapEach('编辑', '设备全选', '取消全选', '移动设备')
  await app.expectToast('您还未选择设备，请先选择设备！')
  await app.role('checkbox', first).click()
  await app.role('checkbox', second).click()
  await app.tap('移动设备')
  const chooser = app.within(app.dialog)
  await chooser.button('确定').click()
  await app.expectToast('您还未选择房间，请先选择房间！')
  await chooser.role('radio', '客厅').click()
  await chooser.button('确定').click()
  await app.expectToast(`设备已存在客厅中，请选择${other}房间！`)
  await chooser.role('radio', '书房').click()
  // Only the next request is refused. The dialog and the chosen room remain, so the second 确定
  // succeeds without choosing again.
  control.refuseNext('equipmentBatchRoom', '网关忙')
  await chooser.button('确定').click()
  await app.expectToast('网关忙')
  await chooser.button('确定').click()
  await app.expectToast('转移成功!')
  await expect(app.dialog).toBeHidden()
  // The device that was not ticked stays in the list, which shows that just the two chosen ones
  // left.
  await expect(app.role('checkbox', third)).toBeVisible()
  await expect(app.role('checkbox', first)).toHaveCount(0)
  expect([first, second].map((name) => control.device(name).room_name)).toEqual(['书房', '书房'])

  await app.tap('返回')
  await expect(app.role('article', first)).toHaveCount(0)
  // The order made in the manager also holds on the room page: the row dragged up is now the first
  // device there.
  await expect(app.role('article').first()).toContainText(third)
})

// The number is the kind of list, the word belongs to its hint and the last value ends its storage
// key. Kinds 3 and 4 share one key.
test.for([
  ['phone', 1, '场景', 'SceneSort'],
  ['phone', 3, '定时任务', 'AutoSort'],
  ['pad', 4, '自动化', 'AutoSort'],
] as const)('%s: list %i is sorted by a finger', async ([size, kind, word, key], { start, control }) => {
  // The list travels in the page parameters, so the test needs no matching scenes in the home.
  const list = ['早', '晚'].map((groups_func_name, at) => ({
    groups_func_id: at + 1,
    groups_func_name,
    room_id: 7,
  }))
  const app = await start(
    size === 'pad'
      ? {
          size,
          touch: true,
          route: '/pages/home/areaDeviceManage',
          parameters: { pageType: kind, deviceData: list },
        }
      : {
          touch: true,
          route: '/pages/home/manageDetail',
          parameters: { pageType: 1, type: kind, deviceList: list, room_id: 7 },
        },
  )
  await expect(app.text(`长按可以拖动调整${word}排序`)).toBeVisible()
  await expect(app.button('编辑')).toHaveCount(0)

  const finger = fingerOn(app.page)
  // Both places are measured before the press, since the rows move as soon as the drag begins.
  const [from, to] = [
    (await app.role('listitem', '晚').boundingBox())!,
    (await app.role('listitem', '早').boundingBox())!,
  ]
  // Part 0 lies on 晚 and part 1 on 早; the added 40 and 20 put the finger inside the row instead of
  // on its corner. With rows at y 200 and 140, part 0.5 gives 200 - 30 + 20 = 190.
  const at = (part: number) => ({
    x: from.x + (to.x - from.x) * part + 40,
    y: from.y + (to.y - from.y) * part + 20,
  })
  await finger.down(at(0))
  // The finger rests before it moves, because the drag starts with a long press; moving at once
  // would not pick up the row.
  await app.wind(600)
  for (const part of [0.2, 0.5, 0.9, 1]) await finger.move(at(part))
  await expect.poll(async () => (await rowNames(app))[0]).toBe('晚')
  await finger.up()

  // The order is stored per room. 晚, made with id 2, now has position 0, and 早 with id 1 has
  // position 1.
  await expect
    .poll(() => app.stored(control.signIn().loginInfo.home + key))
    .toMatchObject([
      {
        room_id: 7,
        sortArray: [
          { id: 0, groups_func_id: 2 },
          { id: 1, groups_func_id: 1 },
        ],
      },
    ])
})

test.for(['/pages/home/deviceHidePage', '/pages/home/panelManage', '/pages/scene/deviceOption'])(
  '%s shows the rooms in the stored order',
  async (route, { start, control }) => {
    // Positions count down from the number of rooms: of three rooms the first gets 3 and the last
    // 1. Sorted by `id`, the list is reversed, so 客厅 moves from the first tab to the last.
    const order = control.home().rooms.map(({ room_id }, at, all) => ({ room_id, id: all.length - at }))
    const storage = { [`${control.signIn().loginInfo.home}roomSort`]: order }
    const app = await start({ route, parameters: { pageType: 0 }, storage })
    await expect(app.within(app.role('tablist', '房间')).role('tab').last()).toHaveText('客厅')
  },
)

test('a device is hidden only when the server agrees', async ({ start, control }) => {
  control.device('玄关灯').equipment_show = 0
  const app = await start({ route: '/pages/home/deviceHidePage' })
  const lamp = app.role('switch', '客厅吊灯')
  control.refuseNext('showZhGatewaySubDevice', '网关忙')
  await lamp.click()
  await app.expectToast('网关忙')
  // After the refusal the switch stands on again, so it shows the server's state and not the wish.
  await expect(lamp).toBeChecked()
  await app.wind(2000)
  await lamp.click()
  await expect(lamp).not.toBeChecked()
  await app.wind(500)
  await app.role('tab', '玄关').click()
  await app.role('switch', '玄关灯').click()
  await expect(app.role('switch', '玄关灯')).toBeChecked()
  // The two lamps have swapped: one is hidden now, and the one hidden before the start is shown.
  expect(['客厅吊灯', '玄关灯'].map((name) => control.device(name).equipment_show)).toEqual([0, 1])
})
