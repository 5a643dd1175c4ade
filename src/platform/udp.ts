import { openChannel, type Channel } from './channel'

interface UdpResult {
  /** "0": receiving has started; "1": it has stopped, or could not start. */
  status?: '0' | '1'
  text?: string
  hex?: string
  /** The sender of the datagram. */
  address?: string
}

let channel: Channel | undefined
let report: ((result: UdpResult) => void) | undefined

function stopReporting() {
  const last = report
  report = undefined
  last?.({ status: '1' })
}

function sharedChannel() {
  return (channel ??= openChannel<UdpResult>('udp', {
    onMessage: (result) => report?.(result),
    onClose() {
      channel = undefined
      stopReporting()
    },
  }))
}

export const udp = {
  /** A datagram that can't be sent is lost silently. */
  send(text: string, address: string, port: number | string) {
    sharedChannel().send({ type: 'send', text, address, port: Number(port) })
  },

  /** Opens the one receiving port, in place of an earlier one. */
  bind(port: number | string, onResult: (result: UdpResult) => void) {
    report = onResult
    sharedChannel().send({ type: 'bind', port: Number(port) })
  },

  close() {
    channel?.send({ type: 'close' })
    stopReporting()
  },
}
