// The way to a phone that sleeps: an encrypted message to its maker's push service.
import { createHash } from 'node:crypto'
import { lookup } from 'node:dns/promises'
import * as plain from 'node:http'
import * as secure from 'node:https'
import { BlockList, isIP } from 'node:net'
import { generateRequestDetails, type PushSubscription } from 'web-push'
import type { Settings } from '../../src/settings'
import { isLoopback, parseUrl } from '../addresses'
import { tellOnce } from '../telling'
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
 * The browsers' makers. Behind some proxies every name leads to an address of the proxy's own making, and only the
 * name tells that it goes out of the home.
 */
const MAKERS =
  /(^|\.)(fcm\.googleapis\.com|push\.apple\.com|push\.services\.mozilla\.com|notify\.windows\.com)$/

/**
 * The addresses to connect to. A page names the service, and must not make the bridge ask in the home's network or on
 * this machine, where only the simulator's stand-in may be.
 */
export async function serviceAt(endpoint: string, settings: Pick<Settings, 'searchAddress'>) {
  const url = parseUrl(endpoint)
  if (!url || url.username || url.password) throw new Error('Not a push service')
  const found = await lookup(url.hostname.replace(/^\[|\]$/g, ''), { all: true })
  const isSimulated = isLoopback(settings.searchAddress)
  const addresses = found.filter(({ address }) =>
    isLoopback(address)
      ? isSimulated
      : url.protocol === 'https:' && (isPublic(address) || MAKERS.test(url.host)),
  )
  if (addresses.length === 0) {
    tellOnce(`No notification is sent to ${url.host}, whose address is none on the internet.`)
    throw new Error('Not a push service')
  }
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
      // To those that were checked: the name, looked up again, could give others. Without a way there, the socket
      // fails at once, and nobody would hear it yet.
      lookup: (_name, _options, found) => setImmediate(found, null, addresses),
      signal: AbortSignal.timeout(LONGEST_REQUEST),
    })
      .on('response', (reply) => resolve(reply.resume().statusCode ?? 0))
      .on('error', reject)
      .on('close', () => reject(new Error('The push service did not answer')))
      .end(body)
  })
}

interface Delivery {
  keys: VapidKeys
  settings: Settings
  signal: AbortSignal
  /** The phone has ended its subscription. */
  onGone(): void
}

interface Sending {
  notice: Notice
  staleAt: number
  onSent(): void
  /** Ends the pause before its next try. */
  onReplaced?(): void
}

const longer = (wait: number) => Math.min(wait * 2, LONGEST_PAUSE)

const pause = (time: number) => new Promise<void>((resolve) => setTimeout(resolve, time).unref())

/**
 * Sends notifications, patiently: when the internet is away, they go out once it is back, unless they are stale by
 * then. Of those with one tag only the newest counts, and a sensor that alarms without end is heard once a minute.
 * Failures may quote an address, and aren't logged.
 */
export function deliveryTo(subscription: PushSubscription, { keys, settings, signal, onGone }: Delivery) {
  /** For each tag that is being worked on; nothing if it was withdrawn. */
  const newest = new Map<string, Sending | undefined>()

  function replace(tag: string, sending?: Sending) {
    const before = newest.get(tag)
    newest.set(tag, sending)
    before?.onReplaced?.()
  }

  /** Whether there is no more to do for it. */
  async function isDone({ notice, staleAt, onSent }: Sending) {
    const left = staleAt - performance.now()
    if (left <= 0) return true
    const status = await post(subscription, notice, left / 1000, keys, settings).catch(() => undefined)
    if (!status || isPassing(status)) return false
    if (GONE.includes(status)) onGone()
    // The user can mend it, such as by a better address for contacts.
    else if (status >= 300) {
      const service = parseUrl(subscription.endpoint)?.host
      tellOnce(`The push service ${service} refuses notifications (${status}).`)
    } else onSent()
    return true
  }

  /** Returns when the push service was asked last. */
  async function deliver(sending: Sending) {
    const isNewest = () => newest.get(sending.notice.tag) === sending
    const replaced = new Promise<void>((resolve) => (sending.onReplaced = resolve))
    for (let wait = FIRST_PAUSE; ; wait = longer(wait)) {
      const isOver = await isDone(sending)
      const askedAt = performance.now()
      if (!isOver) await Promise.race([replaced, pause(wait)])
      if (isOver || !isNewest()) return askedAt
    }
  }

  async function work(tag: string) {
    let last: Sending | undefined
    let rest = FIRST_PAUSE
    for (let sending = newest.get(tag); sending && sending !== last; sending = newest.get(tag)) {
      last = sending
      // Only a flood waits: what comes long after the last try, as after many failures, goes out at once.
      const left = (await deliver(sending)) + rest - performance.now()
      if (left > 0) await pause(left)
      rest = left > 0 ? longer(rest) : FIRST_PAUSE
    }
    newest.delete(tag)
  }

  const withdrawAll = () => newest.forEach((_sending, tag) => replace(tag))
  signal.addEventListener('abort', withdrawAll)

  return {
    /** Calls back once the push service has it. */
    send(notice: Notice, onSent = () => {}) {
      if (signal.aborted) return
      const isAtWork = newest.has(notice.tag)
      replace(notice.tag, { notice, staleAt: performance.now() + notice.lasts * 1000, onSent })
      if (!isAtWork) void work(notice.tag)
    },
    withdraw: ({ tag }: Notice) => void (newest.has(tag) && replace(tag)),
    withdrawAll,
  }
}
