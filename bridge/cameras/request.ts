import { lookup } from 'node:dns/promises'
import { request, type IncomingMessage } from 'node:http'
import { unescape } from 'node:querystring'
import type { Settings } from '../../src/settings'
import { configuredAddresses, isLoopback, parseUrl } from '../addresses'
import { homeNetworks } from '../household/names'
import type { Viewing } from './viewings'

const REDIRECTS = [301, 302, 303, 307, 308]
const MOST_REDIRECTS = 5

interface Question {
  method?: string
  range?: string
  signal: AbortSignal
}

/** The simulator, where there is one, has cameras on this machine's loopback. Nothing else there is one. */
const isSimulator = (host: string, port: string, settings: Settings) =>
  isLoopback(settings.searchAddress) &&
  isLoopback(host) &&
  configuredAddresses(settings).some(([, own]) => parseUrl(own)?.port === port)

/** The IP address of a plain http address, when a camera could have it. */
export async function cameraHost(url: URL, { settings, entrance }: Pick<Viewing, 'settings' | 'entrance'>) {
  if (url.protocol !== 'http:') return undefined
  const { address: host } = (await lookup(url.hostname, { family: 4 }).catch(() => undefined)) ?? {}
  if (!host) return undefined
  const isInHome = homeNetworks(entrance.address).check(host)
  return isInHome || isSimulator(host, url.port, settings) ? host : undefined
}

/** The typed password goes to the camera that it was typed for, and to no server that this one names. */
function loginFor(url: URL, camera: URL) {
  const { username, password } = !url.username && url.origin === camera.origin ? camera : url
  return username || password ? `${unescape(username)}:${unescape(password)}` : undefined
}

async function askOnce(url: URL, viewing: Viewing, { method, range, signal }: Question) {
  const host = await cameraHost(url, viewing)
  if (!host) throw new Error('Not a camera')

  const headers = { host: url.host, 'accept-encoding': 'identity', ...(range && { range }) }
  const path = url.pathname + url.search
  const auth = loginFor(url, viewing.camera)
  return new Promise<IncomingMessage>((resolve, reject) => {
    // To the address that was checked: the name, looked up again, could give another.
    request({ host, port: url.port || 80, path, method, headers, auth, agent: false, signal }, resolve)
      .on('error', reject)
      .on('close', () => reject(new Error('The camera did not answer')))
      .end()
  })
}

/** A camera's reply, and the address that gave it. Every step of a redirect is checked like the first. */
export async function askCamera(address: URL, viewing: Viewing, question: Question) {
  for (let url = address, step = 0; step <= MOST_REDIRECTS; step++) {
    const reply = await askOnce(url, viewing, question)
    const { location } = reply.headers
    if (!location || !REDIRECTS.includes(reply.statusCode ?? 0)) return { reply, url }
    reply.destroy()
    url = new URL(location, url)
  }
  throw new Error('Too many redirects')
}
