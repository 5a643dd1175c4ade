import { randomInt } from 'node:crypto'
import { createSocket, type RemoteInfo, type Socket } from 'node:dgram'
import { once } from 'node:events'
import type { DiscoveryReply } from '../../src/types/deviceRecords'
import { homePlans, type HomeKind } from '../homes'
import { listen, type Site } from './server'
import type { Gateway } from './world'

const REQUEST_PORT = 8180
const SOCKET_PORT = 8182
const SEARCH_PORT = 9682
const ANSWER_PORT = 9683

interface Closable {
  close(): unknown
}

export const closeAll = async (things: Closable[]) =>
  void (await Promise.all(things.map((thing) => thing.close())))

/** The gateways at these addresses, or nothing when one of their ports can't be had. */
async function listenAt(site: Site, addresses: string[]) {
  const kinds: HomeKind[] = ['wifi', 'knx']
  const gateways = kinds.flatMap((kind, at): Gateway[] => {
    const address = addresses[at]
    return address ? [{ kind, gwid: homePlans[kind].gwid, address }] : []
  })
  const servers: Closable[] = []
  try {
    for (const gateway of gateways) {
      servers.push(
        await listen(site, { name: 'gateway', gateway, only: 'requests' }, gateway.address, REQUEST_PORT),
      )
      servers.push(
        await listen(site, { name: 'gateway', gateway, only: 'socket' }, gateway.address, SOCKET_PORT),
      )
    }
  } catch {
    return void (await closeAll(servers))
  }
  site.world.gateways = gateways
  return servers
}

async function bind(address: string) {
  const socket = createSocket({ type: 'udp4', reuseAddr: true })
  try {
    await once(socket.bind(SEARCH_PORT, address), 'listening')
    // A datagram that can't be delivered is lost, as on a real network.
    return socket.on('error', () => {})
  } catch {
    return void socket.close()
  }
}

async function listenForSearch(site: Site, gateway: Gateway): Promise<Socket[]> {
  const own = await bind(gateway.address)
  if (!own) return []
  const isKnx = gateway.kind === 'knx'
  const reply: DiscoveryReply = {
    gwid: gateway.gwid,
    gwtype: gateway.kind,
    datatype: isKnx ? 'knx' : 'zigbee',
  }

  function answer(message: Buffer, { address }: RemoteInfo) {
    if (message.toString() !== 'get_gateway_id' || !address.startsWith('127.')) return
    const given = site.searchAnswers[gateway.kind]
    if (given !== false) own?.send(given ?? JSON.stringify(reply), ANSWER_PORT, address)
  }
  // A socket bound to the gateway's own address receives no broadcast, but the answer must come from it.
  const everybody = await bind('255.255.255.255')
  return (everybody ? [own, everybody] : [own]).map((socket) => socket.on('message', answer))
}

/** Starts both gateways on loopback addresses of their own, or one at 127.0.0.1 where there are no others. */
export async function startGateways(site: Site, search: boolean) {
  const pair = (network: string) => [`${network}.2`, `${network}.3`]
  const own = Array.from({ length: 5 }, () => pair(`127.${randomInt(1, 255)}.${randomInt(1, 255)}`))

  for (const addresses of [...(search ? [pair('127.0.0')] : []), ...own, ['127.0.0.1']]) {
    const servers = await listenAt(site, addresses)
    if (!servers) continue
    for (const gateway of search ? site.world.gateways : [])
      servers.push(...(await listenForSearch(site, gateway)))
    return servers
  }
  return []
}
