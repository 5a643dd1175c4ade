import type { WebSocket } from 'ws'

const PERIOD = 25_000

/**
 * Pings an open websocket, since proxies cut a quiet one after a minute, and ends it when its other end has gone
 * without a word. A page notices the same by itself: see src/platform/pulse.ts.
 */
export function keepAlive(socket: WebSocket) {
  // The small server of a gateway may know no pings.
  let knowsPings = false
  let isAsked = false
  function ask() {
    if (isAsked && knowsPings) return socket.terminate()
    isAsked = true
    socket.ping()
  }
  ask()
  const timer = setInterval(ask, PERIOD)
  socket
    .on('pong', () => {
      knowsPings = true
      isAsked = false
    })
    .on('close', () => clearInterval(timer))
}
