import { endOfRinging, readSignal } from '../../src/utils/calls/signals'
import type { LineAddress, Lines } from '../lines'
import { LONGEST_RING } from './wording'

const KEEPALIVE_PERIOD = 5000

/**
 * Waits with the signalling service, as the app's page would, until the ring is over. The service speaks to one socket
 * of a phone, so a page that takes the call shares the line, and whoever leaves it has dealt with the ring.
 */
export function followRing(
  lines: Lines,
  address: LineAddress,
  room: string,
  onOver: (reason: string) => void,
) {
  let keepalive: NodeJS.Timeout | undefined
  const line = lines.join(address, {
    onOpen(send) {
      send(JSON.stringify({ eventName: '__wait_jion_room', data: { room } }))
      keepalive = setInterval(() => send(JSON.stringify('ping')), KEEPALIVE_PERIOD)
    },
    onText(text) {
      const signal = readSignal(text)
      const reason = signal && signal.eventName !== '__error' && endOfRinging(signal)
      if (reason) end(reason)
    },
    onPageGone: stop,
    // Without the service, the ring is over when nobody waits any more.
    onClose: () => clearInterval(keepalive),
  })
  const timer = setTimeout(end, LONGEST_RING * 1000, '').unref()

  function stop() {
    clearTimeout(timer)
    clearInterval(keepalive)
    line.leave()
  }
  function end(reason: string) {
    stop()
    onOver(reason)
  }
  return stop
}
