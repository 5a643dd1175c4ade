// What no place may show, whatever the day.
import { isDeepStrictEqual } from 'node:util'
import type { Control } from '../../../simulator'
import { accounts } from '../../../simulator/accounts'
import { OPENING_PASSWORD } from '../../../simulator/core/doorLock'
import type { Target } from '../../../simulator/core/traffic'
import { HOME_WIFI } from '../../../simulator/services/unpackedGateway'
import { parseJson } from '../../../src/utils/values'
import type { Sight } from './inPage'
import type { Trail } from './trail'

const TOKEN = /[0-9a-f]{8}\.[0-9a-f]{64}/

/** The login token alone may lie in the storage. */
export function secretsIn(text: string, control: Control, { withTokens = true } = {}) {
  const lockKey = control.value('入户门锁', '动态密钥').slice(0, 32)
  const found = {
    'a password': text.includes(accounts.admin.password),
    'the Wi-Fi key': text.includes(HOME_WIFI.password),
    "a lock's password": text.includes(OPENING_PASSWORD),
    "a lock's key": /[^0]/.test(lockKey) && text.toLowerCase().includes(lockKey.toLowerCase()),
    'a token': withTokens && TOKEN.test(text),
  }
  return Object.entries(found).flatMap(([secret, isFound]) => (isFound ? secret : []))
}

/** On a bad day a record may have come without its name or its kind. */
export function flawsOf(sight: Sight, trail: Trail, control: Control, isBadDay: boolean) {
  const when = (holds: boolean | undefined, fault: string) => (holds ? [fault] : [])
  const stored = JSON.stringify(sight.stored)
  return [
    ...when(sight.isMasked, 'A mask stays'),
    // An editor doesn't open without its record.
    ...when(sight.isEmpty && !(isBadDay && sight.route === '/blank'), 'It is empty'),
    ...when(sight.isPlainDevice && !trail.isPlain && !isBadDay, 'It shows no control screen'),
    ...when(sight.hasMarkup, 'A name was taken for markup'),
    ...sight.nonsense.map((text) => `It says "${text}"`),
    ...sight.brokenPictures.map((picture) => `A picture doesn't load: ${picture}`),
    ...sight.sideways.map((element) => `It scrolls sideways: ${element}`),
    ...(isBadDay ? [] : sight.nameless.map((control) => `A control has no name: ${control}`)),
    ...secretsIn(sight.address, control).map((secret) => `The address shows ${secret}`),
    ...secretsIn(stored, control, { withTokens: false }).map((secret) => `The storage shows ${secret}`),
  ]
}

/** What users have named: homes, rooms, devices, scenes. The names of functions and kinds are the app's labels. */
export function namesIn(control: Control) {
  const names = new Set<string>()
  JSON.stringify([control.home('wifi'), control.home('knx')], (field, value) => {
    if (/^(?!act_|category_).+_name$/.test(field) && typeof value === 'string' && value) names.add(value)
    return value
  })
  return [...names]
}

/** A list may have grown, and its entries have got more fields. */
function holds(now: unknown, before: unknown): boolean {
  if (Array.isArray(before))
    return Array.isArray(now) && before.every((old) => now.some((each) => holds(each, old)))
  if (typeof before !== 'object' || !before) return isDeepStrictEqual(now, before)
  return Object.entries(before).every(([field, old]) => holds(Object(now)[field], old))
}

export function lossesOf({ stored }: Pick<Sight, 'stored'>, setUp: Record<string, unknown>) {
  return Object.keys(setUp)
    .filter((key) => !holds(parseJson(stored[key]), setUp[key]))
    .map((key) => `What was stored under ${key} is lost: ${stored[key]?.slice(0, 100)}`)
}

/** The app asks these by itself, and keeps their failures to itself; of who is online, in a KNX home. */
const QUIET: Target[] = ['/weather', 'sendUserCID', 'homeListPage', 'getDeviceIsOnline']

/** The paths of the failed requests that the user should be told about. */
export function failedRequests(control: Control) {
  const quiet = QUIET.flatMap((target) => control.requests(target))
  const failed = control
    .requests()
    .filter((request) => request.reply?.code !== 200 && !quiet.includes(request))
  return [...new Set(failed.map(({ path }) => path))]
}
