/*
 * Checks what a device card on the home page offers: its switch, the strip of further controls,
 * the steps of temperature and wind, slider levels and the text of readings. The functions under
 * test derive all this from a device or from one function and its value, so the cases are plain
 * tables.
 */
import { expect, test } from 'vitest'
import type { EquipmentAct } from '@/types/records'
import { readDevice } from '@/utils/deviceRecord'
import { cardControls, levelOf, readingText, temperatureSteps, windSteps } from '@/utils/home/cardControls'

/**
 * With the default value_type 1 the range gives numeric bounds; the wind test passes 0 to make it
 * a list of choices.
 */
const fn = (act_name: string, value: string, range: Record<string, number> = {}, value_type = 1) => {
  const value_range = JSON.stringify(Object.entries(range).map(([name, value]) => ({ name, value })))
  return { act_name, value, value_type, value_range } as EquipmentAct
}

// The result depends on the category as well as the functions: 开关 alone gives category 8 a switch
// but category 21 none. Each case names the switch first, then the kind of strip.
test.for([
  [8, '开关', 'only switch', undefined],
  [31, '开关 色温 亮度', 'switch', 'slider'],
  [31, '开关 色温', 'switch', undefined],
  [7, '位置', 'none', 'slider'],
  [21, '开关', 'none', undefined],
  [17, '音量 电量', 'only switch', undefined],
  [64, '告警推送', 'only switch', undefined],
  [35, '开关 切换', 'none', 'music'],
  [15, '湿度', 'none', undefined],
  [39, '跌倒开关', 'none', 'keys'],
  [43, '空调开关 地暖开关', 'none', 'keys'],
  [44, '总开关 空调开关', 'only switch', undefined],
  [45, '开关 灵敏度', 'none', undefined],
] as const)('category %i with %s: %s, %s', ([category_id, names, power, kind]) => {
  const equipment_act = names.split(' ').map((act_name) => ({ act_name, is_set: 1 }))
  const { hasSwitch, isOnlySwitch, strip } = cardControls(readDevice({ category_id, equipment_act }))
  expect([hasSwitch ? (isOnlySwitch ? 'only switch' : 'switch') : 'none', strip?.kind]).toEqual([power, kind])
})

// Steps go to whole degrees, so 26.5 leads to 25 or 27. A value of 35 is first cut to the maximum
// of 30, and at a bound the step beyond it is missing.
test.for([
  ['26.5', { text: '26.5℃', down: '25', up: '27' }],
  ['35', { text: '30℃', down: '29' }],
  ['16', { text: '16℃', up: '17' }],
  ['', { text: '℃' }],
] as const)('a set temperature of "%s"', ([value, steps]) => {
  expect(temperatureSteps(fn('温度', value, { min: 16, max: 30 }), value)).toEqual(steps)
})

test('a wind speed that matches no entry stands at the first', () => {
  const wind = fn('风速', '9', { 低: 0, 中: 1, 高: 2 }, 0)
  // No entry has the value 9, so the text is that of the first entry, and up leads to the second.
  expect(windSteps(wind, '9')).toEqual({ text: '低', up: '1' })
  expect(windSteps(wind, '1')).toEqual({ text: '中', down: '0', up: '2' })
})

test('a slider keeps within its bounds, which only a numeric function has', () => {
  expect(levelOf(fn('亮度', '300', { min: 1, max: 254 }), '300')).toEqual({ min: 1, max: 254, level: 254 })
  // With value_type 0 the range does not count as bounds, so the slider falls back to 0 to 100 and
  // stands at 0 despite the value 40.
  expect(levelOf(fn('亮度', '40', { min: 1, max: 254 }, 0), '40')).toEqual({ min: 0, max: 100, level: 0 })
})

// Decimals depend on the function: one for 湿度, two for 甲醛, none added for CO2. Empty or
// non-numeric values read as dashes, and the unit stays.
test.for([
  ['湿度', '45', '45.0%'],
  ['室温', '', '--℃'],
  ['室温', 'abc', '--℃'],
  ['甲醛', '0.1', '0.10'],
  ['甲醛', '', '--'],
  ['CO2', '415', '415'],
  ['CO2', '', '--'],
] as const)('%s of "%s" reads %s', ([name, value, text]) => {
  expect(readingText(fn(name, value))).toBe(text)
})
