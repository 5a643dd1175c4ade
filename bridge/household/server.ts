import type { Server } from 'node:http'
import { createSecureServer, Http2ServerResponse } from 'node:http2'
import type { Socket } from 'node:net'
import type { SecureContextOptions, Server as TlsServer } from 'node:tls'

/** A new connection costs a phone two more round trips. */
const IDLE_TIME = 5 * 60_000
/** In MB, of replies that a phone has not taken yet. Past it, that phone's further requests are refused. */
const SESSION_MEMORY = 64

/** All phones know these curves. On slower ones, a few hundred handshakes a second would keep this computer busy. */
export const tlsOptions = (pair: SecureContextOptions) => ({ ...pair, ecdhCurve: 'X25519:P-256' })

/** The routes chain on `setHeader`, which gives nothing back over HTTP/2. */
class Response extends Http2ServerResponse {
  override setHeader(...header: Parameters<Http2ServerResponse['setHeader']>) {
    super.setHeader(...header)
    return this
  }
}

/**
 * An HTTP/2 server that looks like a plain one to the routes. Over HTTP/1.1 a browser opens six connections
 * to a server: a pad's six live cameras would take them all, and no screen or picture could be loaded.
 * The channels to the facilities still come over HTTP/1.1.
 */
export function secureServer(pair: SecureContextOptions) {
  const server = createSecureServer({
    ...tlsOptions(pair),
    allowHTTP1: true,
    maxSessionMemory: SESSION_MEMORY,
    Http2ServerResponse: Response,
  })
  server.setTimeout(IDLE_TIME)
  server.on('request', ({ headers }) => (headers.host = headers[':authority'] ?? headers.host))

  const connections = new Set<Socket>()
  server.on('connection', (connection: Socket) => {
    connections.add(connection.on('close', () => connections.delete(connection)))
  })
  const closeAllConnections = () => connections.forEach((connection) => connection.destroy())
  return Object.assign(server, { closeAllConnections }) as unknown as Server & TlsServer
}
