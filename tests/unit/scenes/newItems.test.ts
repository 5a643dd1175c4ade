/*
 * Checks the rules by which a device's functions become rows in the scene editors, and rows become
 * stored items. Raw functions go through readDevice, then functionRows or optionRows picks and
 * prepares the rows for a place (scene, action, condition or clock-only automation), and
 * deviceItem or optionItem turns a row into an item. The tests follow that order: which devices
 * and tabs are offered, which functions, how rows react to edits, what is saved, and how the
 * option pages start and read. Phone and pad differ in several rules, so many tables carry the
 * screen as a column.
 */
import { describe, expect, test } from 'vitest'
import type { Equipment, EquipmentAct } from '@/types/records'
import { readDevice } from '@/utils/deviceRecord'
import { comparisonChoices } from '@/utils/scenes/comparisons'
import {
  followSource,
  functionRows,
  setSwitches,
  takeComparison,
  typedValue,
} from '@/utils/scenes/functionRows'
import { showFuncViewByType } from '@/utils/scenes/itemValues'
import { deviceItem, optionItem } from '@/utils/scenes/newItems'
import { deviceOffers, devicesOnTab, tabsByAppearance, tabsOfRoom } from '@/utils/scenes/offeredDevices'
import { optionComparisons, optionRows, optionRowText, startingValue } from '@/utils/scenes/optionValues'
import { bounds, options } from './items'

type Fn = Partial<EquipmentAct>
/**
 * The range is turned into JSON text here, so the code under test has to parse it and add its own
 * entries without touching this string.
 */
const fn = (act_name: string, range: object[], fields: Fn = {}): Fn => ({
  act_name,
  show_name: act_name,
  num: act_name,
  is_set: 1,
  value_type: 0,
  value_range: JSON.stringify(range),
  act_type: 1,
  now_type: 1,
  ...fields,
})
const key = (name: string, fields?: Fn) => fn(name, options('关', '开'), fields)
const number = (name: string, min = 0, max = 100) => fn(name, bounds(min, max), { value_type: 1 })
/**
 * Goes through readDevice instead of building a device by hand, so the tests see the same shape
 * that the reading code produces. The fields come last and may replace types.
 */
const device = (category_id: number, equipment_act: Fn[], fields: Partial<Equipment> = {}) =>
  readDevice({ category_id, equipment_act, types: 1, ...fields })

/**
 * These four say where a row is added. In the tables below the "同步" entry turns up in automations
 * and not in a plain scene.
 */
const scene = { isAction: true, inAutomation: false }
const action = { isAction: true, inAutomation: true }
const condition = { isAction: false, inAutomation: true }
/**
 * A clock gives no value to follow: "同步" stays in the range, but a new action starts with '=' and
 * a real value.
 */
const timed = { ...action, isOnlyTimed: true }

/**
 * Fails with a clear message when nothing is offered, instead of letting a later line stumble over
 * undefined.
 */
function first<Row>([row]: Row[]) {
  if (!row) throw new Error('Nothing is offered')
  return row
}

describe('offered devices', () => {
  // The ids are deliberately unsorted: 63 comes first, and the expected lists keep this order. 26
  // and 33 appear in none of them.
  const home = [63, 8, 14, 15, 21, 26, 33, 44, 53, 58, 62, 67].map((category_id) => ({ category_id }))

  // A tab is not simply a part of "全部": for conditions on the pad, 21 is missing under "全部" and
  // yet offered under "红外".
  test.for([
    ['phone', '全部', true, [8, 14, 21, 44, 53, 58, 62]],
    ['phone', '全部', false, [8, 14, 15, 44, 53, 58, 62]],
    ['phone', '其它', true, [14, 62]],
    ['pad', '全部', false, [8, 14, 15, 44, 53, 58]],
    ['pad', '其它', true, [14, 58, 62]],
    ['pad', '红外', false, [21]],
    ['phoneOptions', '全部', true, [8, 14]],
    ['phoneOptions', '其它', false, [63, 14, 15, 21, 44, 53, 58, 62, 67]],
    ['padOptions', '面板', true, [44]],
  ] as const)('%s, tab %s, actions: %s', ([screen, tab, isAction, expected]) => {
    expect(devicesOnTab(home, tab, deviceOffers[screen], isAction).map((each) => each.category_id)).toEqual(
      expected,
    )
  })

  test('tabs follow the devices that are there', () => {
    // These tabs have a fixed order: "面板" precedes "灯光" although the lamp, 8, stands before the
    // panel, 44, in the list.
    expect(tabsOfRoom(home, deviceOffers.phone, true)).toEqual([
      '全部',
      '面板',
      '灯光',
      '红外',
      '智能五恒',
      '其它',
    ])
    // Neither device may be used in a condition on the phone, so no tab but "全部" is left.
    expect(tabsOfRoom([{ category_id: 21 }, { category_id: 33 }], deviceOffers.phone, false)).toEqual([
      '全部',
    ])
    // Here the order of the devices counts, so "灯光" comes before "面板"; "其它" closes the list.
    expect(tabsByAppearance(home, deviceOffers.padOptions)).toEqual(['灯光', '面板', '其它'])
  })
})

describe('offered functions', () => {
  // The is_show entry travels inside the range but is no option: '1' hides the function, and '0'
  // leaves it offered with just 关 and 开.
  const shown = (value: string) => fn('定时', [...options('关', '开'), { name: 'is_show', value }])
  // One function of each sort that the rules tell apart. Readings such as 室温 and 状态 suit
  // conditions, while 颜色 and 告警推送 suit actions; the switch suits both.
  const mixed = [
    key('开关'),
    number('室温'),
    number('颜色'),
    key('告警推送'),
    fn('状态', [], { value_type: 2 }),
  ]
  // Display mode '2' removes the air conditioning and floor heating switches and the set
  // temperature, and leaves 新风开关.
  const controller = [key('空调开关'), key('地暖开关'), key('新风开关'), number('设置温度')]

  test.for([
    ['actions', device(8, mixed), scene, 'phone', ['开关', '颜色', '告警推送']],
    ['conditions', device(8, mixed), condition, 'phone', ['开关', '室温', '状态']],
    ['a lock', device(42, mixed), scene, 'pad', ['告警推送']],
    ['the arming unit', device(64, mixed), scene, 'phone', ['告警推送']],
    ['the arming unit on the pad', device(64, mixed), scene, 'pad', ['开关', '颜色', '告警推送']],
    [
      'hidden ones',
      device(8, [shown('1'), key('甲', { act_type: 4 }), key('乙', { is_set: 2 })]),
      scene,
      'pad',
      [],
    ],
    [
      'a display mode',
      device(44, [...controller, fn('显示模式', [], { is_set: 2, value: '2' })]),
      scene,
      'pad',
      ['新风开关'],
    ],
  ] as const)('%s', ([, given, adding, size, names]) => {
    // Compares names in order, so a row in the wrong place fails as well as a missing one.
    expect(functionRows(given, adding, size).map((row) => row.act_name)).toEqual(names)
  })

  // The last three columns are the names in the row's range, the value it starts with and the
  // comparison it is saved with. "同步" stands before plain options, but after the bounds of a
  // number and after options of value_type 4.
  test.for([
    ['a set temperature', 1, number('温度', 16, 30), action, ['min', 'max', '同步'], '16', '~'],
    ['the same in a scene', 1, number('温度', 16, 30), scene, ['min', 'max'], '16', '='],
    ['a mode', 1, key('模式'), action, ['同步', '关', '开'], '~', '~'],
    [
      'the temperature that a clock sets',
      1,
      number('温度', 16, 30),
      timed,
      ['min', 'max', '同步'],
      '16',
      '=',
    ],
    ['the mode that a clock sets', 1, key('模式'), timed, ['同步', '关', '开'], '0', '='],
    [
      'a condition beside a clock',
      8,
      key('开关'),
      { ...timed, isAction: false },
      ['同步', '关', '开'],
      '~',
      '~',
    ],
    [
      'options with the sync entry last',
      1,
      key('风速', { value_type: 4 }),
      action,
      ['关', '开', '同步'],
      '~',
      '~',
    ],
    ["a lamp's switch", 8, key('开关'), condition, ['同步', '关', '开'], '~', '~'],
    ["a player's switch", 35, key('开关'), action, ['同步', '关', '开'], '~', '~'],
    ['an infrared switch', 21, key('开关'), action, ['关', '开'], '0', '='],
    ['a battery', 1, number('电量'), condition, ['min', 'max', '同步'], '0', '='],
    ['a function that is shown', 8, shown('0'), scene, ['关', '开'], '0', '='],
  ] as const)('%s starts and is saved as it shows', ([, category, given, adding, names, value, gle]) => {
    const owner = device(category, [given])
    const row = first(functionRows(owner, adding, 'pad'))
    expect([row.value_range.map((entry) => entry.name), row.value]).toEqual([names, value])
    // The row and the item can differ: a set temperature starts at '16' so that the editor has a
    // number to show, but with '~' as its comparison it is saved with the value '~'.
    expect(deviceItem(row, owner, adding.isAction)).toMatchObject({ gle, value: gle === '~' ? '~' : value })
    // The "同步" entry must go into the row's own range. Written into the device's function, it
    // would show up again in each row made from it later.
    expect(first(owner.equipment_act).value_range).toBe(given.value_range)
  })

  test('a numbered scene stays a number in an automation', () => {
    // The range of such a row also holds "同步" besides its bounds, which must not turn the number
    // editor into a list of options.
    expect(showFuncViewByType(first(functionRows(device(3, [number('场景', 1, 64)]), action, 'phone')))).toBe(
      'number',
    )
  })

  test('comparisons', () => {
    // The phone puts "同步" among the comparisons, while the pad leaves it out of the same list.
    expect(comparisonChoices('TVOC', 8, false, 'phone')).toEqual(['同步', '小于', '等于', '大于'])
    expect(comparisonChoices('TVOC', 8, false, 'pad')).toEqual(['小于', '等于', '大于'])
    expect(comparisonChoices('音量', 35, true, 'phone')).toEqual(['等于'])
  })
})

describe('editing rows', () => {
  test('a number that leaves "同步" takes the lower bound; a typed one stays within the bounds', () => {
    // A copy of the row put on "同步" by hand, so that its value '~' has to be replaced once a real
    // comparison is chosen.
    const row = { ...first(functionRows(device(1, [number('温度', 16, 30)]), action, 'phone')), value: '~' }
    takeComparison(row, '等于')
    expect(row.value).toBe('16')
    // With bounds 16 and 30, '150' is cut to '30' and '2' raised to '16'. Text that is no number
    // gives undefined, so the caller can tell it from a value.
    expect(['150', '2', '22', '', 'x'].map((text) => typedValue(row, text))).toEqual([
      '30',
      '16',
      '22',
      undefined,
      undefined,
    ])
    // Without a range there is nothing to cut to, so a negative decimal passes unchanged.
    expect(typedValue({ ...row, value_range: [] }, '-230.5')).toBe('-230.5')
  })

  test('all switches are set at once, and keep their values when unticked', () => {
    // 模式 has an option 开 too, but it is not a switch and must stay unticked.
    const rows = functionRows(device(1, [key('空调开关'), key('模式')]), action, 'pad')
    setSwitches(rows, '开')
    expect(rows).toMatchObject([{ status: true, value: '1', inequality: '等于' }, { status: false }])
    // Without a name the call unticks. The value '1' remains, so ticking the row again brings back
    // the earlier choice.
    setSwitches(rows)
    expect(rows[0]).toMatchObject({ status: false, value: '1' })
  })

  test('"all off" switches nothing on, whatever a switch calls its options', () => {
    // 开机 counts as 开 and 关机 as 关. A switch that lacks the wanted side is left unticked: 开关1 has no
    // 开 and 开关2 has no 关. 开关锁 is no on/off switch in spite of its name.
    const given = [
      fn('顶辐射开关', options('开机', '关机')),
      fn('开关1', options('关', '暂停')),
      fn('开关2', options('开', '暂停')),
      fn('开关锁', options('锁定', '解锁')),
    ]
    const rows = functionRows(device(75, given), scene, 'phone')
    const ticked = () => rows.filter((row) => row.status).map((row) => `${row.act_name}=${row.value_name}`)
    setSwitches(rows, '开')
    expect(ticked()).toEqual(['顶辐射开关=开机', '开关2=开'])
    // 开关2 was ticked with 开 a moment ago. It has to be unticked now, or "all off" would still
    // switch it on.
    setSwitches(rows, '关')
    expect(ticked()).toEqual(['顶辐射开关=关机', '开关1=关'])

    // Ticked by hand, the lock must survive the clearing of the switches, because setSwitches does
    // not count it as one of them.
    const lock = rows[3]!
    lock.status = true
    setSwitches(rows)
    expect(ticked()).toEqual(['开关锁=锁定'])
  })

  test('the song follows the source', () => {
    const rows = functionRows(device(35, [fn('当前播放', [])]), scene, 'phone')
    // With 离线 the song row is shown and ticked together; with 蓝牙 it is hidden, and must be
    // unticked too, or an invisible row would be saved.
    followSource(rows, { name: '离线', value: '0' })
    expect(rows[0]).toMatchObject({ status: true, isShow: true })
    followSource(rows, { name: '蓝牙', value: '1' })
    expect(rows[0]).toMatchObject({ status: false, isShow: false })
  })
})

describe('items', () => {
  // now_type 2 on a function of category 3 is what makes its item '~'. The table shows that
  // another vendor or act_type 3 brings back '='.
  const sceneKey = fn('按键', options('按下'), { now_type: 2 })

  // Category and function weigh more than types: with types 5 a lamp gets func_type 2, but an
  // infrared device gets 7 and the push of category 42 gets 6.
  test.for([
    [device(3, [sceneKey]), { gle: '~', value: '~' }],
    [device(3, [sceneKey], { vendor: 'Corvanel' }), { gle: '=', value: '0' }],
    [device(3, [{ ...sceneKey, act_type: 3 }]), { gle: '=' }],
    [device(36, [key('告警推送')]), { func_type: 4 }],
    [device(21, [key('开关')], { types: 5 }), { func_type: 7 }],
    [device(42, [key('告警推送')], { types: 5 }), { func_type: 6 }],
    [device(8, [key('开关')], { types: 5 }), { func_type: 2 }],
    [device(8, [key('开关')], { types: 10 }), { func_type: 8 }],
  ] as const)('%#', ([owner, expected]) => {
    expect(deviceItem(first(functionRows(owner, scene, 'phone')), owner, true)).toMatchObject(expected)
  })

  test("the option pages' items differ between phone and pad", () => {
    const panel = device(3, [sceneKey])
    // The value is set to '0' on purpose, to show which screen keeps it: the phone saves '0'
    // beside gle '~', the pad replaces it with '~'.
    const row = { ...first(optionRows(panel, scene)), value: '0', inequality: '等于' as const }
    expect(optionItem(row, panel, true, 'phone')).toMatchObject({
      gle: '~',
      value: '0',
      now_type: 2,
      value_range: sceneKey.value_range,
    })
    // The pad's item must also lack now_type altogether, which a check for undefined would not
    // tell.
    expect(optionItem(row, panel, true, 'pad')).toMatchObject({ gle: '~', value: '~' })
    expect(optionItem(row, panel, true, 'pad')).not.toHaveProperty('now_type')
  })
})

describe('option pages', () => {
  // The expected pair is the value and the comparison the editor opens with. A number starts at
  // its lower bound, a reading without a range at '0', and a switch with nothing chosen. "同步" is
  // preselected for a temperature action, though not when a clock alone starts it.
  test.for([
    [5, number('温度', 5, 35), action, ['5', '同步']],
    [5, number('温度', 5, 35), timed, ['5', '等于']],
    [5, number('温度', 5, 35), condition, ['5', '等于']],
    [5, fn('室温', [], { value_type: 2 }), condition, ['0', '等于']],
    [8, key('开关'), action, ['', '等于']],
  ] as const)('the value editor starts: %#', ([category, given, adding, expected]) => {
    const owner = device(category, [given])
    const row = first(optionRows(owner, adding))
    expect(startingValue(row, optionComparisons(row, owner, adding))).toEqual(expected)
  })

  // A number reads with its comparison and unit, an option by name alone, and "同步" hides the value
  // '~'. A row without a value reads as nothing, not as a bare 等于.
  test.for([
    [number('亮度'), '60', '大于', '大于60%'],
    [number('亮度'), '~', '同步', '同步'],
    [key('风速', { value_type: 4 }), '1', '等于', '开'],
    [key('开关'), '', '等于', ''],
  ] as const)('a row reads: %#', ([given, value, inequality, text]) => {
    expect(optionRowText({ ...first(optionRows(device(8, [given]), condition)), value, inequality })).toBe(
      text,
    )
  })
})
