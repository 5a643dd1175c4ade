import { log } from '@/utils/log'
import { udpSocket } from '@/utils/udpSocket'
import { asText, isRecord, parseJson } from '@/utils/values'

export interface GatewayEntry {
  id: string
  /** "wifi", "knx", or whatever word the gateway uses for its kind. */
  type: string
  address: string
}

const SEARCH_TIME = 5000

const hex2a = (hex: string) => hex.replace(/../g, (pair) => String.fromCharCode(parseInt(pair, 16)))

/** The gateway that a datagram announces, or nothing when it is no such answer. */
export function readGateway(hex: string, address: string): GatewayEntry | undefined {
  const text = hex2a(hex)
  const reply = text.includes('gwid') ? parseJson(text) : undefined
  if (!isRecord(reply)) return undefined
  const datatype = asText(reply.datatype)
  return {
    id: asText(reply.gwid) || text.slice(5),
    type: datatype === 'zigbee' ? 'wifi' : datatype || asText(reply.gwtype) || 'knx',
    address,
  }
}

/** Asks the home's network for gateways and reports each answer, for 5 s or until it is aborted. */
export function searchGateways(onFound: (gateway: GatewayEntry) => void, signal: AbortSignal) {
  return new Promise<void>((resolve) => {
    const timer = setTimeout(stop, SEARCH_TIME)
    function stop() {
      clearTimeout(timer)
      signal.removeEventListener('abort', stop)
      udpSocket.closeBroadcast()
      udpSocket.recBroadcastHexMsgCallBack = undefined
      resolve()
    }
    signal.addEventListener('abort', stop)

    udpSocket.recBroadcastStatus = (status) => log('[网关搜索]', { status })
    udpSocket.recBroadcastHexMsgCallBack = (hex, address) => {
      const gateway = readGateway(hex, address)
      if (gateway) onFound(gateway)
    }
    // Listening comes first, or the quickest answer would find no open port.
    udpSocket.bindBroadcast('9683')
    udpSocket.sendBroadcast('get_gateway_id', '255.255.255.255', '9682')
  })
}
