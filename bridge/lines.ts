import type { IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'
import type { Settings } from '../src/settings'
import { facilities } from './facilities'
import type { Facility } from './facility'
import { comesFromOwnPage } from './ownPage'

const PREFIX = '/bridge/'

function converse(page: WebSocket, facility: Facility, settings: Settings) {
  const ending = new AbortController()
  const close = () => {
    page.close()
    ending.abort()
  }
  const hear = facility({
    settings,
    ended: ending.signal,
    send: (message) => page.send(JSON.stringify(message)),
    sendBytes: (bytes) => new Promise((resolve) => page.send(bytes, () => resolve())),
    close,
  })

  page.on('error', close).on('close', close)
  page.on('message', async (data) => {
    try {
      if (!ending.signal.aborted) await hear(JSON.parse(String(data)))
    } catch {
      close()
    }
  })
}

/** Lets the page of an HTTP server reach the facilities. Returns what cuts all its lines. */
export function acceptLines(server: Server, settings: Settings) {
  const lines = new WebSocketServer({ noServer: true })

  server.on('upgrade', (request: IncomingMessage, connection: Duplex, head: Buffer) => {
    const path = request.url ?? ''
    const facility = path.startsWith(PREFIX) && facilities.get(path.slice(PREFIX.length))
    if (facility && comesFromOwnPage(request)) {
      lines.handleUpgrade(request, connection, head, (page) => converse(page, facility, settings))
    } else {
      connection.on('error', () => connection.destroy())
      connection.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n', () => connection.destroy())
    }
  })

  return () => lines.clients.forEach((page) => page.terminate())
}
