/*
 * Checks that a stored record survives being opened and saved, and that the save body is built and
 * merged correctly. Records pass as JSON through parseSceneDetailData, settleItems and
 * sceneSaveBody, once as the scene editors do it and once as the timer task does. The tables hold
 * one item for each form a server may store, and expectToSurvive sends each through the editors
 * repeatedly. The later tests cover addressing, delays, joining two phones' changes, copies and
 * damaged input.
 */
import { describe, expect, test } from 'vitest'
import type { SceneFuncItem } from '@/types/scenes'
import { rangeOf } from '@/utils/deviceFunctions'
import { newDraft, type SceneDraft } from '@/utils/scenes/autoSceneStore'
import { isItem } from '@/utils/scenes/entries'
import { settleItems } from '@/utils/scenes/itemEdits'
import { isSyncEntry } from '@/utils/scenes/itemValues'
import { parseSceneDetailData } from '@/utils/scenes/loadScene'
import { valueText } from '@/utils/scenes/rowTexts'
import { changedParts, savesAsNew, sceneSaveBody, taskTimers, withOthersWork } from '@/utils/scenes/saveScene'
import { bounds, item, numberItem, options } from './items'

type Body = ReturnType<typeof sceneSaveBody>

/**
 * Builds nested objects anew at each call, so a test may push timers into its record or assign
 * fields. Times run past midnight here, as in '24:30' and '30:30', and have to come back in that
 * form.
 */
const record = (fields: Partial<Body>): Body => ({
  gateway_id: 3,
  groups_func_id: 40,
  groups_func_name: '回家',
  info: {
    logic: 'and',
    timer: [{ timerType: '定时', time: '24:30', weekly: [1, 5], date: '' }],
    timerange: { time: ['22:00', '30:30'], weekly: [6, 7] },
  },
  ref_num: '1/2/3',
  room_id: 2,
  room_name: '客厅',
  types: 2,
  value: 0,
  condition: [],
  execute: [],
  ...fields,
})

/**
 * Stands in for the request: the copy keeps parsing from changing the test's record, and keys
 * whose value is undefined disappear.
 */
const overTheWire = (body: Body): Body => JSON.parse(JSON.stringify(body))
/**
 * Delay entries share the executes list with items, so they are filtered out first.
 */
const itemsOf = (draft: SceneDraft) => [...draft.conditions, ...draft.executes].filter(isItem)

/** What the scene editors of phone and pad do to a record that nobody touches. */
function throughEditor(stored: Body) {
  const draft = parseSceneDetailData(overTheWire(stored))
  settleItems(draft)
  return overTheWire(sceneSaveBody(draft, draft.groups_func_name))
}

/**
 * This path keeps a value that is no longer among the options, and passes its own list of timers
 * to the save body.
 */
function throughTimerTask(stored: Body) {
  const draft = parseSceneDetailData(overTheWire(stored))
  settleItems(draft, { keepsStaleOptions: true })
  return overTheWire(sceneSaveBody(draft, draft.groups_func_name, taskTimers(draft)))
}

/** A range may travel as text or list and be offered "同步"; a timer may go without its mark. */
function meaning(body: Body) {
  // Ranges are parsed to lists and lose "同步" before the comparison, so text and list forms of one
  // range count as equal.
  const plain = (item: SceneFuncItem) => ({
    ...item,
    value_range: rangeOf(item).filter((entry) => !isSyncEntry(entry)),
  })
  // toEqual treats an undefined key like an absent one, so timers with and without the mark
  // compare as equal.
  const timer = body.info.timer.map((timer) => ({ ...timer, timerType: undefined }))
  return {
    ...body,
    info: { ...body.info, timer },
    condition: body.condition.map(plain),
    execute: body.execute.map(plain),
  }
}

const sync = { gle: '~', value: '~' }
/**
 * Infrared actions hold their number as hexadecimal text, which the next constant and its rows in
 * the table depend on.
 */
const infrared = { category_id: 21, func_type: 7 }
/**
 * The stored number is the distance from the lower bound 16: '0a' is 10 and reads 26℃, and '10' is
 * 16 and reads 32℃, the upper bound.
 */
const temperature = { ...infrared, num: '0102', value_range: bounds(16, 32) }
/**
 * An empty range offers nothing to check the value '26' against, so settling must leave it alone.
 */
const rangeless = { act_name: '室温', value: '26', value_type: 4, value_range: [], category_id: 1 }
const reference = { act_name: '', num: '0', value_type: 2, value_range: '', category_id: 0 }

// The kind of item, what its row reads in an automation, and the item as the server holds it.
const actions: [string, string, SceneFuncItem][] = [
  ['a switch', '开', item()],
  [
    'a switch whose range is text',
    '关',
    item({ value: '0', value_range: JSON.stringify(options('关', '开')) }),
  ],
  ['a switch on sync', '同步', item(sync)],
  [
    'an option whose values are numbers',
    '开',
    item({
      value_range: [
        { name: '关', value: 0 },
        { name: '开', value: 1 },
      ],
    }),
  ],
  ['a mode on sync', '同步', item({ ...sync, act_name: '模式', category_id: 1 })],
  [
    'options of the open type',
    '中',
    item({ act_name: '风速', value_type: 4, value_range: options('低', '中') }),
  ],
  ['a number of the open type', '26', numberItem('温度', '26', { value_type: 4 })],
  ['a number', '60%', numberItem('亮度', '60')],
  ['a number with decimals', '0.08mg/m3', numberItem('甲醛', '0.08')],
  ['a number on sync', '同步', numberItem('温度', '~', { ...sync, category_id: 1 })],
  ['a number whose range is only bounds', '5', item({ value: '5', value_range: bounds(0, 9) })],
  ['a free value of a device that can sync', '26', item({ ...rangeless, value_type: 0 })],
  ['a colour', '6619135', numberItem('颜色', '6619135', { category_id: 53, value_type: 0 })],
  ['a song without a list', '晴天', item({ act_name: '当前播放', value: '晴天', value_range: [] })],
  ['an alarm push', '开', item({ act_name: '告警推送', func_type: 6, value_type: 1 })],
  ['an infrared temperature', '26℃', numberItem('温度', '0a', temperature)],
  ['the highest infrared temperature', '32℃', numberItem('温度', '10', temperature)],
  ['an infrared temperature on sync', '同步', numberItem('温度', '~', { ...temperature, ...sync })],
  ['an infrared option', '开', item({ ...infrared, value: '01' })],
  ['a wide infrared number', '256', numberItem('频道', '100', { ...infrared, category_id: 22 })],
  [
    'a learned button',
    '静音',
    item({ ...infrared, act_name: '静音', value: '~', value_range: [{ name: '静音', value: '~' }] }),
  ],
  ['a scene', '1', item({ ...reference, func_type: 3 })],
  ['an automation switched off', '0', item({ ...reference, func_type: 5, value: '0' })],
  ['a removed device', '开', item({ is_del: 0 })],
  ['the shortest delay', '开', item({ timer: 1 })],
  ['the longest delay of the pad', '开', item({ timer: 215_999 })],
  ['a field that the app does not know', '开', { ...item(), ...{ subid: 9 } }],
]

/**
 * An infrared condition holds the plain '26', where an action with the same range would hold '0a'.
 * Converting it on load or save would change the threshold.
 */
const conditions: [string, SceneFuncItem][] = [
  ['a comparison', numberItem('湿度', '60', { gle: '>', category_id: 18 })],
  ['a switch on sync', item(sync)],
  ['a reading without a range, of a device that can sync', item({ ...rangeless, gle: '>' })],
  ['an infrared condition, which is never converted', numberItem('温度', '26', temperature)],
]

function expectToSurvive(stored: Body, editors: (typeof throughEditor)[]) {
  // Each save is the input of the next, so small changes that add up are caught. With two editors
  // there are six saves after the stored record, in alternating order.
  const saves = [stored]
  for (const editor of [...editors, ...editors, ...editors]) saves.push(editor(saves.at(-1)!))
  // Compares by meaning with the stored record, not with the previous save, so that a slow drift
  // cannot pass.
  for (const saved of saves) expect(meaning(saved)).toEqual(meaning(stored))
  // Nothing grows either: no further "同步" entry, no further quotes.
  expect(saves.at(-1)).toEqual(saves[editors.length])
}

describe('opening a record and saving it unchanged changes nothing in its meaning', () => {
  test.each(actions)('action: %s', (_, reads, action) => {
    const automation = record({ execute: [action] })
    expectToSurvive(automation, [throughEditor, throughTimerTask])
    // Checks the text as well: an item could return unchanged and still be misread on screen, such
    // as '0a' shown raw instead of 26℃.
    expect(valueText(itemsOf(parseSceneDetailData(automation))[0]!, 'phoneRow')).toBe(reads)
    // Only automations know "同步".
    if (action.gle === '~') return
    // The same action again in a plain scene, types 1 and without timers, through the scene editor
    // alone.
    expectToSurvive(record({ types: 1, info: { ...automation.info, timer: [] }, execute: [action] }), [
      throughEditor,
    ])
  })

  test.each(conditions)('condition: %s', (_, condition) => {
    // is_condition 0 marks the item as a condition; an ordinary switch serves as the action.
    const stored = record({ condition: [{ ...condition, is_condition: 0 }], execute: [item()] })
    expectToSurvive(stored, [throughEditor, throughTimerTask])
  })

  test('timers keep their dates and only change places', () => {
    // A dated timer has no weekdays, while the one from record has weekdays and no date.
    const once = { timerType: '定时' as const, time: '08:00', weekly: [], date: '2026年03月05日' }
    const stored = record({})
    stored.info.timer.push(once)
    // The editor puts the dated timer before the weekly one. The list is copied first because
    // reverse works in place and would change the stored record.
    expect(throughEditor(stored).info.timer).toEqual([...stored.info.timer].reverse())
    // A second pass swaps the two back, so nothing is lost or doubled.
    expect(throughEditor(throughEditor(stored))).toEqual(stored)
    // The timer task leaves the order alone, so here the timers have to match place by place.
    expect(meaning(throughTimerTask(stored))).toEqual(meaning(stored))
  })

  test('what a newer server adds to the rules of an automation is kept', () => {
    const stored = record({})
    // Unknown fields are placed at three levels, in info, in a timer and in the period, because
    // each is rebuilt separately on saving.
    Object.assign(stored.info, { holidays: 'skip' })
    Object.assign(stored.info.timer[0]!, { offset: 5 })
    Object.assign(stored.info.timerange, { season: 'winter' })
    expectToSurvive(stored, [throughEditor, throughTimerTask])
  })

  test('a period without fields is the whole week, not a week without days', () => {
    const stored = record({})
    // An empty period has to take the defaults of a new draft; read as a period with no days, the
    // automation would not run on any.
    Object.assign(stored.info, { timerange: {} })
    expect(throughEditor(stored).info.timerange).toEqual(newDraft().timerange)
  })

  test('but for a value that is none of its options, which takes the first', () => {
    // The options are '0' and '1', so '9' fits neither. The scene editor falls back to '0', while
    // keepsStaleOptions lets the timer task return '9' untouched.
    const stale = record({ execute: [item({ value: '9' })] })
    expect(throughEditor(stale).execute[0]?.value).toBe('0')
    expect(throughTimerTask(stale).execute[0]?.value).toBe('9')
  })
})

describe('the save body', () => {
  test('a new record is addressed by its first action with a gateway, if there is one', () => {
    // Gateway 0 counts as none, so the second action supplies both gateway_id and ref_num. Each
    // item begins with sort 0 and is numbered anew by its place.
    const draft = {
      ...newDraft(),
      executes: [item({ gateway_id: 0 }), item({ gateway_id: 5, ref_num: 'B2' })],
    }
    expect(sceneSaveBody(draft, '新')).toMatchObject({
      gateway_id: 5,
      ref_num: 'B2',
      execute: [{ sort: 0 }, { sort: 1 }],
    })
    // Without the second action no gateway is left, and the key must be missing from the request,
    // not sent as 0.
    draft.executes.pop()
    expect(Object.keys(overTheWire(sceneSaveBody(draft, '新')))).not.toContain('gateway_id')
  })

  test('a delay entry goes into the next action, and into nothing at the end', () => {
    const pause = { timerType: '延时' as const, hour: '00', minutes: '01', second: '30' }
    // Delays are sent in tenths of a second: 1 minute 30 is 900, and the 5 that the next action
    // already has makes 905. The last pause has no action after it and is dropped.
    const draft = { ...newDraft(), executes: [item(), pause, item({ timer: 5 }), item(), pause] }
    // sort counts actions alone, so the pause leaves no gap between 0 and 1.
    const sent = sceneSaveBody(draft, '新').execute.map(({ sort, timer }) => [sort, timer])
    expect(sent).toEqual([
      [0, 0],
      [1, 905],
      [2, 0],
    ])
  })

  test('what two phones have changed of one record is joined, down to single items', () => {
    // The position in the list becomes sort, so the expected result also checks that joined items
    // are renumbered.
    const actions = (...list: [id: number, value: string][]) =>
      list.map(([id, value], sort) => item({ id, value, sort }))
    const before = record({ execute: actions([1, 'a'], [2, 'b'], [3, 'c'], [4, 'd']) })
    // This phone moved 2 to the front, changed 1, added an item with id 0 and removed 4.
    const own = { ...before, execute: actions([2, 'b'], [1, 'own'], [0, 'new'], [3, 'c']) }
    own.info = { ...before.info, logic: 'or' }
    // The other phone renamed the record, changed 2, removed 3 and added 9.
    const newest = {
      ...before,
      groups_func_name: '到家',
      execute: actions([1, 'a'], [2, 'theirs'], [4, 'd'], [9, 'e']),
    }
    newest.info = { ...before.info, timerange: { time: ['08:00', '09:00'], weekly: [1] } }

    // The changes are measured against the record as it was loaded, which is how an own edit is
    // told from one that came from elsewhere.
    const changed = new Set(changedParts(own, before))
    const joint = withOthersWork(own, changed, newest, before)
    // Both removals hold, each changed value wins over the untouched one, and the own order leads
    // with the foreign addition 9 at the end.
    expect(joint.execute).toEqual(actions([2, 'theirs'], [1, 'own'], [0, 'new'], [9, 'e']))
    // info is joined field by field: the own logic 'or' stands beside the other phone's period.
    expect([joint.groups_func_name, joint.info]).toEqual(['到家', { ...newest.info, logic: 'or' }])

    // Only a clock has started it so far, and both phones give it a sensor.
    const [ours, theirs] = [item({ id: 0, num: '7' }), item({ id: 12, num: '8' })]
    // The earlier record has no condition at all, so both sensors are additions, and neither may
    // replace the other.
    const sensing = { ...before, condition: [ours] }
    const both = withOthersWork(
      sensing,
      new Set(changedParts(sensing, before)),
      { ...before, condition: [theirs] },
      before,
    )
    expect(both.condition).toMatchObject([{ num: '7' }, { num: '8' }])

    // By a server that gives new ids at every save, or counts its items: here the first of two has gone.
    const counted = [item({ id: 1, num: '0109', value: 'b' })]
    // Ids then no longer tell which item is which, as id 1 comes back with another num. Joining by
    // them would mix or double items, so the own list is sent whole.
    for (const execute of [actions([11, 'a'], [12, 'b']), counted])
      expect(withOthersWork(own, changed, { ...newest, execute }, before).execute).toEqual(own.execute)
  })

  test('only a scene is copied, under the ids of its source', () => {
    // A copy is saved as new but still carries the id and address of its source. An automation
    // loaded with asCopy stays an ordinary edit.
    const copy = parseSceneDetailData(record({ types: 1 }), { asCopy: true })
    expect(savesAsNew(copy)).toBe(true)
    expect(sceneSaveBody(copy, '复制的回家')).toMatchObject({ groups_func_id: 40, ref_num: '1/2/3' })
    expect(savesAsNew(parseSceneDetailData(record({}), { asCopy: true }))).toBe(false)
  })

  // Covers no record, no fields, a wrong type, and wrong types inside, down to a range that is
  // broken JSON. Nothing is asked of the result except that loading and saving do not throw.
  test.each([
    null,
    {},
    'text',
    { types: 2, info: 7, condition: [null, {}], execute: [{ value_range: '{' }] },
  ])('the damaged detail %j can still be opened', (detail) =>
    expect(() => throughEditor(detail as unknown as Body)).not.toThrow(),
  )
})
