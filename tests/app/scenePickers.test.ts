/*
 * Builds and changes scenes and automations through the pickers for devices, functions and scenes.
 * Each test opens an editor, goes through one or more pickers, saves, and then compares the record
 * in the simulator in the short form of `summary`. `top` and `group` aim at the uppermost dialog,
 * because pickers and value pop-ups lie over one another. Phone and pad differ in wording and in
 * how they treat values out of range, so each has its own sequence of taps.
 */
import { songsOf } from '../../simulator/core/musicPlayer'
import type { SceneFuncItem } from '../../src/types/scenes'
import { expect, test } from '../kit'
import type { App } from '../kit/app'
import { takeCommands } from './commands'
import { actionRows, chooseCyan, edit, openEditor, save, sceneNamed } from './sceneEditing'

/**
 * Gives one line per function, such as 客厅空调 温度>17, with the comparison sign between name and
 * value. Entries without a function name, such as scenes, leave a gap: 晚安 =1.
 */
const summary = (items: SceneFuncItem[]) =>
  items.map((item) => `${item.equipment_name} ${item.act_name}${item.gle}${item.value}`)

/**
 * The last dialog in the document is taken as the uppermost, so a pop-up opened over a picker is
 * reached before the picker.
 */
const top = (app: App) => app.within(app.dialog.last())
const group = (app: App, name: string) => app.within(top(app).role('group', name))

async function taps(app: App, ...names: (string | RegExp)[]) {
  for (const name of names) await app.tap(name)
}

/** Opens one of the phone's value lines, taps in its pop-up and confirms. */
async function setOnPhone(app: App, line: ReturnType<App['button']>, ...names: string[]) {
  await line.click()
  await app.role('dialog', '功能设置').waitFor()
  await taps(app, ...names, '确定')
  // The pop-ups share one name, so the next call must not start while this one remains; its wait
  // would be met by the old pop-up.
  await expect(app.role('dialog', '功能设置')).toHaveCount(0)
}

test('phone: a scene is built room by room, tried out, saved, reopened and changed', async ({
  start,
  control,
}) => {
  const app = await start({ entry: 'blank' })
  await openEditor(app, { create: 'scene' })
  await taps(app, '添加执行动作', /^设备/, '下一步')
  await app.expectToast('请先选择设备!')
  await taps(app, '灯光')
  await expect(app.role('checkbox', '客厅空调')).toHaveCount(0)
  await taps(app, '客厅吊灯', '餐厅')
  await expect(app.role('tab', '全部')).toHaveAttribute('aria-selected', 'true')
  await taps(app, '餐厅吊灯', '一楼', '二楼', '床头灯')
  // The choice outlives changes of room and floor: two lamps from the first floor and one from the
  // second make three.
  await expect(app.text('选择设备(3)')).toBeVisible()

  await taps(app, '下一步', '完成')
  await app.expectToast('请先编辑设备的功能!')
  // One switch for all three lamps. Single lamps are changed afterwards, and 床头灯 keeps this 关
  // until it is saved as 0.
  await taps(app, '开关全选', '关')
  const lamp = group(app, '客厅吊灯')
  await lamp.role('checkbox', '亮度').click()
  // From 0%, two steps up give the 2 that the preview sends and the scene stores.
  await setOnPhone(app, lamp.button('功能设置 0%'), '增加', '增加')
  await setOnPhone(app, lamp.button('功能设置 关'), '开')
  await lamp.role('checkbox', '色温').click()

  // The replies are used in turn: the first command is accepted and the second refused.
  control.replyNext('controlDevice', { code: 200, msg: '' })
  control.refuseNext('controlDevice', '设备忙')
  await lamp.button('预览').click()
  await app.expectToast('设备忙')
  // 色温 is ticked too but was not sent, so the preview ends at the first refusal.
  expect(await takeCommands(app, control)).toEqual(['开关=开', '亮度=2'])
  await lamp.role('checkbox', '色温').click()

  await top(app).role('tab', '餐厅').click()
  // This takes away the last function of 餐厅吊灯, so finishing now asks whether to go on without it.
  await group(app, '餐厅吊灯').role('checkbox', '开关').click()
  await taps(app, '完成')
  await expect(app.text('检测到存在未编辑功能的设备，是否确定完成编辑?')).toBeVisible()
  await app.decline()
  await taps(app, '完成', '确定')
  await expect(app.dialog).toHaveCount(0)
  // The rows count functions, not devices: two for 客厅吊灯, one for 床头灯 and none for 餐厅吊灯, which
  // drops out.
  await expect(actionRows(app)).toHaveCount(3)
  await app.role('textbox').first().fill('小憩')
  await taps(app, /^区域/, '确定')
  await save(app, '创建成功!')
  const record = sceneNamed(control, '小憩')
  expect(summary(record.execute)).toEqual(['客厅吊灯 开关=1', '客厅吊灯 亮度=2', '床头灯 开关=0'])

  await edit(app, record)
  await app.tap(/亮度: 2%/)
  await top(app).button(/^2/).click()
  await top(app).role('textbox').fill('150')
  await app.tap('确定')
  await app.expectToast('请输入正确的值!')
  // The button still begins with 2, so the refused 150 did not replace the old value.
  await top(app).button(/^2/).click()
  await top(app).role('textbox').fill('45')
  await app.tap('确定')
  await taps(app, '添加执行动作', /^自动化/, '清晨开帘', '下一步')
  // An automation has no function name, so its enabling is later summed up as 清晨开帘 =1.
  await setOnPhone(app, app.button(/清晨开帘/), '启用')
  await save(app)
  expect(summary(record.execute)).toEqual([
    '客厅吊灯 开关=1',
    '客厅吊灯 亮度=45',
    '床头灯 开关=0',
    '清晨开帘 =1',
  ])
})

test('pad: a scene is built room by room, saved and reopened', async ({ start, control }) => {
  const app = await start({ entry: 'blank', size: 'pad' })
  await openEditor(app, { create: 'scene' })
  await taps(app, '添加操作', /^设备状态变化时/)
  await app.role('checkbox', '客厅吊灯').waitFor()
  // 全选 adds to the choice instead of replacing it: the lamp picked upstairs stays, and the air
  // conditioner makes two, although the filter hides the lamp by then.
  await taps(app, '一楼', '二楼', '影音室', '星空氛围灯', '二楼', '一楼', '设备类型', '空调', '全选')
  await expect(app.text('已选中2个设备')).toBeVisible()
  await taps(app, '餐厅', '全选')
  await app.expectToast('当前区域没有设备！')
  await taps(app, '设备类型', '全部', '客厅', '客厅吊灯')
  await taps(app, '确定')
  await app.role('checkbox', '开关全选').waitFor()
  // Going back from the functions keeps all three devices chosen.
  await taps(app, '返回')
  await expect(app.text('已选中3个设备')).toBeVisible()

  await taps(app, '确定', '开关全选')
  await group(app, '颜色').role('checkbox').click()
  // The lightness is set to its end before the hue, as both go into the one stored number.
  await app.role('slider', '明暗度').press('End')
  await chooseCyan(app.role('slider', '颜色'))
  await top(app).role('tab', '客厅').click()
  // The mode is picked without ticking its box, so the saved scene holds only 开关=1 for the air
  // conditioner.
  await group(app, '模式').role('radio', '制热').click()
  await top(app).button('客厅吊灯').click()
  await group(app, '亮度').role('checkbox').click()
  // On the pad a value beyond the range is brought down to the limit, so 150 is saved as 100; the
  // phone refuses it with a message.
  await group(app, '亮度').role('textbox').fill('150')
  await taps(app, '确定')
  await expect(app.dialog).toHaveCount(0)

  await app.field('请输入场景名称').fill('小憩')
  await save(app, '创建成功!')
  const record = sceneNamed(control, '小憩')
  // In 0x7fffff the highest byte is the 0x7f of the chosen hue, with two full bytes below. The
  // template prints it as the decimal 8388607, which is how the record holds it.
  const built = [
    '星空氛围灯 开关=1',
    `星空氛围灯 颜色=${0x7fffff}`,
    '客厅空调 开关=1',
    '客厅吊灯 开关=1',
    '客厅吊灯 亮度=100',
  ]
  expect(summary(record.execute)).toEqual(built)
  await edit(app, record)
  await expect(actionRows(app)).toHaveCount(5)
  // Saving without a change must give the same list, so reading a scene and writing it back loses
  // nothing.
  await save(app)
  expect(summary(record.execute)).toEqual(built)
})

test('phone: an automation gets a compared condition, a song and a scene', async ({ start, control }) => {
  const songs = songsOf(control.device('背景音乐'))
  // `splice` empties the array in place and returns the songs. The simulator keeps using the same
  // array, so pushing them back later fills its list again.
  const stored = songs.splice(0)
  const app = await start({ entry: 'blank' })
  const record = sceneNamed(control, '进门亮灯')
  await edit(app, record)

  await taps(app, '添加触发条件', /^设备/, '客厅空调', '下一步')
  const conditioner = group(app, '客厅空调')
  await conditioner.role('checkbox', '温度').click()
  await expect(conditioner.button(/^功能设置/)).toHaveCount(0)
  // Confirming 同步 keeps the condition without a value. The line for the value is there only after
  // a real comparison has been chosen.
  await setOnPhone(app, conditioner.button('功能条件 同步'), '同步')
  await setOnPhone(app, conditioner.button('功能条件 同步'), '小于')
  await setOnPhone(app, conditioner.button('功能条件 小于'), '大于')
  // The value starts at its lower limit, so 减少 changes nothing and 增加 leads to 17. Without the
  // limit the result would be 16 again.
  await setOnPhone(app, conditioner.button('功能设置 16℃'), '减少', '增加')
  await expect(app.button('预览')).toHaveCount(0)
  await taps(app, '完成')

  await taps(app, '添加执行动作', /^设备/, '背景音乐', '下一步', '当前播放', '完成')
  await app.expectToast('存在未编辑的功能设置，请先设置功能!')
  await taps(app, '功能设置')
  await control.waitForRequest('getLocalMusicList')
  // With no songs to choose from, the pop-up cannot be confirmed.
  await expect(app.button('确定')).toBeDisabled()
  await control.waitForSocket()
  songs.push(...stored)
  // Closing and reopening the pop-up makes it read the list again, which now has songs.
  await taps(app, '取消', '功能设置', '夜曲')
  await taps(app, '确定', '完成')

  await taps(app, '添加执行动作', /^场景/, '全选')
  await expect(app.text('选择场景(2)')).toBeVisible()
  // Changing the floor clears the chosen scenes, unlike chosen devices, which stay across floors.
  await taps(app, '一楼', '二楼')
  await expect(app.text('选择场景(0)')).toBeVisible()
  await taps(app, '晚安', '下一步')
  await save(app)
  // The automation already had one condition and one action. Cutting off the first entry leaves
  // what was added here.
  expect(summary(record.condition).slice(1)).toEqual(['客厅空调 温度>17'])
  expect(summary(record.execute).slice(1)).toEqual(['背景音乐 当前播放=夜曲', '晚安 =1'])
})

test('phone: new actions get their colours, and a preview leaves out what stands on "同步"', async ({
  start,
  control,
}) => {
  const app = await start({ entry: 'blank' })
  const record = sceneNamed(control, '进门亮灯')
  await edit(app, record)
  await taps(app, '添加执行动作', /^设备/, '客厅空调', '电视墙灯带')
  await taps(app, '一楼', '二楼', '影音室', '星空氛围灯', '下一步')
  for (const [room, name] of Object.entries({ 客厅: '电视墙灯带', 影音室: '星空氛围灯' })) {
    await top(app).role('tab', room).click()
    await group(app, name).role('checkbox', '颜色').click()
    await group(app, name)
      .button(/^功能设置/)
      .click()
    // Only this lamp has a slider for lightness, which is why its colour takes one byte more than
    // that of the strip.
    if (name === '星空氛围灯') await app.role('slider', '明暗度').press('End')
    await chooseCyan(app.role('slider', '颜色'))
    await app.tap('确定')
    await expect(app.role('dialog', '功能设置')).toHaveCount(0)
  }
  await top(app).role('tab', '客厅').click()
  const conditioner = group(app, '客厅空调')
  await conditioner.role('checkbox', '模式').click()
  await setOnPhone(app, conditioner.button('功能设置 同步'), '制热')
  for (const name of ['开关', '温度']) await conditioner.role('checkbox', name).click()
  // Switch and temperature are ticked but remain on 同步, so they have no value to send; the preview
  // below carries the mode alone.
  await expect(conditioner.button(/同步/)).toHaveCount(2)
  await conditioner.button('预览').click()
  await control.waitForRequest('controlDevice')
  expect(await takeCommands(app, control)).toEqual(['模式=制热'])

  await taps(app, '完成', '添加执行动作', /^设备/, '玄关', '全屋安防', '下一步', '告警推送')
  await setOnPhone(app, app.button(/^功能设置/), '布防')
  await app.tap('预览')
  await control.waitForRequest('controlSet')
  // The earlier 模式=制热 is missing here, so `takeCommands` returns only what was sent since its last
  // call.
  expect(await takeCommands(app, control)).toEqual(['controlOnly 告警推送=布防'])
  await app.tap('完成')
  await save(app)
  // The strip stores 0x7fff, or 32767, and the other lamp 0x7fffff. Both begin with the same hue
  // byte 0x7f.
  expect(summary(record.execute).filter((item) => item.includes('颜色'))).toEqual([
    `电视墙灯带 颜色=${0x7fff}`,
    `星空氛围灯 颜色=${0x7fffff}`,
  ])
})

test('pad: new conditions get their comparisons, and a plain lamp its colour', async ({ start, control }) => {
  const app = await start({ entry: 'blank', size: 'pad' })
  const record = sceneNamed(control, '进门亮灯')
  await edit(app, record)
  await taps(app, '添加条件', /^设备状态变化时/, '客厅空调', '确定')
  // One pass for each comparison; they end up in the record as the signs >, < and =, in this
  // order.
  for (const [name, comparison] of Object.entries({ 温度: '大于', 室温: '小于', 湿度: '等于' })) {
    await group(app, name).role('checkbox').click()
    await group(app, name).role('textbox').fill('20')
    await group(app, name).role('radio', comparison).click()
  }
  await taps(app, '确定', '添加操作', /^设备状态变化时/, '电视墙灯带', '确定')
  await group(app, '颜色').role('checkbox').click()
  await chooseCyan(app.role('slider', '颜色'))
  await taps(app, '确定')
  await save(app)
  expect(summary(record.condition).slice(1)).toEqual([
    '客厅空调 温度>20',
    '客厅空调 室温<20',
    '客厅空调 湿度=20',
  ])
  expect(summary(record.execute).slice(1)).toEqual([`电视墙灯带 颜色=${0x7fff}`])
})

test.for(['phone', 'pad'] as const)(
  '%s: a KNX timer task takes one scene however fast the taps',
  async (size, { start }) => {
    const app = await start({ entry: 'blank', size, home: 'knx' })
    await openEditor(app, { create: 'automation' })
    await app.tap(/^添加(执行动作|操作)/)
    const card = app.role('checkbox', '会客')
    await card.waitFor()
    await expect(app.role('checkbox', '全选')).toHaveCount(0)
    // The three clicks happen in one go inside the page, so it has no chance to redraw between
    // them. Separate taps from the test would be too slow to show a second scene being added.
    await card.evaluate((button: HTMLElement) => [1, 2, 3].forEach(() => button.click()))
    await expect(app.dialog).toHaveCount(0)
    await expect(app.text('会客')).toHaveCount(1)
    expect(await app.toasts()).toEqual([])
  },
)

test.for(['phone', 'pad'] as const)(
  '%s: a picker whose list is refused says so, asks again and can be left',
  async (size, { start, control }) => {
    const app = await start({ entry: 'blank', size })
    await openEditor(app, { create: 'scene' })
    // Only the next request is refused, so the picker fails on opening and 重试 gets the list.
    control.refuseNext('getAllDevicesData', '网关离线')
    await taps(app, /^添加(执行动作|操作)/, /^设备/)
    await app.expectToast('网关离线')
    await expect(app.text('加载失败')).toBeVisible()
    await app.tap('重试')
    await expect(app.role('checkbox', '客厅吊灯')).toBeVisible()
    await app.tap('返回')
    await expect(app.dialog).toHaveCount(0)
  },
)

test('phone: the option pages add a function and a scene', async ({ start, control }) => {
  const app = await start({ entry: 'blank' })
  const record = sceneNamed(control, '进门亮灯')
  await edit(app, record)
  await app.open('/pages/scene/deviceOption', { pageType: '0' })
  await taps(app, '筛选', '灯光设备', '确定')
  await expect(app.button('客厅空调')).toHaveCount(0)
  await taps(app, '客厅吊灯', '下一步')
  await app.expectToast('您还未选择设备功能!')
  // 亮度 starts at 0%, and － leaves it there, so the button is still found under 0%.
  await taps(app, '亮度', '－', '0%')
  await top(app).role('textbox').fill('101')
  await taps(app, '确定')
  await app.expectToast('请输入正确的值!')
  await top(app).role('textbox').fill('40')
  // 40 is accepted and ＋ adds one, which gives the 41 in the record.
  await taps(app, '确定', '＋')
  await taps(app, '确定')
  await setOnPhone(app, app.button('开关'), '同步')
  await taps(app, '下一步')
  // One action was there before, and the page added brightness and switch.
  await expect(actionRows(app)).toHaveCount(3)

  await app.open('/pages/scene/deviceOption', { pageType: '1' })
  await taps(app, '客厅全关')
  await expect(actionRows(app)).toHaveCount(4)
  await save(app)
  // The switch comes before the brightness, although it was set after it. 同步 is stored as ~~, and
  // a scene added from this page has an empty value.
  expect(summary(record.execute).slice(1)).toEqual(['客厅吊灯 开关~~', '客厅吊灯 亮度=41', '客厅全关 ='])
})

test('pad: the option views add a function and scenes', async ({ start, control }) => {
  const app = await start({ entry: 'blank', size: 'pad' })
  const record = sceneNamed(control, '进门亮灯')
  await edit(app, record)
  await app.open('/pages/scene/pad_EditorScene')
  await taps(app, /^设备状态变化时/, '地暖')
  await taps(app, /^客厅地暖/, /温度/, '＋')
  await expect(app.button('~')).toBeVisible()
  await taps(app, '等于')
  // The button is held down for twenty seconds, so the value climbs until it reaches its limit of
  // 32, the number saved in the end.
  await app.button('＋').hover()
  await app.page.mouse.down()
  await app.wind(20_000)
  await app.page.mouse.up()
  // The switch is set to 开 but left with 返回 instead of 确定, so only the temperature becomes an
  // action and the row count is two.
  await taps(app, '确定', '开关', '开', '返回', '保存')
  await expect(actionRows(app)).toHaveCount(2)

  await app.open('/pages/scene/pad_EditorScene')
  await taps(app, /^场景/)
  await app.role('checkbox', '回家').waitFor()
  await taps(app, '保存')
  await app.expectToast('请先选择任一场景!')
  // 用餐 is tapped first, yet the record lists 回家 before it: the order of the taps does not decide.
  await taps(app, '餐厅', '用餐', '客厅', '回家')
  await taps(app, '保存')
  await expect(actionRows(app)).toHaveCount(4)
  await save(app)
  expect(summary(record.execute).slice(1)).toEqual(['客厅地暖 温度=32', '回家 =', '用餐 ='])
})

test.for([
  ['phone', '回家'],
  ['pad', '离家'],
] as const)(
  '%s: the pickers keep the stored orders, and %s is the first scene',
  async ([size, firstScene], { start, control }) => {
    const { home, floors } = control.home()
    const { equipment_id, room_id } = control.device('电视插座')
    // 餐厅 is placed first and 客厅, the room of 电视插座, second, so the stored order can be told from
    // the other one.
    const rooms = [control.device('餐厅吊灯').room_id, room_id].map((room_id, id) => ({ id, room_id }))
    const { groups_func_id } = sceneNamed(control, '离家')
    // The rooms are stored per floor, devices and scenes per room. The last two name a single
    // item, which is enough to put it first.
    const storage = {
      [`${home}roomSort`]: [{ floor_id: floors[0]?.floor_id, list: rooms }],
      [`${home}deviceSort`]: [{ room_id, sortArray: [{ id: 0, equipment_id }] }],
      [`${home}SceneSort`]: [{ room_id, sortArray: [{ id: 0, groups_func_id }] }],
    }
    const app = await start({ size, entry: 'blank', storage })
    // The pattern limits the comparison to the items it names, so others in the list cannot
    // disturb it.
    const firstOf = (names: RegExp) => app.role('checkbox', names).first()
    await openEditor(app, { create: 'automation' })
    await taps(app, /^添加(执行动作|操作)/, /^设备/)
    await expect(app.role('tab', /^(客厅|餐厅)$/).first()).toHaveText('餐厅')
    await app.tap('客厅')
    await expect(firstOf(/客厅吊灯|电视插座/)).toContainText('电视插座')

    await app.restart('blank')
    await openEditor(app, { create: 'automation' })
    await taps(app, /^添加(执行动作|操作)/, /^(智能)?场景/, '客厅')
    // Only the pad follows the stored order of scenes here; on the phone 回家 stays ahead of 离家.
    await expect(firstOf(/回家|离家/)).toContainText(firstScene)
  },
)
