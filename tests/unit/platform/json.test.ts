/*
 * Checks that whole numbers beyond the exact range of a double survive reading and writing as
 * JSON.
 */
import { expect, test } from 'vitest'
import { readJson, writeJson } from '@/platform/json'

test('long whole numbers are read as their digits, and all else as usual', () => {
  // 9007199254740991 is the largest safe integer and stays a number. The escaped quote keeps the
  // last digits inside a string.
  const text = String.raw`[9007199254740993,9007199254740991,0.12345678901234567,1e21,"\",12345678901234567890"]`
  expect(readJson(text)).toEqual([
    '9007199254740993',
    9007199254740991,
    Number('0.12345678901234567'),
    1e21,
    '",12345678901234567890',
  ])
})

test('only an id that came as a number goes back as one', () => {
  const [number, text] = readJson('[9007199254740995, "9007199254740997"]')
  // str is not treated as an id, so its digits stay quoted.
  expect(writeJson({ room_id: [number, text, 7], data_set: [[number, 1, 2]], id: number, str: number })).toBe(
    '{"room_id":[9007199254740995,"9007199254740997",7],"data_set":[[9007199254740995,1,2]],' +
      '"id":9007199254740995,"str":"9007199254740995"}',
  )
})
