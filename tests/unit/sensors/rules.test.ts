/*
 * Checks how sensor values become words, times, bounds and lit ticks. Each table gives raw values
 * as a server would send them, with ranges as JSON text, and the result to be shown. Phone and pad
 * have rules of their own for alarm names and ticks, and damaged or absent values must still give
 * a usable text.
 */
import { expect, test } from 'vitest'
import type { EquipmentAct } from '@/types/records'
import { readDevice } from '@/utils/deviceRecord'
import { alarmCard } from '@/utils/sensors/alarmCard'
import {
  alarmWindowText,
  minutesToWheels,
  readAlarmWindow,
  wheelsToMinutes,
} from '@/utils/sensors/alarmWindow'
import { alarmLine, fallRecord, settingBounds } from '@/utils/sensors/fallRadar'
import { boxReadings, litPadTicks, litPhoneTicks } from '@/utils/sensors/readings'
import { sensorKind } from '@/utils/sensors/sensorKinds'

const rangeOf = (entries: Record<string, string>) =>
  JSON.stringify(Object.entries(entries).map(([name, value]) => ({ name, value, show_name: name })))
/**
 * The cast allows a function with just the fields the rules read.
 */
const fn = (value: string, entries: Record<string, string>, act_name = '') =>
  ({ act_name, value, value_range: rangeOf(entries) }) as EquipmentAct

// The words depend on category, value and screen: category 9 reads differently on phone and pad,
// and its id may be text. Where no rule fits, as for value '7' or a broken range, the function's
// own label 红外 is shown.
test.for([
  [{ category_id: 9 }, 'phone', '检测有人'],
  [{ category_id: '9' }, 'pad', '检测有人通过'],
  [{ category_id: 11, value: '0' }, 'phone', '告警解除'],
  // Not every server labels its options and functions.
  [{ category_id: 12, value_range: '[{"name":"开","value":1}]' }, 'phone', '烟雾告警'],
  [{ category_id: 52, show_name: '' }, 'phone', '报警开关'],
  [{ category_id: 52 }, 'phone', '红外'],
  [{ category_id: 12, value: '7' }, 'phone', '红外'],
  [{ category_id: 12, value_range: '{' }, 'pad', '红外'],
  [{ category_id: 12, act_name: '防拆报警' }, 'pad', '红外'],
  [{ act_name: '电池电量' }, 'pad', '低电量告警'],
] as const)('the alarm %o reads on the %s as %s', ([info, size, words]) => {
  // info is spread last, so each row of the table replaces parts of one raised alarm.
  const alarm_info = { ...fn('1', { 开: '1', 关: '0' }, '报警开关'), show_name: '红外', ...info }
  expect(alarmCard({ alarm_info }, size).actionName).toBe(words)
})

test.for([
  // The mark, a record of alarm and of quiet, and the phone's card at the alarm and at its end.
  [9, '有人经过 感应到人 人已离开 检测有人 人已离开'],
  [10, '紧急呼叫 紧急呼叫 紧急呼叫 紧急呼叫 紧急呼叫'],
  [11, '燃气报警 燃气报警 设备正常 燃气告警 告警解除'],
  [12, '烟雾报警 烟雾报警 设备正常 烟雾告警 报警解除'],
  [13, '溢水报警 溢水报警 设备正常 溢水告警 报警解除'],
  [14, '阀门开启 阀门开启 阀门关闭 阀门开启 阀门关闭'],
  [16, '门磁分开 门磁开启 门磁关闭 门磁开启 门磁闭合'],
  [17, '声光报警 声光报警打开 声光报警关闭 声光报警 报警解除'],
] as const)('a sensor of category %i says %s', ([category_id, words]) => {
  // The record titles and the phone's card come from separate rules and may differ: category 16
  // reads 门磁关闭 in the record and 门磁闭合 on the card.
  const { alarmText, raisedTitle, quietTitle } = sensorKind(category_id)
  const card = (value: string) => {
    const alarm_info = { ...fn(value, { 开: '1', 关: '0' }, '报警开关'), category_id }
    return alarmCard({ alarm_info }, 'phone').actionName
  }
  expect([alarmText, raisedTitle, quietTitle, card('1'), card('0')].join(' ')).toBe(words)
})

test.for([
  ['0', { title: '解除跌倒', tone: 'success' }],
  ['1', { title: '跌倒告警', tone: 'danger' }],
  ['2', { title: '跌倒关闭' }],
] as const)('a fall record of value %s is %o', ([value, record]) => {
  expect(fallRecord(value)).toEqual(record)
})

// Hour 12 belongs to both halves as their last hour: 720 is 上午 12 and 1440 is 下午 12, so the wheels
// reach 24:59, minute 1499.
test.for([
  [0, '上午 00 00'],
  [60, '上午 01 00'],
  [720, '上午 12 00'],
  [780, '下午 01 00'],
  [1440, '下午 12 00'],
  [1499, '下午 12 59'],
] as const)('minute %i stands on the wheels as %s', ([minutes, wheels]) => {
  expect(minutesToWheels(minutes).join(' ')).toBe(wheels)
  // Back through the wheels the same minute has to come out, or opening and closing the picker
  // would move the time.
  expect(wheelsToMinutes(wheels.split(' '))).toBe(minutes)
})

test('the afternoon hour "00" is hour 24', () => {
  // 1445 is 24 hours and 5 minutes. The same minute can also stand on the wheels as 下午 12 05, so
  // two positions mean one time.
  expect(wheelsToMinutes(['下午', '00', '05'])).toBe(1445)
})

// Times are minutes of the day, so 61 reads 01:01. Weekdays may be numbers or text, with 7 as
// Sunday, and go before the date, which shows when no day is set. Unreadable parts are left out
// and only the separator remains.
test.for<[Record<string, string>, string]>([
  [{ time: '[60,1440]', weekly: '[1,2,3,4,5,6,7]' }, '01:00-24:00, 每天'],
  [{ time: '[0,61]', weekly: '[7,"1"]', date: '2024-05-06' }, '00:00-01:01, 周日、周一'],
  [{ time: '[0,0]', weekly: '[]', date: '2024-05-06' }, '00:00-00:00, 2024年05月06日'],
  [{ time: '[', weekly: '[9]', date: 'x' }, ', '],
])('the window %o reads "%s"', ([entries, text]) => {
  expect(alarmWindowText(readAlarmWindow(fn('', entries)))).toBe(text)
})

// A fall, '1', outranks the stay. A fall value that its range does not know, such as '2', leaves
// the word to the stay. 解除 gives way to 驻留过久 but not to 无驻留.
test.for([
  ['2', '0', '当前无告警状态', false],
  ['2', '1', '无驻留', false],
  ['2', '2', '驻留过久', true],
  ['1', '1', '跌倒', true],
  ['1', '2', '跌倒', true],
  ['0', '1', '解除', false],
  ['0', '2', '驻留过久', true],
  ['', '2', '驻留过久', true],
  ['', '', '当前无告警状态', false],
] as const)('fall %s and stay %s read %s', ([fall, stay, text, isAlarm]) => {
  const line = alarmLine(fn(fall, { 解除: '0', 跌倒: '1' }), fn(stay, { 无驻留: '1', 驻留过久: '2' }))
  expect(line).toEqual({ text, isAlarm })
})

test.for([true, false])('what an air box does not measure is no 0 (rounded: %s)', (rounded) => {
  // The box reports CO2 alone: its real 0 stays '0', while the reading after it has no function
  // and shows '--'.
  const box = readDevice({ equipment_act: [{ act_name: 'CO2', value: '0' }] })
  expect(boxReadings(box, { rounded })[0]?.map(({ value }) => value)).toEqual(['0', '--'])
})

test('hiding the sensitivity does not change its bounds', () => {
  // The range carries is_show beside the levels. Taken for a level, its '1' would be mixed into
  // the bounds whenever the setting is hidden or shown.
  expect(settingBounds(fn('2', { 低: '1', 高: '5', is_show: '1' }, '灵敏度'))).toEqual({ min: 1, max: 5 })
})

// The rows fit one tick per degree on the phone and one per 1.5 degrees on the pad, with the first
// at -20: 25 is 45 degrees above it, giving 46 and 31. The scales stop at 70 and 61, and no
// reading lights nothing.
test.for([
  ['23.5', 44, 30],
  ['25', 46, 31],
  ['-20', 1, 1],
  ['-21', 0, 0],
  ['70', 70, 61],
  ['', 0, 0],
] as const)('"%s" degrees light %i ticks on the phone and %i on the pad', ([degrees, phone, pad]) => {
  expect([litPhoneTicks(degrees), litPadTicks(degrees)]).toEqual([phone, pad])
})
