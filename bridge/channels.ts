/*
 * Turns websocket upgrades under one path prefix into conversations with facilities. Each page
 * gets its own facility instance, whose parsed messages come in here and whose answers leave
 * through one outbox. An abort signal ties the two together: when the page closes or fails, the
 * facility learns of it through `ended`.
 */
import type { IncomingMessage, Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'
import { facilities } from './facilities'
import type { Facility, Services } from './facility'
import { keepAlive } from './keepAlive'
import { limits } from './limits'
import { outbox } from './outbox'

const PREFIX = '/bridge/'

function converse(page: WebSocket, facility: Facility, services: Services) {
  const ending = new AbortController()
  const close = () => {
    page.close()
    ending.abort()
  }
  const post = outbox(page)
  const handleMessage = facility({
    ...services,
    ended: ending.signal,
    send: (message) => post(typeof message === 'string' ? message : JSON.stringify(message)),
    sendBytes: (bytes) => new Promise((resolve) => post(bytes, resolve)),
    close,
  })

  page.on('error', close).on('close', close)
  keepAlive(page)
  // Messages are not queued: the next may be handled while a facility still awaits something for
  // the last.
  page.on('message', async (data) => {
    try {
      const message: unknown = JSON.parse(String(data))
      if (message === 'ping') post('"pong"')
      else if (!ending.signal.aborted) await handleMessage(message)
    } catch {
      // Broken JSON and a facility's rejection both end the channel.
      close()
    }
  })
}

/** The page's channels to the facilities. */
export function createChannels(server: Server, services: Omit<Services, 'entrance'>) {
  const channels = new WebSocketServer({ noServer: true, maxPayload: limits.message })

  return {
    upgrade(request: IncomingMessage, connection: Duplex, head: Buffer) {
      const path = request.url ?? ''
      // The rest must match a name exactly: "/bridge/http" finds `http`, "/bridge/http?a" nothing.
      // On false the connection is left untouched for the caller.
      const facility = path.startsWith(PREFIX) && facilities.get(path.slice(PREFIX.length))
      if (!facility) return false
      channels.handleUpgrade(request, connection, head, (page) =>
        converse(page, facility, { ...services, entrance: server.address() as AddressInfo }),
      )
      return true
    },
    cutAll: () => channels.clients.forEach((page) => page.terminate()),
  }
}
