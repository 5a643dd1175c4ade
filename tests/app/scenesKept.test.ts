// What the scene editors must not lose, and must not keep from opening.
import { songsOf } from '../../simulator/core/musicPlayer'
import { expect, test } from '../kit'
import { actionRows, edit, openEditor, save, sceneNamed, swipeAway } from './sceneEditing'
import { openSceneTab } from './sceneTab'

const SIZES = ['phone', 'pad'] as const

test('phone: a comparison is changed without its number, and the logic without a condition', async ({
  start,
  control,
}) => {
  // `record` has to be the simulator's own object and not a copy, since the expects read the
  // result of each save straight from it.
  const record = sceneNamed(control, '书房联动')
  const app = await start({ entry: 'blank' })
  await edit(app, record)
  await app.tapEach(/大于\s*60%/, '功能条件', '小于', '确定')
  await save(app)
  expect(record.condition[0]).toMatchObject({ gle: '<', value: '60' })

  await edit(app, record)
  await app.tapEach('当满足任一条件时', '当满足所有条件时')
  await save(app)
  expect(record.info.logic).toBe('and')
})

test.for(SIZES)(
  '%s: a one-off timer keeps its date until it is changed',
  async (size, { start, control }) => {
    const record = sceneNamed(control, '书房联动')
    const timer = { timerType: '定时' as const, time: '07:30', weekly: [], date: '2099年03月05日' }
    // The record gets a copy, so the untouched `timer` still says what to expect after the save.
    // The copy is shallow: both share the empty `weekly` array.
    record.info.timer = [{ ...timer }]
    const app = await start({ entry: 'blank', size })
    await edit(app, record)
    await app.tap(/07:30/)
    await app.role('spinbutton').last().waitFor()
    await app.tap(size === 'phone' ? '返回' : '确定')
    await save(app)
    expect(record.info.timer).toEqual([timer])

    await edit(app, record)
    await app.tap(/07:30/)
    await app.role('spinbutton').last().press('ArrowDown')
    await app.tap('确定')
    await save(app)
    // One step of the last wheel makes 07:30 into 07:31. The pattern lets a year such as 2031
    // through but stops 2099, whose third digit is a 9, so the date must have been replaced.
    expect(record.info.timer).toMatchObject([{ time: '07:31', date: expect.stringMatching(/^20[^9]/) }])
  },
)

test('what two phones change of one automation side by side is kept', async ({ start, control }) => {
  const record = sceneNamed(control, '书房联动')
  const actions = record.execute.map(({ id }) => id)
  record.value = 1
  // The key of a wall panel, which has one option and is followed whatever it reports.
  const range = [{ name: '按下', show_name: '按下', value: '1' }]
  // The `?? {}` satisfies the type check. Without a second condition the fields would land on a
  // throwaway object, and the test would go on without the panel key.
  Object.assign(record.condition[1] ?? {}, { act_name: '场景', value_range: range })
  const [app, other] = [await start({ entry: 'blank' }), await start({ entry: 'blank', size: 'pad' })]
  // Both editors have to be open before the first save. Opened later, the second would start from
  // the first one's changes and there would be nothing to bring together.
  await edit(app, record)
  await edit(other, record)
  await app.tapEach(/大于\s*60%/, '功能条件', '小于', '确定')
  await app.tapEach(/书房台灯.*开关: 开$/, '关', '确定')
  await other.field(/^请输入.*名称$/).fill('夜里联动')
  await swipeAway(actionRows(other).filter({ hasText: '旧壁灯' }))
  await save(app)
  // The value drops to 0 between the two saves, while the second editor still holds the 1 it
  // opened with. Its save must not write that 1 back.
  record.value = 0
  await save(other)
  expect(record).toMatchObject({ groups_func_name: '夜里联动', value: 0 })
  expect(record.condition[0]).toMatchObject({ gle: '<', value: '60' })
  expect(record.execute[0]).toMatchObject({ act_name: '开关', value: '0' })
  // Index 8 is the place of the action that was swiped away; the ids noted at the start, less this
  // one, give the expected order.
  actions.splice(8, 1)
  expect(record.execute.map(({ id }) => id)).toEqual(actions)

  // A reply without the actions is no reason to delete them.
  await edit(app, record)
  control.replyNext('getSceneDetail', { code: 200, content: { ...record, execute: undefined } })
  await save(app)
  expect(record.execute.map(({ id }) => id)).toEqual(actions)
})

test('a new name for a timer task leaves what another phone has changed of it', async ({
  start,
  control,
}) => {
  const task = sceneNamed(control, '定时开帘', 'knx')
  task.room_name = '改名前的客厅'
  // The list of rooms has the ids as texts.
  const list = control.home('knx').rooms.map((room) => ({ ...room, room_id: String(room.room_id) }))
  control.replyAlways('getRoomList', { code: 200, content: { list } })
  const app = await start({ entry: 'blank', home: 'knx' })
  await edit(app, task)
  // The task carries an old room name, so 客厅 has to come from the list, found by its id although
  // the list has that as a text.
  await app.button(/^区域 客厅/).waitFor()
  const { room_id, room_name } = control.home('knx').rooms.find(({ room_id }) => room_id !== task.room_id)!
  const timer = [{ date: '', time: '05:55', weekly: [6, 7] }]
  // These changes are made while the editor still holds the old room and timer. Only the name is
  // edited afterwards, so a save that sent every field back would undo them.
  Object.assign(task, { room_id, room_name, info: { ...task.info, timer } })
  await app.field('请输入名称').fill('晨光')
  await save(app)
  expect(task).toMatchObject({ groups_func_name: '晨光', room_id, room_name })
  expect(task.info.timer).toEqual(timer)
})

test('a change that arrived without a reply can be taken back', async ({ start, control }) => {
  const record = sceneNamed(control, '回家')
  const app = await start({ entry: 'blank' })
  await edit(app, record)
  const name = app.field(/^请输入.*名称$/)
  await name.fill('回来')
  control.dropNext('editorCustomScene')
  await app.tap('保存')
  await app.expectToast('请求超时！')
  // The test writes the name itself, which gives the state after a save that was carried out
  // although its reply was lost.
  record.groups_func_name = '回来'
  // 回家 is the name the editor was opened with. An editor that looked only for differences from
  // that would find none, and the record would stay on 回来.
  await name.fill('回家')
  await save(app)
  expect(record.groups_func_name).toBe('回家')
})

test('phone: after a song was chosen, the others are still offered', async ({ start, control }) => {
  const record = sceneNamed(control, '夜读')
  const [action] = record.execute
  const { num, value_type } = control
    .device('背景音乐')
    .equipment_act.find(({ act_name }) => act_name === '当前播放')!
  const { equipment_id, ref_num, category_id } = control.record('背景音乐')
  const song = {
    act_name: '当前播放',
    show_name: '当前播放',
    num,
    value_type,
    value: '归途',
    value_range: [],
  }
  record.execute = [{ ...action!, ...song, equipment_id, ref_num, category_id, gle: '=' }]
  const app = await start({ entry: 'blank' })
  await edit(app, record)
  await app.tapEach(/归途/, '夜曲', '确定', /夜曲/, '晚风', '确定')
  await save(app)
  expect(record.execute[0]?.value).toBe('晚风')
  const pad = await start({ entry: 'blank', size: 'pad' })
  await edit(pad, record)
  await pad.tapEach(/晚风/, '山间小路')

  // A song that has gone from the player isn't replaced unseen.
  songsOf(control.device('背景音乐')).splice(0, 99, '新歌')
  await edit(app, record)
  await app.tap(/晚风/)
  // 晚风 is still the saved value but is no longer listed. If the one song left were checked
  // instead, the next confirm would replace it.
  await expect(app.role('radio', '新歌')).not.toBeChecked()
})

test('pad: a number or colour that is set on "同步" is saved', async ({ start, control }) => {
  const record = sceneNamed(control, '进门亮灯')
  const app = await start({ entry: 'blank', size: 'pad' })
  const row = (name: string) => app.within(app.dialog.last().getByRole('group', { name }))
  await edit(app, record)
  await app.tapEach('添加操作', /^设备状态变化时/)
  await app.role('checkbox', '客厅吊灯').waitFor()
  await app.tapEach('一楼', '二楼', '影音室', '星空氛围灯', '确定')
  await row('亮度').role('checkbox').click()
  await row('亮度').role('radio', '同步').click()
  await row('亮度').role('textbox').fill('40')
  await expect(row('亮度').role('radio', '等于')).toBeChecked()
  await row('颜色').role('checkbox').click()
  await app.role('slider', '明暗度').press('End')
  await app.tap('确定')
  await save(app)
  // `slice(1)` skips the action that was there before. Each added one becomes a text such as 亮度 +
  // = + 40, and sorting keeps the order of adding out of the comparison.
  const added = record.execute.slice(1).map(({ act_name, gle, value }) => act_name + gle + value)
  expect(added.sort()).toEqual(['亮度=40', '颜色=255'])
})

test.for(SIZES)(
  '%s: a scene is saved with a name, and with that of its room',
  async (size, { start, control }) => {
    sceneNamed(control, '离家').room_name = ''
    const app = await openSceneTab(await start({ size }))
    // Set only after the tab is open, so it is the editor that gets no list of rooms. 客厅 must then
    // come from what the tab already knows.
    control.swallowNext('getRoomList')
    await app.tapEach('更多 离家', '编辑场景')
    const name = app.field(/^请输入(场景)?名称$/)
    await name.fill('  ')
    await app.tap('保存')
    await app.expectToast('请先输入名称!')
    await name.fill('出门')
    await app.tap('保存')
    const { fields } = await control.waitForRequest('editorCustomScene')
    expect(fields).toMatchObject({ groups_func_name: '出门', room_name: '客厅' })
  },
)

test('pad: an unanswered detail blocks no other way into the editor', async ({ start, control }) => {
  const app = await openSceneTab(await start({ size: 'pad' }))
  await app.role('tab', '自动化').click()
  const [releaseOlder, releaseNewer] = [
    control.holdNext('getSceneDetail'),
    control.holdNext('getSceneDetail'),
  ]
  await app.button('清晨开帘').click()
  await control.waitForRequest('getSceneDetail')
  await app.tapEach('场景控制', '更多 离家', '编辑场景')
  await control.waitForRequest('getSceneDetail', 2)
  releaseOlder()
  // Waits until the older reply has gone out. Releasing both at once would not show that it is
  // ignored while the newer one is still awaited.
  await expect.poll(() => control.requests('getSceneDetail')[0]?.reply).toBeDefined()
  releaseNewer()
  await expect(app.field('请输入场景名称')).toHaveValue('离家')
  await app.back()

  control.swallowNext('getSceneDetail')
  await app.role('tab', '自动化').click()
  await app.button('清晨开帘').click()
  await control.waitForRequest('getSceneDetail', 3)
  await app.tapEach('场景控制', '添加场景')
  await expect(app.field('请输入场景名称')).toHaveValue('')
  await app.button('保存').waitFor()
  // A minute passes for the app, so if the abandoned request timed out within it and complained,
  // the toast would show up here.
  await app.wind(60_000)
  await app.settle()
  expect(await app.toasts()).toEqual([])
})

test.for(SIZES)(
  '%s: a new scene gets its room although the rooms did not come at first',
  async (size, { start, control }) => {
    const app = await start({ entry: 'blank', size })
    control.refuseNext('getRoomList', '网关离线')
    await openEditor(app, { create: 'scene' })
    await app.expectToast('网关离线')
    // Only the first reading is refused, so the rooms have to be asked for again. The phone needs
    // a confirm to take the room over, the pad does not.
    await app.button(/选择区域/).click()
    if (size === 'phone') await app.tap('确定')
    await expect(app.button(/客厅/)).toBeVisible()
  },
)

test('phone: a value that is set while the current ones are fetched stays', async ({ start, control }) => {
  // Both lamps report off, and the sync is answered late. If that reply overwrote the choice made
  // meanwhile, 玄关灯 would go from 开 back to 关.
  control.report('客厅吊灯', '开关', '关')
  control.report('玄关灯', '开关', '关')
  const app = await start({ entry: 'blank' })
  const record = sceneNamed(control, '回家')
  Object.assign(record.execute[0] ?? {}, { value: '0' })
  await edit(app, record)
  const release = control.holdNext('getSomeDeviceState')
  await app.tapEach('同步设备当前状态', /玄关灯/, '开', '确定')
  release()
  // 客厅吊灯 showing 关 means that the reply has been worked in; only then does 开 on the other lamp
  // prove anything.
  await expect(app.button(/客厅吊灯.*关/)).toBeVisible()
  await expect(app.button(/玄关灯.*开$/)).toBeVisible()
})

test('pad: a reading that came without a range keeps its number, and takes another', async ({
  start,
  control,
}) => {
  const record = sceneNamed(control, '书房联动')
  const reading = { act_name: '室温', show_name: '室温', category_id: 1, value_type: 2, value_range: '' }
  Object.assign(record.condition[0] ?? {}, { ...reading, gle: '>', value: '26' })
  const app = await start({ entry: 'blank', size: 'pad' })
  await edit(app, record)
  await app.tap(/室温: 大于 26℃/)
  const dialog = app.within(app.dialog)
  await expect(dialog.role('radio', '大于')).toBeChecked()
  await dialog.role('textbox').fill('28')
  await dialog.button('保存').click()
  await save(app)
  expect(record.condition[0]).toMatchObject({ gle: '>', value: '28' })
})
