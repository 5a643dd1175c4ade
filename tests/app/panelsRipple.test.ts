/*
 * Checks how the lists kept on a panel's keys are edited, on phone and pad alike. Each list is
 * JSON text in a key's `value_range`: a test seeds it with `store`, works through the editor,
 * saves, and reads it back with `listOf`. Several tests call `store` again while the editor is
 * open, as another phone would, so that saving has to merge its changes into the newer list and
 * not write back the one it opened with.
 */
import type { Control } from '../../simulator/core/control'
import { functionNamed, roomNamed } from '../../simulator/kit'
import { syncedListsOf } from '../../simulator/operations/panels'
import { drag, expect, test, type App } from '../kit'
import { openPanel } from './panelsKit'

const PANEL = '客厅波纹面板'
const SIZES = ['phone', 'pad'] as const
/**
 * The button that ends the choosing step. Saving afterwards is 确定 on both sizes, so on the pad the
 * same label is tapped twice in a row.
 */
const APPLY = { phone: '下一步', pad: '确定' }

const keyOf = (control: Control, name: string) => functionNamed(control.device(PANEL), name)
const listOf = (control: Control, name: string): unknown =>
  JSON.parse(String(keyOf(control, name).value_range))
/**
 * Writes straight into the simulator's record without a request from the app, so the app learns of
 * it only when it next reads.
 */
const store = (control: Control, name: string, list: unknown[]) =>
  (keyOf(control, name).value_range = JSON.stringify(list))
const roomIds = (control: Control, ...names: string[]) =>
  names.map((name) => roomNamed(control.home('wifi'), name).room_id)
const deviceIds = (control: Control, ...names: string[]) =>
  names.map((name) => control.device(name).equipment_id)
/**
 * A click toggles, so the same call also takes a ticked name away.
 */
const tick = (app: App, name: string) => app.role('checkbox', name).click()

/**
 * Waits until the editor has closed, so the stored list can be read right after.
 */
async function save(app: App) {
  await app.tap('确定')
  await expect(app.button('编辑配置')).toHaveCount(0)
}

test.for(SIZES)(
  '%s: rooms and their devices are chosen, ordered and sent to the panel',
  async (size, { start, control }) => {
    const app = await openPanel(start, control, size, PANEL)
    // The cloud's record of the rooms may be empty, and then it is missing.
    for (const reply of [undefined, { code: 200, content: {} }]) {
      if (reply) control.replyNext('getValueRangeDetail', reply)
      await app.tap('设备配置')
      await app.expectToast(size === 'pad' ? '请先配置房间数据!' : '请先配置房间!')
    }
    await expect(app.text('显示风格')).toHaveCount(0)

    await app.tapEach('房间配置', '编辑配置', '全选')
    await app.expectToast('至多只能选择10个房间！')
    // The refused 全选 must have left nothing ticked, or these clicks would untick the two rooms
    // that are expected in the end.
    await tick(app, '客厅')
    await tick(app, '餐厅')
    await app.tap(APPLY[size])
    const rooms = app.role('listitem')
    await drag(rooms.last().locator('[data-drag-handle]'), { to: rooms.first(), release: false })
    await expect(rooms.first()).toContainText('餐厅')
    await app.page.mouse.up()
    // Has to be armed before the tap. The reply waits until `release` is called, which keeps the
    // mask up long enough to be seen.
    const release = control.holdNext('setValueRangeDetail')
    await app.tap('确定')
    // A change made now would be lost when the editor closes.
    await expect(app.mask).toContainText('loading...')
    release()
    await app.expectToast('配置成功!')
    await expect(app.button('编辑配置')).toHaveCount(0)
    expect(listOf(control, '房间配置')).toEqual(roomIds(control, '餐厅', '客厅'))

    await app.tapEach('设备配置', '编辑配置')
    await tick(app, '餐厅吊灯')
    // On the pad the list behind the pop-up has tabs for the same rooms; the last match is the
    // editor's.
    await app.role('tab', '客厅').last().click()
    for (const name of ['客厅窗帘', '电视插座', '客厅吊灯']) await tick(app, name)
    await app.tap(APPLY[size])
    await expect(app.button('1 餐厅吊灯')).toBeVisible()
    // Numbers count within a room, and they don't follow the order of ticking: 客厅吊灯 was ticked
    // last but is number 1.
    await app.tapEach('客厅', '1 客厅吊灯')
    await app.field('请输入序号').fill('')
    await app.tap('确定')
    await app.expectToast('输入的序号不能为空!')
    // A number past the end means the last place: with three devices in the room, 9 becomes 3.
    await app.field('请输入序号').fill('9')
    await app.tap('确定')
    await expect(app.button('3 客厅吊灯')).toBeVisible()
    await save(app)
    expect(listOf(control, '设备配置')).toEqual(
      deviceIds(control, '餐厅吊灯', '客厅窗帘', '电视插座', '客厅吊灯'),
    )

    await app.tapEach('设备配置', '客厅', '1 客厅窗帘')
    await app.field('请输入序号').fill('3')
    // Going through the choosing step again without a change must keep the order made by hand,
    // with 客厅窗帘 moved from 1 to 3.
    await app.tapEach('确定', '编辑配置', APPLY[size])
    await expect(app.button('1 餐厅吊灯')).toBeVisible()
    await save(app)
    expect(listOf(control, '设备配置')).toEqual(
      deviceIds(control, '餐厅吊灯', '电视插座', '客厅吊灯', '客厅窗帘'),
    )

    await app.tap('数据同步')
    await app.declineThenConfirm('configDataSync', '数据同步')
    await app.expectToast('同步指令发送成功!')
    expect(syncedListsOf(control.device(PANEL))[3]).toBe(keyOf(control, '设备配置').value_range)
  },
)

test.for(SIZES)(
  '%s: a scene gets a colour and an icon; the others keep theirs',
  async (size, { start, control }) => {
    const [home, away, dinner] = ['回家', '离家', '用餐'].map(
      (name) => control.home('wifi').scenes.find((scene) => scene.groups_func_name === name)?.groups_func_id,
    )
    store(control, '房间配置', roomIds(control, '客厅'))
    // A scene is stored as its bare id, or as a list of the id and two numbers once it has a look.
    // 用餐 gets no number in the editor, so 回家 is 2 though it stands third here, and saving drops
    // 用餐.
    store(control, '场景配置', [[away, 3, 7], dinner, home])
    const app = await openPanel(start, control, size, PANEL)
    async function choose(what: RegExp, name: string) {
      await app.button(what).click()
      await app.role('radio', name).click()
      if (size === 'pad') await app.tap('确定')
      await expect(app.role('radio')).toHaveCount(0)
    }

    await app.tapEach('场景配置', '1 离家')
    await choose(/背景颜色/, '深褐色')
    // The colour picked for 离家 is given up here and must not reach the panel.
    await app.tapEach('取消', '2 回家')
    await choose(/背景颜色/, '天空蓝')
    await choose(/图标/, '全关')
    await app.tap('确定')
    await expect(app.text('场景编辑')).toHaveCount(0)
    // Stepping into the choice of scenes and back must not lose the look just given to 回家, which
    // is not saved yet.
    await app.tap('编辑配置')
    await app.back()
    // Another phone gives a scene its look meanwhile.
    store(control, '场景配置', [[away, 4, 7], dinner, home])
    await save(app)
    expect(listOf(control, '场景配置')).toEqual([
      [away, 4, 7],
      [home, 10, 3],
    ])
  },
)

test.for(SIZES)(
  '%s: a key is not saved before it is built, but may be emptied',
  async (size, { start, control }) => {
    store(control, '房间配置', roomIds(control, '餐厅'))
    store(control, '设备配置', deviceIds(control, '餐厅吊灯'))
    const app = await openPanel(start, control, size, PANEL)
    control.refuseNext('getDeviceList', '列表正忙')
    await app.tap('设备配置')
    await app.expectToast('列表正忙')
    // Without the devices the editor has no list to show, and saving then would overwrite the
    // stored one with nothing.
    await expect(app.button('确定')).toBeDisabled()
    await app.back()

    const release = control.holdNext('getDeviceList')
    await app.tap('设备配置')
    await expect(app.text('加载中…')).toBeVisible()
    await expect(app.button('确定')).toBeDisabled()
    release()
    await expect(app.button('1 餐厅吊灯')).toBeVisible()
    await app.tap('编辑配置')
    // Unticks the only device. A list that was read and then emptied may be saved, unlike one that
    // has not arrived.
    await tick(app, '餐厅吊灯')
    await app.tap(APPLY[size])
    await expect(app.text('还没有配置')).toBeVisible()
    await save(app)
    expect(listOf(control, '设备配置')).toEqual([])

    // The text breaks off after the comma, so parsing it fails.
    keyOf(control, '房间配置').value_range = '[1,'
    await app.tap('房间配置')
    await app.expectToast('请求超时！')
    if (size === 'pad') await expect(app.button('确定')).toBeDisabled()
    else await expect(app.button('确定')).toHaveCount(0)
  },
)

test.for(SIZES)(
  '%s: what another phone puts on the panel stays, and so does a lamp hidden from the home',
  async (size, { start, control }) => {
    const storeDevices = (...names: string[]) => store(control, '设备配置', deviceIds(control, ...names))
    control.device('餐边柜灯').equipment_show = 0
    const app = await openPanel(start, control, size, PANEL)
    // Lets the app finish its first reads, so the lists stored next are seen only if opening the
    // key reads them again.
    await app.settle()
    store(control, '房间配置', roomIds(control, '客厅', '餐厅'))
    storeDevices('客厅吊灯', '餐边柜灯', '餐厅吊灯')
    await app.tap('设备配置')
    await expect(app.role('tab', '餐厅').last()).toBeVisible()
    await app.tap('编辑配置')
    await tick(app, '电视插座')
    await app.tap(APPLY[size])
    storeDevices('客厅窗帘', '客厅吊灯', '餐边柜灯', '餐厅吊灯')
    await save(app)
    // 电视插座 is added behind the last device of its own room, not at the end of the whole list. 客厅窗帘
    // from the other phone and the hidden 餐边柜灯 keep their places.
    expect(listOf(control, '设备配置')).toEqual(
      deviceIds(control, '客厅窗帘', '客厅吊灯', '电视插座', '餐边柜灯', '餐厅吊灯'),
    )
  },
)

test('phone: a room that is put back stands last, and others follow the order of another phone', async ({
  start,
  control,
}) => {
  store(control, '房间配置', roomIds(control, '客厅', '餐厅', '厨房'))
  const app = await openPanel(start, control, 'phone', PANEL)
  const flip = async (room: string) => {
    await app.tap('编辑配置')
    await tick(app, room)
    await app.tap('下一步')
  }
  await app.tap('房间配置')
  await flip('客厅')
  await flip('客厅')
  await expect(app.role('listitem')).toHaveText(['餐厅', '厨房', '客厅'])
  // The returned release is dropped, so this reply stays held, although the simulator has stored
  // the new order by then.
  control.holdNext('setValueRangeDetail')
  await app.tap('确定')
  await control.waitForRequest('setValueRangeDetail')
  expect(listOf(control, '房间配置')).toEqual(roomIds(control, '餐厅', '厨房', '客厅'))

  // The reply never comes, and the old order is restored.
  await app.wind(60_000)
  // Each pair takes a room out and puts it back last, so 餐厅 and then 厨房 end up behind 客厅. This
  // equals the order the editor first read but not the stored one, so saving must still send it.
  for (const room of ['餐厅', '餐厅', '厨房', '厨房']) await flip(room)
  await expect(app.role('listitem')).toHaveText(['客厅', '餐厅', '厨房'])
  await save(app)
  expect(listOf(control, '房间配置')).toEqual(roomIds(control, '客厅', '餐厅', '厨房'))

  await app.tap('房间配置')
  await flip('书房')
  store(control, '房间配置', roomIds(control, '厨房', '客厅', '餐厅'))
  await save(app)
  // The other phone's order wins for the rooms both know, and 书房 is added behind them.
  expect(listOf(control, '房间配置')).toEqual(roomIds(control, '厨房', '客厅', '餐厅', '书房'))
})

test('phone: a key is offered the devices in their stored order', async ({ start, control }) => {
  const { equipment_id, room_id } = control.device('电视插座')
  store(control, '房间配置', [room_id])
  // The stored order names 电视插座 alone, which must put it ahead of 客厅吊灯. It goes in with `start`,
  // before the app first reads its storage.
  const storage = {
    [`${control.home().home}deviceSort`]: [{ room_id, sortArray: [{ id: 0, equipment_id }] }],
  }
  const app = await openPanel(start, control, 'phone', PANEL, { storage })
  await app.tapEach('设备配置', '编辑配置')
  await expect(app.role('checkbox', /客厅吊灯|电视插座/).first()).toContainText('电视插座')
  expect(control.requests('getDeviceList')).toHaveLength(1)
})
