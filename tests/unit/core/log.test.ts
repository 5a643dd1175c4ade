/*
 * Checks what is masked before a log entry is written. `written` logs one value and returns what
 * reached the mocked `writeLog`, so each row compares the data with its masked form.
 */
import { expect, test, vi } from 'vitest'
import { writeLog } from '@/platform/console'
import { log } from '@/utils/log'

// Without a factory, Vitest replaces the exports of the module with mocks that record their calls.
vi.mock('@/platform/console')

const LOCK_KEY = '5ec4e75ec4e75ec4e75ec4e75ec4e7aa012c'
const topic = { number: 'A1', num: 3 }

function written(data: unknown, tag = '[测试]') {
  log(tag, data)
  return vi.mocked(writeLog).mock.lastCall?.[1]
}

// Masking depends on more than the key: `code` stays when it is the number 200 and is masked as
// text, and `value` depends on the function's name or the look of the value. Text that can't be
// parsed is masked whole.
test.each<[string, unknown, unknown]>([
  [
    'a token',
    { code: 200, content: { token: 's', home: 'H1' } },
    { code: 200, content: { token: '***', home: 'H1' } },
  ],
  [
    'a registration',
    { phone: '138', password: 's', code: 's' },
    { phone: '138', password: '***', code: '***' },
  ],
  ['Wi-Fi keys', [{ ssid: 'a', wifiPD: 's' }, { psk: 's' }], [{ ssid: 'a', wifiPD: '***' }, { psk: '***' }]],
  ["a relay's credential", { credential: 's' }, { credential: '***' }],
  [
    "a lock's function",
    [
      { act_name: '动态密钥', value: 's' },
      { act_name: '电量', value: '80' },
    ],
    [
      { act_name: '动态密钥', value: '***' },
      { act_name: '电量', value: '80' },
    ],
  ],
  ["the command that sets a lock's key", { num: 3, value: LOCK_KEY }, { num: 3, value: '***' }],
  [
    'a frame',
    { action: 'push_equipment', topic, payload: { value: 's' } },
    { action: 'push_equipment', topic },
  ],
  ['JSON text', { data: ' {"token":"s"}' }, { data: { token: '***' } }],
  ['JSON text that is cut off', '{"token":"s', '***'],
  ['an error', new Error('timed out'), 'timed out'],
])('%s', (_name, data, expected) => {
  expect(written(data)).toEqual(expected)
})

test('a join code is never written, sealed or opened', () => {
  expect(written('c2VhbGVkIGpvaW4gY29kZQ==', '[扫码]: ')).toBe('***')
  expect(written({ page: '/userhome/join', data: { home: 'H1' } }, '[解密]: ')).toBe('***')
})

test('a record that holds itself is logged, and left as it was', () => {
  const record: Record<string, unknown> = { token: 'secret' }
  record.self = record
  // `JSON.stringify` throws on a circular object, so this also shows that the loop is cut in the
  // logged copy.
  expect(JSON.stringify(written(record))).not.toContain('secret')
  expect(record.token).toBe('secret')
})
