/*
 * Checks how a function is found in a device record and how its value_range is read. Bounds and
 * options share that one list, which comes as an array or as JSON text. Damaged input must lead to
 * undefined or an empty list, not to an exception.
 */
import { expect, test } from 'vitest'
import { boundsOf, CONTROL, currentOption, findFunction, optionsOf, SETTING } from '@/utils/deviceFunctions'
import { readDevice } from '@/utils/deviceRecord'
import { sent } from './records'

const between = (min: unknown, max: unknown) => [
  { name: 'min', value: min },
  { name: 'max', value: max },
]

test('a function is found by its name, among the controls or the settings', () => {
  // Both functions have the same name and the setting stands first, so a search without a kind
  // finds the setting. Its is_set is text here and must still be recognised.
  const lamp = readDevice(sent.device(8, [sent.power('setting', { is_set: '2' }), sent.power('control')]))
  const found = [undefined, CONTROL, SETTING].map((isSet) => findFunction(lamp, '开关', isSet)?.value)
  expect(found).toEqual(['setting', 'control', 'setting'])
  expect(findFunction(lamp, '亮度')).toBeUndefined()
})

// Bounds need two numbers with min below max, so 5 to 5 is no range. An empty string must not pass
// as 0, which is what Number would make of it.
test.each([
  [between(16, '30'), { min: 16, max: 30 }],
  [JSON.stringify(between('-9', 0)), { min: -9, max: 0 }],
  [between(5, 5), undefined],
  [between(9, 1), undefined],
  [between('', 9), undefined],
  ['[{"name":', undefined],
  ['{"min":1}', undefined],
  [null, undefined],
])('the range %j has the bounds %j', (value_range, bounds) => {
  expect(boundsOf({ value_range })).toEqual(bounds)
})

test.each([
  ['0', '关'],
  [1, '开'],
  ['', undefined],
  ['100', undefined],
  [undefined, undefined],
])('the value %j is the option %s, never a bound', (value, name) => {
  // The bounds 0 and 100 stand beside the options. The value 0 must give "关" and not min, and 100
  // must give no option. Numbers and their texts count as equal.
  const value_range = [...between(0, 100), null, { name: '关', value: 0 }, { name: '开', value: '1' }]
  expect(optionsOf({ value_range })).toHaveLength(2)
  expect(currentOption({ value_range, value })?.name).toBe(name)
})

test('the current option is one of the options, so that a screen can mark it', () => {
  const range = [...between(0, 100), { name: '关', value: 0 }, { name: '开', value: '1' }]
  for (const value_range of [range, JSON.stringify(range)]) {
    const fn = { value_range, value: '1' }
    // This compares identity. If each call parsed the JSON text anew, the options would look alike
    // but none would be the current one.
    expect(optionsOf(fn).map((option) => option === currentOption(fn))).toEqual([false, true])
  }
})

test('a damaged record is made fit to draw', () => {
  const damaged = {
    equipment_name: null,
    category_id: '7',
    equipment_groups: '1,,x,2',
    equipment_act: [null, { value: 0 }],
  }
  // Empty group entries and null functions are dropped, and a value of 0 becomes the text "0".
  expect(readDevice(damaged)).toMatchObject({
    ...{ equipment_name: '', model: '', category_id: 7, equipment_groups: ['1', 'x', '2'] },
    equipment_act: [{ act_name: '', value: '0' }],
  })
  expect(readDevice('x').equipment_act).toEqual([])
})
