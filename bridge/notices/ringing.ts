import { WebSocket } from 'ws'
import { endOfRinging, readSignal, signallingAddress } from '../../src/utils/calls/signals'
import { limits } from '../limits'
import { LONGEST_RING } from './wording'

const KEEPALIVE_PERIOD = 5000

interface Ringing {
  signallingUrl: string
  /** The app's client id, by which the service knows the phone. */
  cid: string
  token: string
  room: string
}

/**
 * Waits with the service, as the app's page would, until the ring is over. Stop it when the phone's own page comes:
 * the service speaks to one socket of a phone.
 */
export function followRing({ signallingUrl, cid, token, room }: Ringing, onOver: (reason: string) => void) {
  const socket = new WebSocket(signallingAddress(signallingUrl, cid), {
    headers: { token },
    maxPayload: limits.frame,
  })
  let keepalive: NodeJS.Timeout | undefined
  const timer = setTimeout(stop, LONGEST_RING * 1000).unref()

  function stop() {
    clearTimeout(timer)
    clearInterval(keepalive)
    socket.removeAllListeners('message').close()
  }

  socket
    .on('open', () => {
      socket.send(JSON.stringify({ eventName: '__wait_jion_room', data: { room } }))
      keepalive = setInterval(() => socket.send(JSON.stringify('ping')), KEEPALIVE_PERIOD)
    })
    .on('message', (data) => {
      const signal = readSignal(String(data))
      const reason = signal && signal.eventName !== '__error' && endOfRinging(signal)
      if (!reason) return
      stop()
      onOver(reason)
    })
    .on('error', stop)
    .on('close', stop)
  return stop
}
