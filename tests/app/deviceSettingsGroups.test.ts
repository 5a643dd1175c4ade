/*
 * Makes and edits groups of lamps, on the phone, on the pad and for a knob key, and compares the
 * members the simulator ends up with. A group is no record of its own here: a lamp turns into one
 * by getting a new name and a list of ids that includes its own. Many steps change that record
 * directly between opening an editor and saving it, as a second phone would, and the save must
 * carry over what the user did not touch. Replies that are held back or lack their content check
 * that a save neither runs twice nor wipes the members.
 */
import { roomNamed } from '../../simulator/kit'
import { dimmingGroupsOf } from '../../simulator/operations/deviceGroups'
import { expect, test, type App } from '../kit'

const EDITOR = '/pages/home/groupDeviceEditor'
const lamp = (app: App, name: string) => app.role('checkbox', new RegExp(`^${name}`))

test('phone: a lamp becomes a group once, and stays its own member when the group is edited', async ({
  start,
  control,
}) => {
  const [own, other] = [control.device('餐边柜灯'), control.device('吧台灯')]
  const app = await start()
  await app.openDevice('餐边柜灯')
  await app.tap('设备设置')
  await app.tap('创建群组')
  await app.field('群组名称').fill(' ')
  await app.tap('确定')
  await app.expectToast('群组名称不能为空!')
  // The dash and the exclamation mark are dropped on the way: the group is checked further down as
  // 餐厨灯.
  await app.field('群组名称').fill('餐厨-灯!')
  await app.tap('确定')
  await app.expectToast('请先选择区域!')
  await app.settle()
  await app.button(/^选择区域/).click()
  // The picker is confirmed without being moved, which takes the room it stands on.
  await app.tap('确定')
  await expect(app.dialog).toHaveCount(0)

  await app.tap('添加群组设备')
  await lamp(app, '吧台灯').click()
  // Leaving by 返回 discards the tick, so the form still has no devices and refuses.
  await app.tap('返回')
  await app.tap('确定')
  await app.expectToast('请先选择设备!')

  await app.tap('添加群组设备')
  await expect(lamp(app, '厨房灯')).toHaveCount(0)
  await lamp(app, '餐边柜灯').click()
  await app.role('tab', '厨房').click()
  // Select-all covers the tab that is shown, here the 吧台灯, and keeps the tick made under the other
  // tab: 1 + 1 gives the 2 in the title.
  await lamp(app, '全选').click()
  await expect(app.text('选择设备(2)')).toBeVisible()
  await app.tap('确定')
  await expect(app.dialog).toHaveCount(0)
  control.holdNext('creatDeviceGroups')
  // The reply is held, so the second click of the pair falls into the wait and must not create a
  // second group.
  await app.button('确定').dblclick()
  await control.waitForRequest('creatDeviceGroups')
  await expect(app.mask).toContainText('loading...')
  // The group is made, but the reply never comes.
  await app.wind(60_000)
  // Confirming again after the timeout has to lead home without sending the creation once more;
  // the count below stays at 1.
  await app.tap('确定')
  await expect(app.front).toHaveAttribute('data-route', /index\/index/)
  expect(control.requests('creatDeviceGroups')).toHaveLength(1)
  expect(own).toMatchObject({
    equipment_name: '餐厨灯',
    equipment_groups: [own.equipment_id, other.equipment_id],
  })

  await app.open(EDITOR, { device: control.record('餐厨灯') })
  await expect(app.text('吧台灯')).toBeVisible()
  await app.tap('添加群组设备')
  await lamp(app, '吧台灯').click()
  await app.tap('确定')
  await app.tap('确定')
  await app.expectToast('编辑成功!')
  expect(own.equipment_groups).toEqual([own.equipment_id])
})

test('phone: an edit keeps the hidden lamp, the room and the name that another phone has given the group', async ({
  start,
  control,
}) => {
  const [group, hidden] = [control.device('餐边柜灯'), control.device('吧台灯')]
  group.equipment_groups = [group.equipment_id]
  // The order matters: the record the editor is opened with is taken while the lamp is the one
  // member, and the hidden lamp joins afterwards.
  const device = control.record('餐边柜灯')
  // Name and id of the room are changed together, since a record with one of them stale would
  // belong to two rooms.
  const moveTo = (room_name: string) =>
    Object.assign(group, { room_name, room_id: roomNamed(control.home('wifi'), room_name).room_id })
  group.equipment_groups = [group.equipment_id, hidden.equipment_id]
  hidden.equipment_show = 0
  const app = await start({ route: EDITOR, parameters: { device } })
  await expect(app.text('餐边柜灯')).toBeVisible()
  await app.field('群组名称').fill('餐厨灯')
  const late = control.device('厨房灯').equipment_id
  // The editor is already open and its user has changed the name alone. The late lamp and the move
  // to 厨房 therefore have to survive the save.
  group.equipment_groups.push(late)
  moveTo('厨房')
  await app.tap('确定')
  await app.expectToast('编辑成功!')
  expect(group).toMatchObject({
    equipment_name: '餐厨灯',
    room_name: '厨房',
    equipment_groups: [group.equipment_id, hidden.equipment_id, late],
  })

  await app.open(EDITOR, { device })
  await expect(app.field('群组名称')).toHaveValue('餐厨灯')
  await expect(app.button(/^选择区域/)).toContainText('厨房')
  await app.button(/^选择区域/).click()
  // Now it is the other way round: the room is the user's edit, one step up from 厨房 to 餐厅, and the
  // name comes from elsewhere.
  await app.role('spinbutton', '区域列表').press('ArrowUp')
  await app.tap('确定')
  await expect(app.dialog).toHaveCount(0)
  group.equipment_name = '晚餐灯'
  await app.tap('确定')
  await app.expectToast('编辑成功!')
  // The ids are copied, because comparing the live array with itself would prove nothing after the
  // next save.
  const current = {
    equipment_name: '晚餐灯',
    room_name: '餐厅',
    equipment_groups: [...group.equipment_groups],
  }
  expect(group).toMatchObject(current)

  // A reply without the record is no reason to empty the group.
  await app.open(EDITOR, { device })
  await expect(app.field('群组名称')).toHaveValue('晚餐灯')
  control.replyNext('getDeviceDetail', { code: 200 })
  await app.tap('确定')
  await app.expectToast('编辑成功!')
  expect(group).toMatchObject(current)
})

test('pad: a group is made, and an edit keeps other floors and what another phone has changed', async ({
  start,
  control,
}) => {
  const [own, other, upstairs] = ['餐边柜灯', '吧台灯', '次卧灯'].map(
    (name) => control.device(name).equipment_id,
  )
  const app = await start({ size: 'pad' })
  async function openGroup(room: string, name: string, row: string) {
    await app.role('tab', room).click()
    await app.text(name).first().click()
    await app.tap('设备设置')
    await app.tap(row)
  }

  await openGroup('餐厅', '餐边柜灯', '创建群组')
  await app.field('请输入群组名称').fill(' ')
  await app.tap('群组设备')
  await app.expectToast('请先输入群组名称!')
  await app.field('请输入群组名称').fill('餐厨灯')
  await app.button(/^群组区域/).click()
  await expect(app.role('radio', '厨房')).toBeVisible()
  // Going back closes the list of rooms alone; the name typed before must still be there.
  await app.back()
  await expect(app.field('请输入群组名称')).toHaveValue('餐厨灯')
  await app.button(/^群组区域/).click()
  await app.role('radio', '厨房').click()
  await app.tap('确 定')
  await app.tap('群组设备')
  await app.tap('确 定')
  await app.expectToast('请先选择设备!')
  // The home behind the pop-up has tabs with the same names, so the search is limited to the
  // dialog.
  await app.within(app.dialog).role('tab', '餐厅').click()
  await lamp(app, '餐边柜灯').click()
  await app.tap('确 定')
  await app.expectToast('创建成功!')
  const group = control.device('餐厨灯')
  expect(group).toMatchObject({ room_name: '厨房', equipment_groups: [own] })

  await app.restart()
  await app.role('tab', '厨房').click()
  await expect(app.text('餐厨灯')).toBeVisible()
  // Another phone changes the group meanwhile.
  group.equipment_groups.push(upstairs ?? 0)
  group.equipment_name = '晚餐灯'
  await openGroup('厨房', '餐厨灯', '编辑群组')
  await app.within(app.dialog).role('tab', '厨房').click()
  // The group shows up in the list as its own lamp, under the name it was given a moment ago.
  await expect(lamp(app, '晚餐灯')).toBeChecked()
  await lamp(app, '全选').click()
  await app.tap('确 定')
  await expect(app.text('是否确定修改更新此群组?')).toBeVisible()
  await app.decline()
  expect(group.equipment_groups).toHaveLength(2)
  // The upstairs lamp leaves between the declined and the confirmed question. Saving must not
  // bring it back, so own and 吧台灯 remain, compared as a set because their order doesn't matter.
  group.equipment_groups = group.equipment_groups.filter((id) => id !== upstairs)
  group.equipment_name = '早餐灯'
  await app.tapEach('确 定', '确定')
  await app.expectToast('更新成功!')
  expect(new Set(group.equipment_groups)).toEqual(new Set([own, other]))
  expect(group.equipment_name).toBe('早餐灯')
})

test("a knob key's dimming group is made, and not saved over while it can't be read", async ({
  start,
  control,
}) => {
  const KNOB = '餐厅旋钮面板'
  // A function, so that each opening takes the knob's record as it is at that moment.
  const parameters = () => ({ device: control.record(KNOB), funcData: control.record(KNOB).equipment_act[0] })
  const stored = () => dimmingGroupsOf(control.home('wifi')).get(parameters().funcData?.subid ?? 0)
  const idsOf = (...names: string[]) => names.map((name) => control.device(name).equipment_id)
  const app = await start({ route: EDITOR, parameters: parameters() })
  await lamp(app, '餐边柜灯').click()
  await app.tap('保存')
  await app.expectToast('保存成功!')
  await expect(app.button('保存')).toHaveCount(0)
  // The panel is the first member of its own group, ahead of the lamps.
  expect(stored()).toEqual(idsOf(KNOB, '餐边柜灯'))

  // Opening fails on the device list and the first save on the group. Until both have been read, a
  // save must fetch what is lacking and send nothing, which the 0 requests below confirm.
  control.refuseNext('getDeviceList', '列表正忙')
  control.refuseNext('getGroupsByDimming', '群组正忙')
  await app.open(EDITOR, parameters())
  await app.expectToast('列表正忙')
  await app.tap('保存')
  await app.expectToast('群组正忙')
  await app.tap('保存')
  await expect(lamp(app, '餐边柜灯')).toBeChecked()
  expect(control.requests('editorGroupsByDimming')).toHaveLength(0)

  await app.role('tab', '厨房').click()
  await lamp(app, '全选').click()
  control.holdNext('editorGroupsByDimming')
  await app.tap('保存')
  await expect.poll(stored).toEqual(idsOf(KNOB, '餐边柜灯', '吧台灯'))
  // The reply never comes, and the lamp is taken out again.
  await app.wind(60_000)
  // Select-all a second time clears the 吧台灯. The choice now equals the last one that was answered,
  // but the simulator has already stored the lamp, so the save must still be sent.
  await lamp(app, '全选').click()
  await app.tap('保存')
  await app.expectToast('保存成功!')
  expect(stored()).toEqual(idsOf(KNOB, '餐边柜灯'))
})
