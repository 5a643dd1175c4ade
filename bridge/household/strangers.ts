// What the bridge holds for those who aren't paired: too little for anybody on the Wi-Fi to stop it.
import type { IncomingHttpHeaders, IncomingMessage, Server } from 'node:http'
import type { Socket } from 'node:net'
import type { TLSSocket } from 'node:tls'
import { limits } from '../limits'

/** Nobody hears of bytes that carry nothing, such as new keys for the encryption. They cost this computer most. */
const COUNTING_PERIOD = 50

interface Stranger {
  name: string
  connection: Socket
}

/** The same for a connection and for the socket that a request knows, which is wrapped in TLS. */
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

const hasSaidTooMuch = ({ bytesRead }: Socket) => bytesRead > limits.strangersBytes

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
  const phones = new WeakSet<Socket>()

  server.on('connection', (connection: Socket) => {
    const name = nameOf(connection)
    const stranger = { name, connection }
    strangers.set(name, stranger)
    connection.on('close', () => strangers.get(name) === stranger && strangers.delete(name))
    if (strangers.size <= limits.strangers) return
    const oldest = oldestOfLargestCrowd(strangers.values())
    strangers.delete(oldest.name)
    oldest.connection.destroy()
  })

  for (const event of ['request', 'upgrade']) {
    server.on(event, ({ socket, headers }: IncomingMessage) => {
      if (phones.has(socket) || !isPaired(headers)) return
      phones.add(socket)
      strangers.delete(nameOf(socket))
    })
  }

  // Node reads all requests in a packet, even when the first has cut the connection, so they are counted before. A
  // phone's packet may hold several, too: HTTP/1.1 lets a browser ask on before it has an answer. Node also reads on
  // when a connection was reset or cut, which then has no address left to know it by.
  server.on('secureConnection', (socket: TLSSocket) => {
    let requests = 0
    /** Of the last packet: the end of a request may come in two. */
    let lastBytes = ''
    socket.prependListener('data', (packet: Buffer) => {
      if (phones.has(socket)) return
      const text = lastBytes + packet.toString('latin1')
      requests += text.split('\r\n\r\n').length - 1
      lastBytes = text.slice(-3)
      const speaksHttp2 = text.startsWith('PRI * HTTP/2.0\r\n')
      if (!speaksHttp2 && requests <= limits.strangersRequests && !hasSaidTooMuch(socket)) return
      socket.destroy()
      packet.fill(0)
    })
  })

  function cutTalkers() {
    for (const { connection } of strangers.values()) if (hasSaidTooMuch(connection)) connection.destroy()
  }
  setInterval(cutTalkers, COUNTING_PERIOD).unref()
  limitNewcomers(server)
}
