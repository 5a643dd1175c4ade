import { createServer } from 'node:https'
import type { Socket } from 'node:net'
import type { SecureContextOptions } from 'node:tls'

/** A new connection costs a phone three more round trips. */
const IDLE_TIME = 5 * 60_000

/** All phones know these curves. On slower ones, a few hundred handshakes a second would keep this computer busy. */
export const tlsOptions = (pair: SecureContextOptions) => ({ ...pair, ecdhCurve: 'X25519:P-256' })

/** Speaks HTTP/1.1 alone: strangers can end Node's HTTP/2. */
export function secureServer(pair: SecureContextOptions) {
  const server = createServer({ ...tlsOptions(pair), keepAliveTimeout: IDLE_TIME })

  // Node's own list lacks those that are still in their handshake.
  const connections = new Set<Socket>()
  server.on('connection', (connection: Socket) => {
    connections.add(connection.on('close', () => connections.delete(connection)))
  })
  server.closeAllConnections = () => connections.forEach((connection) => connection.destroy())
  return server
}
