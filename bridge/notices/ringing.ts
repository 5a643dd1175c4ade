import { endOfRinging, readSignal } from '../../src/utils/calls/signals'
import type { LineAddress, LineListener, Lines } from '../lines'
import { LONGEST_RING } from './wording'

const KEEPALIVE_PERIOD = 5000
/** What the app says when its user answers, declines or hangs up. */
const DEALT_WITH = ['__join', '__reject', '__leave']

/**
 * Waits with the signalling service, as the app's page would, until the ring is over. The service speaks to one socket
 * of a phone, so a page that shows the call shares the line. It may also fall asleep over it. Without an address there
 * is no service.
 */
export function followRing(
  lines: Lines,
  address: LineAddress | undefined,
  room: string,
  onOver: (reason: string) => void,
) {
  let keepalive: NodeJS.Timeout | undefined
  const listener: LineListener = {
    onOpen(send) {
      send(JSON.stringify({ eventName: '__wait_jion_room', data: { room } }))
      keepalive = setInterval(() => send(JSON.stringify('ping')), KEEPALIVE_PERIOD)
    },
    onText(text) {
      const signal = readSignal(text)
      const reason = signal && signal.eventName !== '__error' && endOfRinging(signal)
      if (reason) end(reason)
    },
    onSent: (text) => void (DEALT_WITH.includes(readSignal(text)?.eventName ?? '') && stop()),
    // Without the service, the ring is over when nobody waits any more.
    onClose: () => clearInterval(keepalive),
  }
  const line = address && lines.join(address, listener)
  const timer = setTimeout(end, LONGEST_RING * 1000, '').unref()

  function stop() {
    clearTimeout(timer)
    clearInterval(keepalive)
    line?.leave()
  }
  function end(reason: string) {
    stop()
    onOver(reason)
  }
  return stop
}
