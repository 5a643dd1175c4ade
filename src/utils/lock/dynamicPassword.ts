import { ecb } from '@noble/ciphers/aes.js'
import { hexToBytes } from '@noble/ciphers/utils.js'
import { isLockKeyOn, LOCK_KEY_STEP } from '@/utils/lockKey'

const KEY = /^[0-9a-f]{32}/i
const DEVICE_NUMBER = /^[0-9a-f]{16}$/i

/**
 * The eight digits that a lock accepts at this moment, computed as the lock computes them.
 * Nothing when the key or the device number is unusable: made-up digits would leave a visitor outside.
 */
export function computeDynamicPassword(keyValue: string, refNum: string, nowMs: number) {
  const key = KEY.exec(keyValue)?.[0]
  if (!key || !isLockKeyOn(key) || !DEVICE_NUMBER.test(refNum)) return undefined
  const step = Math.floor(nowMs / 1000 / LOCK_KEY_STEP)
    .toString(16)
    .padStart(8, '0')
  const block = ecb(hexToBytes(key), { disablePadding: true }).encrypt(hexToBytes(refNum + step + step))
  return Array.from(block.subarray(0, 8), (byte, at) => (byte ^ (block[at + 8] ?? 0)) % 10).join('')
}
