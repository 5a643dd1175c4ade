/*
 * Checks the rules for door locks: the password that changes with the time, the ways of opening
 * that a model offers, the cleaning of typed IDs, and the owner shown for a record.
 */
import { expect, test } from 'vitest'
import { computeDynamicPassword } from '@/utils/lock/dynamicPassword'
import { checkNumber, unlockTypeList, whoOpened } from '@/utils/lock/unlockTypes'

const KEY = '0a1b2c3d4e5f60718293a4b5c6d7e8f9012c'
const NUMBER = '00124B000000ABCD'

// A password holds for a window of 300,000 ms: the second time is the last millisecond of the
// first window. It is text of eight digits, so a leading zero survives.
test.for([
  [1_800_000_000_000, '21804676'],
  [1_800_000_299_999, '21804676'],
  [1_800_000_300_000, '25065174'],
  [1800004800000, '02454394'],
] as const)('at %i the password is %s', ([now, password]) => {
  expect(computeDynamicPassword(KEY, NUMBER, now)).toBe(password)
})

// A key that is too short or not hexadecimal, or a number that is empty or too short, gives
// undefined rather than an exception.
test.for([
  ['0'.repeat(36), NUMBER],
  ['abc', NUMBER],
  ['z'.repeat(36), NUMBER],
  [KEY, ''],
  [KEY, '00124B'],
] as const)('key %s with number "%s" gives no password', ([key, number]) => {
  expect(computeDynamicPassword(key, number, 0)).toBeUndefined()
})

test('each model offers its own ways of opening', () => {
  const offered = (model: string) =>
    unlockTypeList({ model })
      .map(({ number, label }) => number + label)
      .join(' ')
  // Numbers belong to the way of opening, not to its place in the list, so this model skips 4.
  expect(offered('tqrvbzkd-B207')).toBe('1指纹解锁 2密码解锁 3刷卡解锁 5钥匙解锁 6管理员密码解锁')
  expect(offered('other')).toBe('1指纹解锁 2密码解锁 3卡片解锁 4人脸解锁')
})

test('a typed unlock ID keeps its digits and loses its leading zeros', () => {
  expect(['0', '00', '012', '1a-0', 'x', '1000'].map(checkNumber)).toEqual(['0', '0', '12', '10', '', '1000'])
})

test('a record is named by the first owner of its ID', () => {
  const owners = [
    { info: '', types: 1, user_info: '无号' },
    { info: '07', types: 3, user_info: '妈妈' },
    { info: '7', types: 1, user_info: '爸爸' },
    { info: '8', types: 9, user_info: '奶奶' },
  ]
  // 07 and 7 are the same ID, so the earlier entry wins over the exact match. An owner without an
  // ID isn't matched even by an empty one, and an unknown type reads as 开门.
  expect(['7', '8', '9', ''].map((id) => Object.values(whoOpened(owners, id)).join('/'))).toEqual([
    '妈妈/卡片解锁',
    '奶奶/开门',
    '/开门',
    '/开门',
  ])
})
