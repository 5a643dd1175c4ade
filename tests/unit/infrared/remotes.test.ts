/*
 * Checks the data behind the infrared remotes: the rows saved for each appliance, the state read
 * from saved air conditioner values, the values of scene actions, free slots and filtered names.
 * Key numbers are compared as whole sequences, so moving a key fails as surely as renumbering it.
 * Temperatures are saved as hexadecimal steps above 16 degrees, which several tests rely on.
 */
import { describe, expect, test } from 'vitest'
import { optionsOf } from '@/utils/deviceFunctions'
import { infraredValueToEdit, infraredValueToSave } from '@/utils/infrared/actionValues'
import { airRows, heldAirState } from '@/utils/infrared/airConditioner'
import { applianceTypes, learnedModelOf } from '@/utils/infrared/applianceTypes'
import { freeSlot } from '@/utils/infrared/customSlots'
import { fanRows, screenRows, topBoxKeys, tvKeys, type IrActRow } from '@/utils/infrared/keyTables'
import { filterPhoneName } from '@/utils/names'

const numbersOf = (rows: IrActRow[]) => rows.map((row) => row.num).join(' ')

// The simulator judges by this same table, and would agree with a wrong entry.
test('each type of appliance has its family, models, category and keys', () => {
  // A line joins label, ir_types, model, learned model, category and row count: an air conditioner
  // has category 21 and 15 rows.
  const lines = applianceTypes.map((type) =>
    [type.label, type.ir_types, type.model, learnedModelOf(type), type.category, type.rows().length].join(
      ' ',
    ),
  )
  expect(lines).toEqual([
    '空调 01 irair irair_z 21 15',
    '风扇 05 irfan irfan_z 22 13',
    '电视 02 irtv irtv_z 23 38',
    '机顶盒 03 irsettopbox irsettopbox_z 24 35',
  ])
})

describe('saved rows', () => {
  test('of a TV leave out the direction pad', () => {
    const rows = screenRows(tvKeys)
    expect(rows).toHaveLength(38)
    expect(numbersOf(rows.slice(0, 9))).toBe('0200 0201 0205 0206 0209 0203 0207 0208 0210')
    expect(numbersOf(rows.slice(18, 22))).toBe('021A 0204 020A 021B')
    // value_range is JSON in a string, so even the order of its fields and its spacing count in
    // this comparison.
    expect(rows[37]).toEqual({
      act_name: '屏显',
      num: '022B',
      show_name: '屏显',
      value_range: '[{"name":"屏显","show_name":"屏显","value":"0"}]',
      value_type: 0,
    })
    // The pad's keys keep their numbers in tvKeys although screenRows makes no rows of them.
    expect(tvKeys.directions.ok.num).toBe('020F')
  })

  test('of a set-top box have numbers of their own', () => {
    const rows = screenRows(topBoxKeys)
    // The third row is 0204 here and 0205 for a TV, so the two tables can't stand in for each
    // other.
    expect(numbersOf(rows.slice(0, 9))).toBe('0200 0201 0204 0205 0208 0202 0206 0207 020F')
    expect(rows[24]).toMatchObject({ act_name: '信号源', num: '021D' })
    // toMatchObject also compares the length of arrays, so this proves that row 34 is the last.
    expect(rows.slice(34)).toMatchObject([{ act_name: '喜好/收藏', num: '0227' }])
  })

  test('of a fan and an air conditioner', () => {
    expect(numbersOf(fanRows())).toBe('0500 0501 050F 0504 050E 0517 0503 0508 0514 0515 0516 0512 0513')
    const rows = airRows()
    expect(numbersOf(rows)).toBe('0100 0101 0102 0104 0105 0107 0108 0109 010C 010A 010B 010F 010D 010E 0110')
    // A temperature has value_type 1 and a lower and upper bound in place of named options.
    expect(rows[2]).toMatchObject({
      act_name: '温度',
      value_range: '[{"name":"min","value":"16"},{"name":"max","value":"32"}]',
      value_type: 1,
    })
    expect(rows[3]?.value_range).toContain('{"name":"低速","show_name":"低","value":"1"}')
    const options = rows.map((row) =>
      optionsOf(row)
        .map(({ name, value }) => `${name}${value}`)
        .join(' '),
    )
    expect(options[1]).toBe('自动0 制冷1 除湿2 送风3 制热4')
    expect(options[3]).toBe('自动0 低速1 中速2 高速3')
    // Apart from mode, temperature and wind, the rows are plain switches, with 0 for on and 1 for
    // off.
    expect(new Set([options[0], ...options.slice(4)])).toEqual(new Set(['开0 关1']))
  })
})

// 0a is step 10, or 26 degrees; 11 is 17, beyond the last step of 16, and falls back to 0. Mode 4
// exists but wind 4 doesn't. An empty value counts as 0, which means on for a switch, and what no
// row mentions keeps its starting value, such as step 8.
test.each([
  ['温度', '0a', { temperatureStep: 10 }],
  ['温度', '11', { temperatureStep: 0 }],
  ['模式', '04', { mode: 4, temperatureStep: 8 }],
  ['模式', '', { mode: 0 }],
  ['风速', '04', { wind: 0 }],
  ['开关', '01', { isOn: { 开关: false } }],
  ['睡眠', '', { isOn: { 睡眠: true, 开关: false } }],
])('a saved %s of "%s" is held as %j', (act_name, value, held) => {
  expect(heldAirState([{ act_name, value }])).toMatchObject(held)
})

describe('scene actions', () => {
  const temperature = { category_id: 21, act_name: '温度', num: '0102' }
  const key = { category_id: 23, act_name: '静音', num: '020A' }

  // 26 degrees are 10 steps above 16, hence 0a. Other keys are converted without that offset, may
  // grow past two digits, and pass on text that is no number.
  test.each([
    [temperature, '26', '0a'],
    [temperature, '32', '10'],
    [key, '0', '00'],
    [key, '256', '100'],
    [key, '~', '~'],
  ])('%j: %s is saved as %s and read back', (action, edited, saved) => {
    expect(infraredValueToSave({ ...action, value: edited })).toBe(saved)
    expect(infraredValueToEdit({ ...action, value: saved })).toBe(edited)
  })

  test('a temperature beyond the remote counts as the lowest', () => {
    // 40 lies above 32 and is saved as step 0; 11 is step 17, one too many, and reads as 16.
    expect(infraredValueToSave({ ...temperature, value: '40' })).toBe('00')
    expect(infraredValueToEdit({ ...temperature, value: '11' })).toBe('16')
  })
})

/**
 * A range has 32 slots, whose last two digits run from 00 to 1f.
 */
const whole = (range: string) => Array.from({ length: 32 }, (_, n) => range + n.toString(16).padStart(2, '0'))

// The first gap is filled before higher slots, and 0C opens once the first range is full. Case
// must not count: otherwise 000A would leave 000a looking free, and it would be given out twice.
test.each([
  ['none', [], '0000'],
  ['some', ['0000', '0001', '0003'], '0002'],
  ['the first range', whole('00'), '0C00'],
  ['the first range, in capitals', whole('00').map((slot) => slot.toUpperCase()), '0C00'],
  ['the second range', whole('0C'), '0000'],
  ['all', [...whole('00'), ...whole('0C')], undefined],
])('the next slot with %s in use', (_, used, slot) => expect(freeSlot(used)).toBe(slot))

test('names lose punctuation and emoji', () => {
  // The plus and percent signs stay, while the space and the hyphen go.
  expect(filterPhoneName('客厅😀空调!【2】 a-b+%')).toBe('客厅空调2 ab+%')
})
