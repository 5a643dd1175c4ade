// The way to a phone that sleeps: an encrypted message to its maker's push service.
import { createHash } from 'node:crypto'
import { lookup } from 'node:dns/promises'
import * as plain from 'node:http'
import * as secure from 'node:https'
import { BlockList, isIP } from 'node:net'
import { setTimeout as pause } from 'node:timers/promises'
import { generateRequestDetails, type PushSubscription } from 'web-push'
import type { Settings } from '../../src/settings'
import { isLoopback, parseUrl } from '../addresses'
import type { Notice } from './wording'

const LONGEST_REQUEST = 15_000
const FIRST_PAUSE = 1000
const LONGEST_PAUSE = 60_000

/** Gone for good: the phone has ended the subscription. */
const GONE = [404, 410]
/** The service is busy or down, and asks for patience. */
const isPassing = (status: number) => status === 429 || status >= 500

const notPublic = new BlockList()
for (const [network = '', bits] of [
  ['0.0.0.0', 8],
  ['10.0.0.0', 8],
  ['100.64.0.0', 10],
  ['127.0.0.0', 8],
  ['169.254.0.0', 16],
  ['172.16.0.0', 12],
  ['192.0.0.0', 24],
  ['192.168.0.0', 16],
  ['198.18.0.0', 15],
  ['224.0.0.0', 3],
] as const) {
  notPublic.addSubnet(network, bits)
}
const publicIPv6 = new BlockList()
publicIPv6.addSubnet('2000::', 3, 'ipv6')

const isPublic = (address: string) =>
  isIP(address) === 4 ? !notPublic.check(address) : publicIPv6.check(address, 'ipv6')

/**
 * The addresses to connect to. A page names the service, and must not make the bridge ask in the home's network or on
 * this machine, where only the simulator's stand-in may be.
 */
async function serviceAt(endpoint: string, settings: Settings) {
  const url = parseUrl(endpoint)
  if (!url || url.username || url.password) throw new Error('Not a push service')
  const found = await lookup(url.hostname.replace(/^\[|\]$/g, ''), { all: true })
  const isSimulated = isLoopback(settings.searchAddress)
  const addresses = found.filter(({ address }) =>
    isLoopback(address) ? isSimulated : url.protocol === 'https:' && isPublic(address),
  )
  if (addresses.length === 0) throw new Error('Not a push service')
  return { url, addresses }
}

export interface VapidKeys {
  publicKey: string
  privateKey: string
}

/** Returns the service's status, or throws when it can't be reached. */
async function post(
  subscription: PushSubscription,
  notice: Notice,
  seconds: number,
  keys: VapidKeys,
  settings: Settings,
) {
  const { url, addresses } = await serviceAt(subscription.endpoint, settings)
  const { method, headers, body } = generateRequestDetails(subscription, JSON.stringify(notice), {
    vapidDetails: { subject: settings.pushContact, ...keys },
    TTL: Math.ceil(seconds),
    urgency: 'high',
    // Of those that still wait at the service, too, only the newest with a tag arrives.
    topic: createHash('sha256').update(notice.tag).digest('base64url').slice(0, 32),
  })
  const { request } = url.protocol === 'https:' ? secure : plain
  return new Promise<number>((resolve, reject) => {
    request(url, {
      method,
      headers,
      // To those that were checked: the name, looked up again, could give others.
      lookup: (_name, _options, found) => found(null, addresses),
      signal: AbortSignal.timeout(LONGEST_REQUEST),
    })
      .on('response', (reply) => resolve(reply.resume().statusCode ?? 0))
      .on('error', reject)
      .end(body)
  })
}

const complaints = new Set<string>()

/** Said once: whoever runs this program can mend it, such as by a better address for contacts. */
function complain({ endpoint }: PushSubscription, status: number) {
  const complaint = `The push service ${parseUrl(endpoint)?.host} refuses notifications (${status}).`
  if (!complaints.has(complaint)) console.error(complaint)
  complaints.add(complaint)
}

interface Delivery {
  keys: VapidKeys
  settings: Settings
  signal: AbortSignal
  /** The phone has ended its subscription. */
  onGone(): void
}

/**
 * Sends notifications, patiently: when the internet is away, they go out once it is back, unless they are stale by
 * then. Of those with one tag only the newest counts, and a sensor that alarms without end is heard once a minute.
 * Failures may quote an address, and aren't logged.
 */
export function deliveryTo(subscription: PushSubscription, { keys, settings, signal, onGone }: Delivery) {
  /** For each tag that is being worked on; nothing if it was withdrawn. */
  const newest = new Map<string, (Notice & { staleAt: number }) | undefined>()

  /** Whether there is no more to do for it. */
  async function isDone({ staleAt, ...notice }: Notice & { staleAt: number }) {
    const left = staleAt - performance.now()
    if (left <= 0) return true
    const status = await post(subscription, notice, left / 1000, keys, settings).catch(() => undefined)
    if (!status || isPassing(status)) return false
    if (GONE.includes(status)) onGone()
    else if (status >= 300) complain(subscription, status)
    return true
  }

  async function work(tag: string) {
    let done: Notice | undefined
    for (let wait = FIRST_PAUSE; !signal.aborted; wait = Math.min(wait * 2, LONGEST_PAUSE)) {
      const notice = newest.get(tag)
      if (!notice || notice === done) break
      if (await isDone(notice)) done = notice
      await pause(wait, undefined, { signal, ref: false }).catch(() => {})
    }
    newest.delete(tag)
  }

  return {
    send(notice: Notice) {
      const isAtWork = newest.has(notice.tag)
      newest.set(notice.tag, { ...notice, staleAt: performance.now() + notice.lasts * 1000 })
      if (!isAtWork) void work(notice.tag)
    },
    withdraw: ({ tag }: Notice) => void (newest.has(tag) && newest.set(tag, undefined)),
    withdrawAll: () => newest.forEach((_notice, tag) => newest.set(tag, undefined)),
  }
}
