import type { WebSocket } from 'ws'
import { limits, overhead } from './limits'

/** Sends on a websocket, and cuts it when its other end has left too much unread. Never throws. */
export function outbox(socket: WebSocket) {
  let unread = 0
  return (data: string | Uint8Array, onGone?: () => void) => {
    // A close frame would only queue behind the rest.
    if (unread > limits.unread) socket.terminate()
    if (socket.readyState !== socket.OPEN) return onGone?.()

    const size = Buffer.byteLength(data) + overhead.piece
    unread += size
    socket.send(data, () => {
      unread -= size
      onGone?.()
    })
  }
}
