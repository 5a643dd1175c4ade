// A page that restarts into a new build would miss frames for a moment. Its sockets stay open here, and the
// page that follows gets them with all that came since.
import type { RawData, WebSocket } from 'ws'
import { limits, overhead } from './limits'

const LONGEST_HOLD = 60_000

const holds = new Map<string, { socket: WebSocket; texts: string[]; stop(): void }>()

/** Records the socket's frames from now on. `onLapse` is called when nobody has come for them in time. */
export function holdSocket(key: string, socket: WebSocket, onLapse: () => void) {
  takeHeldSocket(key)
  const texts: string[] = []
  let size = 0

  function record(data: RawData) {
    const text = String(data)
    texts.push(text)
    size += Buffer.byteLength(text) + overhead.piece
    if (size > limits.held) lapse()
  }
  function stop() {
    holds.delete(key)
    clearTimeout(timer)
    socket.off('message', record)
  }
  function lapse() {
    stop()
    onLapse()
  }

  const timer = setTimeout(lapse, LONGEST_HOLD).unref()
  socket.on('message', record)
  holds.set(key, { socket, texts, stop })
}

/** Ends a hold, and returns its socket, which may have closed meanwhile, and its frames. */
export function takeHeldSocket(key: string) {
  const held = holds.get(key)
  held?.stop()
  return held
}
