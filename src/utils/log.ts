import { writeLog } from '@/platform/console'
import { isRecord, parseJson } from './values'

const MASK = '***'
const SECRET_FIELD = /token|passw|pwd|credential|^sdp$|^psk$|^wifiPD$/i
const LOCK_KEY_FUNCTION = '动态密钥'
/** A command that sets a lock's key names no function, so the key is known by its form. */
const LOCK_KEY = /^[0-9a-f]{36}$/i
/** The lines about a scanned code: sealed or opened, it lets anybody join the home. */
const JOIN_CODE_TAG = /^\[(扫码|解密)]/
const MOST_ENTRIES = 20
const MOST_LEVELS = 8

function masked(data: unknown, level: number): unknown {
  if (level > MOST_LEVELS) return '…'
  if (data instanceof Error) return data.message
  if (Array.isArray(data)) return data.slice(0, MOST_ENTRIES).map((entry) => masked(entry, level + 1))
  if (typeof data === 'string' && /^\s*[[{]/.test(data)) return masked(parseJson(data) ?? MASK, level + 1)
  if (typeof data === 'string' && LOCK_KEY.test(data)) return MASK
  if (!isRecord(data)) return data
  // A frame doesn't say which function its value belongs to, so any payload may be a lock's key.
  if ('action' in data) return { action: data.action, topic: data.topic }

  const isSecret = (field: string) =>
    SECRET_FIELD.test(field) ||
    (field === 'value' && data.act_name === LOCK_KEY_FUNCTION) ||
    // Beside a phone number, `code` is the one that was texted to it.
    (field === 'code' && 'phone' in data)
  return Object.fromEntries(
    Object.entries(data).map(([field, value]) => [field, isSecret(field) ? MASK : masked(value, level + 1)]),
  )
}

/** The app's one log: a tag such as "[登录]" and the record concerned, without its secrets. */
export function log(tag: string, data?: unknown) {
  writeLog(tag, JOIN_CODE_TAG.test(tag) ? MASK : masked(data, 0))
}
