/*
 * Works the keys, settings and knob buttons of wall panels and compares what the page shows with
 * what the simulated home then holds. Control hands out the simulator's own device objects, so a
 * test can change one before the page opens, or after it to leave the page with an outdated
 * record. Held, refused and dropped answers put a save or a reading into the state in between,
 * where a quick tap or another phone could spoil it. The dimming groups are a map from a button's
 * subid to device ids, the first of them the panel's own.
 */
import { functionNamed } from '../../simulator/kit'
import { dimmingGroupsOf } from '../../simulator/operations/deviceGroups'
import { expect, test, type App } from '../kit'
import { openPanel, tapToPanel } from './panelsKit'

const SIZES = ['phone', 'pad'] as const
/**
 * Each key has its own button for a virtual device, so the search is narrowed to the key's group.
 * The key must be given by its present name.
 */
const addButton = (app: App, key: string) => app.within(app.role('group', key)).button(/虚拟设备/)

test.for(SIZES)(
  '%s: keys are switched, follow the wall, are renamed and become devices',
  async (size, { start, control }) => {
    const app = await start({ size })
    await tapToPanel(app, control.record('玄关面板'))
    await app.role('switch', '门厅').click()
    await expect(app.role('switch', '门厅')).toBeChecked()
    expect(control.value('玄关面板', '门厅')).toBe('1')
    await expect(app.role('switch', '离家')).toHaveCount(0)
    // A report reaches the page over the live socket, so the socket has to be open before the wall
    // is used.
    await control.waitForSocket()
    control.report('玄关面板', '走廊', '开')
    await expect(app.role('switch', '走廊')).toBeChecked()
    // This report comes while no socket is open, so the page can't hear it. It has to catch up
    // after connecting again, and each round of the poll winds 3 s towards that.
    control.closeSockets()
    control.report('玄关面板', '走廊', '关')
    await expect.poll(async () => (await app.wind(3000), app.role('switch', '走廊').isChecked())).toBe(false)

    await app.button('门厅').click()
    await app.role('textbox', '按键名称').fill('  ')
    await app.tap('确定')
    await app.expectToast(size === 'pad' ? '输入的内容不能为空!' : '输入的名称不能为空!')
    // The space inside the name is dropped as well: 鞋 柜 is saved as 鞋柜. After the refusal the
    // dialog still holds the text, so a second 确定 is enough.
    await app.role('textbox', '按键名称').fill('鞋 柜')
    control.refuseNext('updateFuncNameByPanel', '面板正忙')
    await app.tap('确定')
    await app.expectToast('面板正忙')
    await app.tap('确定')
    await expect(app.role('switch', '鞋柜')).toBeChecked()
    await app.wind(1500)

    // Looked up while it still bears the old name. The object stays the same through the renaming,
    // so the poll below can watch both its name and its value.
    const second = functionNamed(control.device('玄关面板'), '走廊')
    await app.button('走廊').click()
    await app.role('textbox', '按键名称').fill('过道')
    await app.tap('确定')
    await app.role('switch', '过道').click()
    await expect.poll(() => second).toMatchObject({ show_name: '过道', value: '1' })

    await addButton(app, '过道').click()
    await app.role('textbox', '设备名称').fill('过道灯')
    const release = control.holdNext('generationDevice')
    // The answer is held during the double click, so the second click comes while the first is
    // unanswered. The list of one request below shows that just one device was made.
    await app.button('确定').dblclick()
    release()
    await app.expectToast('添加成功!')
    await expect(app.role('switch', '过道灯')).toBeVisible()
    // A key that has a device no longer offers to make one.
    await expect(addButton(app, '过道灯')).toHaveCount(0)
    expect(control.requests('generationDevice')).toMatchObject([{ fields: { num: second.num } }])
    expect(control.device('过道灯').model).toBe('cloudlight')

    await app.wind(1500)
    await app.back()
    await app.back()
    await expect(app.front).toHaveAttribute('data-route', /index/)
    await app.role('tab', '玄关').click()
    await expect(app.text('过道灯')).toBeVisible()
  },
)

test('phone: readings, an Android screen, the fresh-air type and a thermostat’s settings', async ({
  start,
  control,
}) => {
  const app = await openPanel(start, control, 'phone', '餐厅温控器')
  const open = (name: string) => app.open('/pages/home/panelDetail', { device: control.record(name) })
  await expect(app.text('48.0%')).toBeVisible()
  await control.waitForSocket()
  // A thermostat may report an error code in place of a temperature, and the page must show it as
  // it is.
  control.report('餐厅温控器', '室温', 'E1')
  await expect(app.text('E1℃')).toBeVisible()
  await addButton(app, '新风开关').click()
  await app.tapEach('QV-520N', '确定')
  await app.expectToast('添加成功!')
  expect(control.device('新风开关').model).toBe('rurizuvaravoziv')
  await app.wind(1000)

  await open('客厅智慧屏')
  // The keys of this screen go out as androidControl, where an ordinary panel's go out as
  // controlDevice.
  await app.role('switch', '壁灯').click()
  await control.waitForRequest('androidControl')

  await open('次卧温控器')
  await app.button('设备设置').click()
  await app.tap('功能设置')
  await expect(app.button(/湿度传感器矫正/)).toContainText('0%')
})

test('pad: key settings change a key’s type or hide it; an upgrading panel makes no device', async ({
  start,
  control,
}) => {
  // Set before the page opens, so the panel is already at 20% when it is first read. Until a frame
  // reports 100, no device can be made from its keys.
  control.device('玄关面板').upgrade = 20
  const { num } = functionNamed(control.device('玄关面板'), '门厅')
  // Two functions now share one number, so the number alone doesn't tell which is the key. The
  // backlight must still not be listed as one.
  Object.assign(functionNamed(control.device('玄关面板'), '背光'), { act_name: '背光开关', num })
  const app = await openPanel(start, control, 'pad', '玄关面板')
  await expect(app.text('主控模块')).toHaveCount(0)
  await addButton(app, '门厅').click()
  await app.expectToast('当前设备正在升级中，请稍后...')
  await control.waitForSocket()
  const topic = { number: control.device('玄关面板').ref_num }
  control.pushFrame({ action: 'equipment_progress', topic, payload: { value: '100' } })
  await app.settle()
  await addButton(app, '门厅').click()
  await expect(app.role('textbox', '设备名称')).toBeVisible()
  await app.tap('取消')
  await app.button('门厅 普通开关').click()
  await app.tap('场景开关')
  await expect(app.button('门厅 场景开关')).toBeVisible()
  // As a scene key it has nothing to turn on or off, so its switch goes.
  await expect(app.role('switch', '门厅')).toHaveCount(0)
  await expect(app.role('group', '背光')).toHaveCount(0)
  expect(control.requests('getDeviceVersion')).toHaveLength(1)

  await app.back()
  await app.role('tab', '主卧').click()
  await app.tap('主卧温控面板')
  await app.button('地暖显示 显示').click()
  await app.tap('隐藏')
  await app.expectToast('请求成功!')
  // Only the hidden function's switch disappears; 新风开关 on the same panel stays.
  await expect(app.role('switch', '地暖开关')).toHaveCount(0)
  await expect(app.role('switch', '新风开关')).toBeVisible()
})

test.for(SIZES)('%s: an engineer hides a unit of an HVAC gateway', async (size, { start, control }) => {
  control.device('书房空调').ref_num = '00124B3C4D_1'
  // Each reading of the units fails until heal, so the page has to offer 重试 without showing an
  // empty list as the truth.
  control.dropAlways('getZhGatewaySubDevice')
  const app = await openPanel(start, control, size, '中央空调网关', { user: { debugging: true } })
  await expect(app.text('未能加载子设备')).toBeVisible()
  await app.settle()
  control.heal()
  await app.tap('重试')
  // The button's name ends in the unit's state, so the same unit is found under 显示 before the tap
  // and under 隐藏 after it.
  await app.button('60-77 书房空调 书房 显示').click()
  await expect(app.button('60-77 书房空调 书房 隐藏')).toBeVisible()
  expect(control.device('书房空调').equipment_show).toBe(0)
})

test.for(SIZES)(
  '%s: a knob button gets its lamps, and another button never shows them',
  async (size, { start, control }) => {
    const app = await openPanel(start, control, size, '餐厅旋钮面板')
    const count = (lamps: number) => app.text(`已经添加了 ${lamps} 个设备`)
    await app.role('tab', '按钮2').click()
    await app.button(/添加设备/).click()
    await app.role('checkbox', /餐边柜灯/).click()
    // More than one tab may be called 厨房, and last takes the latest in the document. The lamp
    // ticked in the other room must stay chosen through this change, as the count of 2 shows.
    await app.role('tab', '厨房').last().click()
    await app.role('checkbox', /吧台灯/).click()
    const releaseSave = control.holdNext('creatGroupsByDimming')
    await app.tap(size === 'pad' ? '确定' : '保存')
    // What is changed now would be lost when the editor closes.
    await expect(app.mask).toContainText('loading...')
    releaseSave()
    await expect(count(2)).toBeVisible()
    // The request must name the second button's number, index 1, and list the lamps in the order
    // they were ticked.
    expect(control.requests('creatGroupsByDimming')[0]?.fields).toMatchObject({
      num: control.device('餐厅旋钮面板').equipment_act[1]?.num,
      equipment_groups: ['餐边柜灯', '吧台灯'].map((name) => control.device(name).equipment_id).join(','),
    })
    await expect(app.role('tab', '按钮2')).toHaveAttribute('aria-selected', 'true')

    // Button 2's answer is held until button 1 has been chosen. Arriving late, it must be dropped,
    // or button 1 would show 2 lamps in place of 0.
    const release = control.holdNext('getGroupsByDimming')
    control.clearRequests()
    await app.role('tab', '按钮2').click()
    await control.waitForRequest('getGroupsByDimming')
    await app.role('tab', '按钮1').click()
    release()
    await app.settle()
    await expect(count(0)).toBeVisible()
    // The rest applies to the pad alone, where the buttons can be changed while the editor is
    // open.
    if (size === 'phone') return

    await app.role('tab', '按钮2').click()
    await app.tap('添加设备')
    await expect(app.role('checkbox', /餐边柜灯/)).toBeChecked()
    await app.role('tab', '按钮1').click()
    // Button 1's list can't be loaded, and confirming in that state must neither tick button 2's
    // lamp nor save a group. The home still has one group at the end.
    control.refuseNext('getDeviceList', '列表正忙')
    await app.tap('添加设备')
    await app.expectToast('列表正忙')
    await expect(app.text('未能加载设备')).toBeVisible()
    await app.tap('确定')
    await expect(app.role('checkbox', /餐边柜灯/)).not.toBeChecked()
    await app.settle()
    expect(dimmingGroupsOf(control.home('wifi')).size).toBe(1)
  },
)

test.for(['phone', 'pad'] as const)(
  '%s: a knob button keeps its one group when the record that names it is lost',
  async (size, { start, control }) => {
    const app = await openPanel(start, control, size, '餐厅旋钮面板')
    const save = () => app.tap(size === 'pad' ? '确定' : '保存')
    await app.button(/添加设备/).click()
    await app.role('checkbox', /餐边柜灯/).click()
    const release = control.holdNext('creatGroupsByDimming')
    await save()
    await control.waitForRequest('creatGroupsByDimming')
    // Refused only once the save has reached the simulator, so it strikes the reading that
    // follows. The group then exists, but the page hasn't learnt its number.
    control.refuseNext('getDeviceDetail', '面板正忙')
    release()
    await app.expectToast('面板正忙')

    await app.button(/添加设备/).click()
    await expect(app.role('checkbox', /餐边柜灯/)).toBeChecked()
    await save()
    await control.waitForRequest('editorGroupsByDimming')
    // The second save must find that group and edit it. A page that relied on its old record would
    // create another.
    expect(control.requests('creatGroupsByDimming')).toHaveLength(1)
  },
)

test.for(SIZES)(
  '%s: a knob button keeps the lamps that another phone has given it',
  async (size, { start, control }) => {
    const panel = control.device('餐厅旋钮面板')
    const [own, others] = ['餐边柜灯', '吧台灯'].map((name) => control.device(name).equipment_id)
    const app = await openPanel(start, control, size, '餐厅旋钮面板')
    // Changed after the page has opened, so the page's record doesn't know that this button has a
    // group.
    panel.equipment_act[0]!.subid = 9000
    const groups = dimmingGroupsOf(control.home()).set(9000, [panel.equipment_id])
    await app.button(/添加设备/).click()
    await app.role('checkbox', /餐边柜灯/).click()
    // The other phone adds its lamp after this one has ticked its own. Saving must work from the
    // group as it is now: [panel, others] becomes [panel, own, others], where the older reading
    // would have lost others.
    groups.set(9000, [panel.equipment_id, others!])
    await app.tap(size === 'pad' ? '确定' : '保存')
    await app.expectToast('保存成功!')
    expect(groups.get(9000)).toEqual([panel.equipment_id, own, others])
  },
)

test.for(SIZES)('%s: a hidden lamp stays in its dimming group', async (size, { start, control }) => {
  const panel = control.device('餐厅旋钮面板')
  const [shown, hidden] = [control.device('餐边柜灯'), control.device('吧台灯')]
  const groups = dimmingGroupsOf(control.home())
  // The hidden lamp can't be ticked or unticked, yet it counts: the group of three holds the panel
  // and 2 lamps.
  hidden.equipment_show = 0
  panel.equipment_act[0]!.subid = 9000
  groups.set(9000, [panel.equipment_id, hidden.equipment_id, shown.equipment_id])
  control.dropNext('getGroupsByDimming')
  const app = await openPanel(start, control, size, '餐厅旋钮面板')
  await app.tap('重试')
  await expect(app.text('已经添加了 2 个设备')).toBeVisible()
  await app.button(/添加设备/).click()
  await expect(app.role('checkbox', /餐边柜灯/)).toBeChecked()
  await app.role('checkbox', /餐边柜灯/).click()
  await app.tap(size === 'pad' ? '确定' : '保存')
  // Unticking the visible lamp takes out that one alone. Building the group from the ticked boxes
  // only would throw the hidden lamp out too.
  await expect.poll(() => groups.get(9000)).toEqual([panel.equipment_id, hidden.equipment_id])
})

test('phone: a panel’s backlight is set, and only its keys have a type', async ({ start, control }) => {
  const [key, light] = ['门厅', '背光'].map((name) => functionNamed(control.device('玄关面板'), name))
  // Key and backlight share a number, so a change addressed by number alone could hit the key. At
  // the end the key's type is still 1 and the backlight's value is '0'.
  light!.num = key!.num
  const app = await openPanel(start, control, 'phone', '玄关面板')
  await app.button('设备设置').click()
  await expect(app.button(/门厅/)).toContainText('普通开关')
  await app.tapEach(/^背光/, '关')
  await app.expectToast('请求成功!')
  await expect(app.button(/背光/)).toContainText('关')
  expect([key!.now_type, light!.value]).toEqual([1, '0'])
})

test('pad: a key that has a device becomes a scene key only after the question', async ({
  start,
  control,
}) => {
  const app = await openPanel(start, control, 'pad', '玄关面板')
  // Made on another phone: this one's record doesn't know of it.
  functionNamed(control.device('玄关面板'), '门厅').subid = control.device('玄关灯').equipment_id
  await app.tapEach('门厅 普通开关', '场景开关')
  await expect(app.text('修改按键类型后，按键下创建的设备将被删除。是否确定修改？')).toBeVisible()
  await app.tap('取消')
  await app.settle()
  // Cancelling sends nothing, so the key and its device stay as they were.
  expect(control.requests('functionalTypeConversion')).toEqual([])
  await app.tapEach('门厅 普通开关', '场景开关', '确定')
  await expect(app.button('门厅 场景开关')).toBeVisible()
  expect(await app.toasts()).toEqual([])
  await app.tapEach('门厅 场景开关', '普通开关')
  // The device went with the change to a scene key. Back as an ordinary switch, the key offers to
  // make a new one.
  await expect(addButton(app, '门厅')).toBeVisible()
})

test.for(['玄关面板', '客厅吊灯'])(
  'phone: %s can be worked though its page could not read it',
  async (name, { start, control }) => {
    // The reading gets no answer and times out after 60 s. The page then has only the record it
    // was opened with, which must be enough to show the switches and send a command.
    control.swallowNext('getDeviceDetail')
    const route = name === '玄关面板' ? '/pages/home/panelDetail' : '/pages/home/deviceDetail'
    const app = await start({ route, parameters: { device: control.record(name) } })
    await expect(app.text('加载中…')).toBeVisible()
    await app.wind(60_000)
    await app.expectToast('请求超时！')
    await app.wind(2000)
    await app.role('switch').first().click()
    await control.waitForRequest('controlDevice')
  },
)
