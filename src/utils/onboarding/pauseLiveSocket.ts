import { session } from '@/utils/session'
import { liveSocket } from '@/utils/websocket/websocket'

/** Time for the phone to rejoin its network after a gateway's hotspot. */
const REOPEN_DELAY = 3500

let reopening: ReturnType<typeof setTimeout> | undefined

/** Closes the live socket, and returns a function that reopens it. The reopening outlives any screen. */
export function pauseLiveSocket() {
  clearTimeout(reopening)
  liveSocket.close()
  return () => {
    reopening = setTimeout(() => liveSocket.wsUrl === '' && session.connect(), REOPEN_DELAY)
  }
}
