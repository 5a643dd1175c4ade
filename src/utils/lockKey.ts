// The value of a door lock's "动态密钥": 32 hexadecimal digits of key, then four of the time step.
import { randomBytes } from '@/platform/random'
import { asText } from './values'

export const LOCK_KEY_FUNCTION = '动态密钥'
/** For how many seconds one dynamic password holds. */
export const LOCK_KEY_STEP = 300
export const LOCK_KEY_OFF = '0'.repeat(36)

export const isLockKeyOn = (value: unknown) => !/^0*$/.test(asText(value))

const hex = (number: number, digits: number) => number.toString(16).padStart(digits, '0')

/** It never begins with "0", which older readers take for a key that is off. */
export function newLockKey(): string {
  const key = Array.from(randomBytes(16), (byte) => hex(byte, 2)).join('')
  return key.startsWith('0') ? newLockKey() : key + hex(LOCK_KEY_STEP, 4)
}
