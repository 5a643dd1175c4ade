import { createSocket } from 'node:dgram'
import * as v from 'valibot'
import { isGatewayHost } from '../addresses'
import { defineFacility } from '../facility'
import { sharePort } from '../sharedPort'

const EVERYBODY = '255.255.255.255'
const SEARCH_PORT = 9682
const ANSWER_PORT = 9683
/** A search sends three, and each takes a socket for a moment. */
const MOST_UNDER_WAY = 100

const Message = v.variant('type', [
  v.object({ type: v.literal('send'), text: v.string(), address: v.string(), port: v.literal(SEARCH_PORT) }),
  v.object({ type: v.literal('bind'), port: v.literal(ANSWER_PORT) }),
  v.object({ type: v.literal('close') }),
])

/** The datagrams of the search for gateways, and no others. */
export const udp = defineFacility(Message, (channel) => {
  const { searchAddress } = channel.settings
  let stopReceiving: (() => void) | undefined
  let underWay = 0

  function receive(port: number) {
    stopReceiving?.()
    stopReceiving = sharePort(searchAddress, port, {
      onOpen: () => channel.send({ status: '0' }),
      onDatagram: (bytes, address) =>
        channel.send({ text: bytes.toString(), hex: bytes.toString('hex'), address }),
      onFailure: () => channel.send({ status: '1' }),
    })
  }

  function send(text: string, address: string, port: number) {
    if (address !== EVERYBODY && !isGatewayHost(address, channel.settings)) throw new Error('Not a gateway')
    if (++underWay > MOST_UNDER_WAY) throw new Error('Too many datagrams')
    const sender = createSocket('udp4')
      .on('error', () => sender.close())
      .on('close', () => underWay--)
    // Bound before it sends: a broadcast from 127.0.0.1 stays on this machine, an unbound one would leave it.
    sender.bind(0, searchAddress, () => {
      sender.setBroadcast(true)
      sender.send(text, port, address, (error) => {
        // macOS can't broadcast on loopback; its one simulated gateway lives at 127.0.0.1.
        if (error && searchAddress === '127.0.0.1')
          sender.send(text, port, searchAddress, () => sender.close())
        else sender.close()
      })
    })
  }

  channel.ended.addEventListener('abort', () => stopReceiving?.())
  return (message) => {
    if (message.type === 'send') send(message.text, message.address, message.port)
    else if (message.type === 'bind') receive(message.port)
    else stopReceiving?.()
  }
})
