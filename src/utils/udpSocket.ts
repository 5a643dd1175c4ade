import { udp } from '@/platform/udp'

/** Datagrams get lost, so each goes out three times. */
const REPEATS = [500, 1000]

/** Broadcasts on the home's network and receives the answers. The last callback assigned wins. */
export const udpSocket = {
  recBroadcastStatus: undefined as ((status: '0' | '1') => void) | undefined,
  recBroadcastMsgCallBack: undefined as ((text: string, address: string) => void) | undefined,
  recBroadcastHexMsgCallBack: undefined as ((hex: string, address: string) => void) | undefined,

  sendBroadcast(text: string, address: string, port: string | number) {
    const send = () => udp.send(text, address, Number(port))
    send()
    for (const delay of REPEATS) setTimeout(send, delay)
  },

  bindBroadcast(port: string | number) {
    udp.bind(Number(port), ({ status, text, hex, address = '' }) => {
      if (status !== undefined) udpSocket.recBroadcastStatus?.(status)
      if (text !== undefined) udpSocket.recBroadcastMsgCallBack?.(text, address)
      if (hex !== undefined) udpSocket.recBroadcastHexMsgCallBack?.(hex, address)
    })
  },

  closeBroadcast: () => udp.close(),
}
