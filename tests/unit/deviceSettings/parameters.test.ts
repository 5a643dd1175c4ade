/*
 * Compares phone and pad on three questions about a device's parameters: what a tap opens, what
 * the row says and which functions are listed. The helpers write functions with ranges as JSON
 * text, and deviceWith passes them through readDevice, so the rules under test get parsed records.
 * Table rows give the category, what was sent, and the results for phone and pad in that order.
 */
import { expect, test } from 'vitest'
import type { EquipmentAct } from '@/types/records'
import { readDevice } from '@/utils/deviceRecord'
import { padEditor, phoneEditor, type ParameterEditor } from '@/utils/deviceSettings/parameterEditors'
import {
  padParameters,
  padParameterText,
  phoneParameters,
  phoneParameterText,
} from '@/utils/deviceSettings/parameterRows'

/**
 * Turns { 无: 0, 有: 1 } into the JSON list of named values that a function carries as its range.
 */
const entries = (values: Record<string, number>) =>
  JSON.stringify(Object.entries(values).map(([name, value]) => ({ name, value, show_name: name })))
const options = (act_name: string, more = {}) => ({
  ...{ act_name, is_set: 2, value: '1', value_type: 0, value_range: entries({ 无: 0, 有: 1 }) },
  ...more,
})
/**
 * A numeric function has value_type 1 and a range with the entries min and max. The default value
 * is empty, which stands for a function without a current value.
 */
const numbers = (act_name: string, min: number, max: number, value = '') =>
  options(act_name, { value, value_type: 1, value_range: entries({ min, max }) })

/**
 * Returns the device with its first function as a pair, ready to be spread into the editor and
 * text functions.
 */
function deviceWith(category_id: number, ...equipment_act: object[]) {
  const device = readDevice({ category_id, equipment_act })
  return [device, device.equipment_act[0] as EquipmentAct] as const
}

/**
 * Reduces an editor to one comparable string: "2 direct" is a sheet with two choices that writes
 * by "direct", and an absent editor gives "nothing".
 */
function brief(editor: ParameterEditor | undefined) {
  if (editor?.kind === 'sheet') return `${editor.choices.length} ${editor.write}`
  if (editor?.kind === 'number')
    return editor.options ? `list ${editor.options}` : `stepper at ${editor.start}`
  return editor?.kind ?? 'nothing'
}

// Numeric bounds are inclusive: 1 to 9 gives nine choices and 0 to 4 gives five. From 1 to 20 the
// phone still shows a sheet, while the pad steps from the current 7. Without a value a stepper
// starts at the minimum, as with 10 to 30. Reversed bounds and a range that is not valid JSON open
// nothing.
test.for([
  [8, options('模式'), '2 direct', '2 direct'],
  [8, options('模式', { value_type: 2 }), 'nothing', '2 setting'],
  [8, options('模式', { value_type: 3 }), '2 setting', '2 setting'],
  [8, options('模式', { value_type: 7 }), '2 alarmPush', '2 setting'],
  [8, options('告警推送'), '2 alarmPush', '2 direct'],
  [8, options('复位', { value_range: entries({ 复位: 1 }) }), 'single', 'single'],
  [8, options('损坏', { value_range: '{' }), 'nothing', 'nothing'],
  [8, numbers('延时', 9, 1), 'nothing', 'nothing'],
  [8, numbers('延时', 1, 9), '9 direct', '9 direct'],
  [8, numbers('延时', 1, 20, '7'), '20 direct', 'stepper at 7'],
  [8, numbers('延时', 10, 30), 'stepper at 10', 'stepper at 10'],
  [8, numbers('最佳位置', 0, 4), '5 setting', '5 setting'],
  [8, numbers('报警时长', 0, 90, '30'), 'stepper at 30', 'list 0,10,20,30,40,50,60,70,80,90'],
  [8, numbers('报警时长', 1, 300), 'stepper at 1', 'stepper at 1'],
  [3, numbers('信道', 11, 14), '4 setting', '4 direct'],
  [3, options('按键一', { act_type: 3 }), 'keyType', '2 direct'],
  [3, options('背光'), '2 direct', '2 direct'],
  [20, options('空调'), '2 direct', '2 direct'],
  [34, options('有无限位'), 'nothing', 'nothing'],
  [42, options('动态密钥', { value_range: '[]' }), 'lockKey', 'lockKey'],
  [44, options('显示模式'), '2 direct', '2 direct'],
  [44, options('地暖'), '2 controllerOption', '2 controllerOption'],
] as const)('category %s, case %#: what a tap opens', ([category, sent, onPhone, onPad]) => {
  const row = deviceWith(category, sent)
  expect([brief(phoneEditor(...row)), brief(padEditor(...row))]).toEqual([onPhone, onPad])
})

// A value that matches no entry, such as 5 among 0 and 1, leaves the row empty, while a number
// without a value shows its minimum, 3. For 按键一 the phone names the key type, but the pad looks up
// the value 1 in the range and says 有.
test.for([
  [8, options('模式'), '有', '有'],
  [8, options('模式', { value: '5' }), '', ''],
  [8, options('序列号', { value: 'A7', value_type: 2 }), 'A7', ''],
  [8, numbers('延时', 3, 9), '3', '3'],
  [3, numbers('信道', 11, 26, '15'), '15', '15'],
  [3, options('按键一', { act_type: 3, now_type: 1 }), '普通开关', '有'],
  [3, options('背光', { act_type: 1, now_type: 2 }), '有', '有'],
  [20, options('空调', { value: '0' }), '隐藏', '无'],
  [42, options('动态密钥', { value: 'a'.repeat(36), value_type: 2 }), '开', '开'],
] as const)('category %s, case %#: what the row says', ([category, sent, onPhone, onPad]) => {
  const row = deviceWith(category, sent)
  expect([phoneParameterText(...row), padParameterText(...row)]).toEqual([onPhone, onPad])
})

// In category 8 the sizes differ: the phone leaves out b for its value_type 6, and the pad leaves
// out c, whose is_set is 1. In category 32 the row 行程长度 appears only while 有无行程 is not '0'.
test.for([
  [
    8,
    [
      options('a', { act_type: 3 }),
      options('b', { value_type: 6 }),
      options('c', { is_set: 1, act_type: 3 }),
    ],
    'a,c',
    'a,b',
  ],
  [32, [options('有无行程', { value: '0' }), options('行程长度')], '有无行程', '有无行程'],
  [32, [options('有无行程'), options('行程长度')], '有无行程,行程长度', '有无行程,行程长度'],
  [45, [options('a')], '', ''],
  [62, [options('a')], '', 'a'],
] as const)('category %s, case %#: which functions are listed', ([category, sent, onPhone, onPad]) => {
  const [device] = deviceWith(category, ...sent)
  const names = (rows: EquipmentAct[]) => rows.map((fn) => fn.act_name).join()
  expect([names(phoneParameters(device)), names(padParameters(device))]).toEqual([onPhone, onPad])
})
