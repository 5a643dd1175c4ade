import { once } from 'node:events'
import { connect, createServer, type AddressInfo, type Socket } from 'node:net'

const ROUND_TRIP = 30
const BYTES_PER_MS = 20_000_000 / 8 / 1000
const PACKET = 16 * 1024

/**
 * One direction of the link, which all connections share. Returns the arrival time of so many bytes sent at a
 * given time.
 */
function lane() {
  let freeAt = 0
  return (bytes: number, sentAt: number) => {
    freeAt = Math.max(freeAt, sentAt) + bytes / BYTES_PER_MS
    return freeAt + ROUND_TRIP / 2
  }
}

function carry(from: Socket, to: Socket, arrivalOf: ReturnType<typeof lane>, notBefore = 0) {
  let delivered = Promise.resolve()
  function deliver(bytes: number, action: () => void) {
    const arrival = arrivalOf(bytes, performance.now()) + Math.max(notBefore - performance.now(), 0)
    delivered = delivered.then(async () => {
      const wait = arrival - performance.now()
      if (wait > 0) await new Promise((resolve) => setTimeout(resolve, wait))
      action()
    })
  }
  from.on('data', (data) => {
    for (let at = 0; at < data.length; at += PACKET) {
      const packet = data.subarray(at, at + PACKET)
      deliver(packet.length, () => to.write(packet))
    }
  })
  from.on('error', () => from.destroy()).on('close', () => deliver(0, () => to.end()))
}

/**
 * A network link of 30 ms and 20 Mbit/s to a server on loopback. Unlike the browser's own throttle, it counts
 * handshakes, and a websocket's bytes as they travel.
 */
export async function overWifi(url: string) {
  const [up, down] = [lane(), lane()]
  const server = createServer({ noDelay: true }, (phone) => {
    const bridge = connect({ host: '127.0.0.1', port: Number(new URL(url).port), noDelay: true })
    carry(phone, bridge, up, performance.now() + ROUND_TRIP)
    carry(bridge, phone, down)
  })
  await once(server.listen(0, '127.0.0.1').unref(), 'listening')
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
}
