import { on, once } from 'node:events'
import { createServer, type RequestListener } from 'node:http'
import type { AddressInfo } from 'node:net'
import { onTestFinished } from 'vitest'
import { WebSocket } from 'ws'
import { defaultSettings, type Settings } from '@/settings'
import { startBridge } from '../../../bridge'

/** A bridge without an app, for one test. */
export async function bridgeWith(settings: Partial<Settings> = {}) {
  const bridge = await startBridge({
    root: import.meta.dirname,
    settings: { ...defaultSettings, ...settings },
  })
  onTestFinished(() => bridge.close())
  return bridge
}

/** A server on loopback, for one test. */
export async function serve(answer?: RequestListener) {
  const server = createServer(answer)
  await once(server.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => server.close().closeAllConnections())
  return { server, host: `127.0.0.1:${(server.address() as AddressInfo).port}` }
}

/** The page's end of a channel. */
export async function channelTo(
  { url }: { url: string },
  facility: string,
  headers: Record<string, string> = { origin: url },
) {
  const socket = new WebSocket(`${url.replace('http', 'ws')}/bridge/${facility}`, { headers })
  const messages = on(socket, 'message')
  await once(socket, 'open')
  onTestFinished(() => socket.terminate())
  return {
    socket,
    send: (message: object) => socket.send(JSON.stringify(message)),
    async next() {
      const [data, isBinary] = (await messages.next()).value
      return isBinary ? data : JSON.parse(String(data))
    },
  }
}
