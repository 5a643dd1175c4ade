// What the bridge holds for those who aren't paired: too little for anybody on the Wi-Fi to stop it.
import type { IncomingHttpHeaders, IncomingMessage, Server } from 'node:http'
import type { ServerHttp2Stream } from 'node:http2'
import type { Socket } from 'node:net'
import type { TLSSocket } from 'node:tls'
import { limits } from '../limits'

interface Stranger {
  name: string
  connection: Socket
  requests: number
}

/** The same for a connection and for the socket that a request knows, which is wrapped in TLS or HTTP/2. */
const nameOf = ({ remoteAddress, remotePort, localAddress }: Socket) =>
  `${remoteAddress} ${remotePort} ${localAddress}`

/** A handshake costs far more than a refusal, so whoever comes too often is cut before it begins. */
function limitNewcomers(server: Server) {
  const newcomers = new Map<string | undefined, number>()
  setInterval(() => newcomers.clear(), 1000).unref()

  const listeners = server.listeners('connection')
  server.removeAllListeners('connection').on('connection', (connection: Socket) => {
    const { remoteAddress } = connection
    const count = (newcomers.get(remoteAddress) ?? 0) + 1
    newcomers.set(remoteAddress, count)
    if (count > limits.newcomers) connection.destroy()
    else listeners.forEach((listener) => listener.call(server, connection))
  })
}

const hasSaidTooMuch = ({ requests, connection }: Stranger) =>
  requests > limits.strangersRequests || connection.bytesRead > limits.strangersBytes

function oldestOfLargestCrowd(strangers: Iterable<Stranger>) {
  const crowds = new Map<string | undefined, Stranger[]>()
  for (const stranger of strangers) {
    const { remoteAddress } = stranger.connection
    const crowd = crowds.get(remoteAddress)
    if (crowd) crowd.push(stranger)
    else crowds.set(remoteAddress, [stranger])
  }
  return [...crowds.values()].reduce((one, other) => (other.length > one.length ? other : one))[0]!
}

/**
 * A connection is a stranger's until a request on it is from a paired phone. When there are too many, the oldest is
 * cut and never the newest: a phone shows its pairing at once, so it gets in during a flood. The address with the
 * most of them gives one up, so that a flood costs phones at other addresses none of theirs.
 */
export function limitStrangers(server: Server, isPaired: (headers: IncomingHttpHeaders) => boolean) {
  const strangers = new Map<string, Stranger>()

  server.on('connection', (connection: Socket) => {
    const name = nameOf(connection)
    const stranger = { name, connection, requests: 0 }
    strangers.set(name, stranger)
    connection.on('close', () => strangers.get(name) === stranger && strangers.delete(name))
    if (strangers.size <= limits.strangers) return
    const oldest = oldestOfLargestCrowd(strangers.values())
    strangers.delete(oldest.name)
    oldest.connection.destroy()
  })

  function meet(socket: Socket, headers: IncomingHttpHeaders, cut: () => void) {
    const name = nameOf(socket)
    const stranger = strangers.get(name)
    if (!stranger) return
    stranger.requests++
    if (isPaired(headers)) strangers.delete(name)
    else if (hasSaidTooMuch(stranger)) cut()
  }
  // Not every stream of HTTP/2 becomes a request.
  server.on('stream', ({ session }: ServerHttp2Stream, headers: IncomingHttpHeaders) => {
    if (session) meet(session.socket, headers, () => session.destroy())
  })
  for (const event of ['request', 'upgrade']) {
    server.on(event, (request: IncomingMessage) => {
      if (request.httpVersionMajor === 1) meet(request.socket, request.headers, () => request.destroy())
    })
  }

  // Over HTTP/1.1, Node reads all requests in a packet, even when the first has cut the connection. No browser
  // sends a second one before it has the first one's answer.
  server.on('secureConnection', (socket: TLSSocket) => {
    if (socket.alpnProtocol === 'h2') return
    socket.prependListener('data', (packet: Buffer) => {
      const stranger = strangers.get(nameOf(socket))
      if (!stranger) return
      const end = packet.indexOf('\r\n\r\n')
      const isAlone = end < 0 || end + 4 === packet.length
      if (isAlone && !hasSaidTooMuch(stranger)) return
      socket.destroy()
      packet.fill(0)
    })
  })
  limitNewcomers(server)
}
