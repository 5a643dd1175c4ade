import type { IncomingMessage, RequestListener, Server, ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'

/** Decides which requests are admitted. */
export interface Gate {
  /** Answers the request itself when it may not go on. */
  admits(request: IncomingMessage, response: ServerResponse): boolean
  admitsUpgrade(request: IncomingMessage): boolean
}

/** All that the bridge offers. It receives only what the gate has admitted. */
export interface Routes {
  answer: RequestListener
  /** False when there is no such channel. */
  upgrade(request: IncomingMessage, connection: Duplex, head: Buffer): boolean
}

/** A foreign site can point its own name at this machine; the Host header gives it away. */
const namesLoopback = ({ headers }: IncomingMessage) =>
  /^(127\.0\.0\.1|localhost)(:\d+)?$/.test(headers.host ?? '')

/** Admits this machine's own browser. */
export const loopbackGate: Gate = {
  admits(request, response) {
    if (namesLoopback(request)) return true
    response.writeHead(403).end()
    return false
  },
  // Any site may open a websocket to loopback, but its browser sends the true Origin.
  admitsUpgrade: (request) =>
    namesLoopback(request) && request.headers.origin === `http://${request.headers.host}`,
}

/** The only place where routes meet a server, so none can be reached past the gate. */
export function serveBehind(gate: Gate, routes: Routes, server: Server) {
  server.on('request', (request, response) => {
    if (gate.admits(request, response)) routes.answer(request, response)
  })
  server.on('upgrade', (request: IncomingMessage, connection: Duplex, head: Buffer) => {
    if (gate.admitsUpgrade(request) && routes.upgrade(request, connection, head)) return
    connection.on('error', () => connection.destroy())
    connection.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n', () => connection.destroy())
  })
}
