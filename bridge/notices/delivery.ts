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
const FIRST_PAUSE = 5000
const LONGEST_PAUSE = 5 * 60_000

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
 * The address to connect to. A page names the service, and must not make the bridge ask in the home's network or on
 * this machine, where only the simulator's stand-in may be.
 */
async function serviceAt(endpoint: string, settings: Settings) {
  const url = parseUrl(endpoint)
  if (!url || url.username || url.password) throw new Error('Not a push service')
  const found = await lookup(url.hostname.replace(/^\[|\]$/g, ''), { all: true })
  const isSimulated = isLoopback(settings.searchAddress)
  const usable = found.find(({ address }) =>
    isLoopback(address) ? isSimulated : url.protocol === 'https:' && isPublic(address),
  )
  if (!usable) throw new Error('Not a push service')
  return { url, address: usable.address }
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
  const { url, address } = await serviceAt(subscription.endpoint, settings)
  const { method, headers, body } = generateRequestDetails(subscription, JSON.stringify(notice), {
    vapidDetails: { subject: settings.pushContact, ...keys },
    TTL: Math.ceil(seconds),
    urgency: 'high',
    // Of those that still wait at the service, too, only the newest with a tag arrives.
    topic: createHash('sha256').update(notice.tag).digest('base64url').slice(0, 32),
  })
  const { request } = url.protocol === 'https:' ? secure : plain
  return new Promise<number>((resolve, reject) => {
    request({
      // To the address that was checked: the name, looked up again, could give another.
      host: address,
      servername: isIP(url.hostname) ? undefined : url.hostname,
      port: url.port || undefined,
      path: url.pathname + url.search,
      method,
      headers: { ...headers, host: url.host },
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

/**
 * Sends a notification, patiently: when the internet is away, it goes out once it is back, unless it is stale by
 * then. Returns false when the phone's subscription has ended. Failures may quote an address, and aren't logged.
 */
export async function deliver(
  subscription: PushSubscription,
  notice: Notice,
  { keys, settings, signal }: { keys: VapidKeys; settings: Settings; signal: AbortSignal },
) {
  const staleAt = performance.now() + notice.lasts * 1000
  for (let wait = FIRST_PAUSE; !signal.aborted; wait = Math.min(wait * 2, LONGEST_PAUSE)) {
    const left = staleAt - performance.now()
    if (left <= 0) break
    const status = await post(subscription, notice, left / 1000, keys, settings).catch(() => undefined)
    if (status && GONE.includes(status)) return false
    if (status && !isPassing(status)) {
      if (status >= 300) complain(subscription, status)
      break
    }
    await pause(wait, undefined, { signal, ref: false }).catch(() => {})
  }
  return true
}
