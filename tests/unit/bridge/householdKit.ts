import { once } from 'node:events'
import { mkdirSync, mkdtempSync, rmSync, copyFileSync } from 'node:fs'
import type { IncomingMessage } from 'node:http'
import { get } from 'node:https'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { checkServerIdentity, type PeerCertificate } from 'node:tls'
import { onTestFinished, vi } from 'vitest'
import { WebSocket } from 'ws'
import { defaultSettings } from '@/settings'
import { startBridge } from '../../../bridge'
import { openHousehold, type HouseholdOptions } from '../../../bridge/household'
import { projectRoot } from '../../../scripts/builds'

export const SENTENCE = '请用手机扫描家中电脑上显示的二维码，配对后即可使用。'

export function scratchFolder() {
  const folder = mkdtempSync(join(tmpdir(), 'household-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  return folder
}

/** The real page and manifest, and one icon. */
export function sampleApp() {
  const root = scratchFolder()
  mkdirSync(join(root, 'static/appIcons'), { recursive: true })
  copyFileSync(join(projectRoot, 'index.html'), join(root, 'index.html'))
  copyFileSync(join(projectRoot, 'index.html'), join(root, 'static/appIcons/square-180.png'))
  copyFileSync(join(projectRoot, 'public/manifest.webmanifest'), join(root, 'manifest.webmanifest'))
  return root
}

type Headers = Record<string, string>

/** A bridge for phones on loopback, for one test. Its visitors trust `ca`, by default its authority, alone. */
export async function householdWith(options: Partial<HouseholdOptions> = {}, ca?: string) {
  const { folder = join(scratchFolder(), 'state') } = options
  const [root, tell] = [sampleApp(), vi.fn()]
  const household = await openHousehold({ root, folder, address: '127.0.0.1', tell, ...options })
  const bridge = await startBridge({ root, settings: defaultSettings, entrance: household.entrance })
  onTestFinished(() => bridge.close())

  const { host, hostname, port, pathname, search } = household.pairingUrl()
  const trust = {
    ca: ca ?? household.authority?.toString(),
    // By the printed name, whatever the Host header claims.
    checkServerIdentity: (_: string, shown: PeerCertificate) => checkServerIdentity(hostname, shown),
  }

  async function visit(path: string, headers: Headers = {}) {
    const request = get({
      host: '127.0.0.1',
      port,
      path,
      headers: { host, ...headers },
      agent: false,
      ...trust,
    })
    const [reply] = (await once(request, 'response')) as [IncomingMessage]
    const page = await text(reply)
    // Of a page that has only one sentence, this.
    const body = /<p>(.*)<\/p>/.exec(page)?.[1] ?? page
    return { status: reply.statusCode, headers: reply.headers, body }
  }

  async function opensChannel(headers: Headers, path = '/bridge/http') {
    const channel = new WebSocket(`wss://127.0.0.1:${port}${path}`, {
      headers: { host, ...headers },
      ca: trust.ca,
    })
    const isOpen = await once(channel, 'open').then(
      () => true,
      (error: Error) => (error.message.includes('403') ? false : Promise.reject(error)),
    )
    channel.terminate()
    return isOpen
  }

  /** Returns the cookie. */
  const pair = async (path = pathname + search) =>
    (await visit(path)).headers['set-cookie']?.[0]?.split(';')[0] ?? ''

  return {
    ...household,
    folder,
    tell,
    origin: bridge.url,
    path: pathname + search,
    visit,
    opensChannel,
    pair,
  }
}
