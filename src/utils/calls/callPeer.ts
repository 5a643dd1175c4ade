/*
 * Runs the media side of one call. Starting it asks for permissions, captures the front camera and
 * microphone, opens a peer with that stream and then joins the room. From then on the caller feeds
 * incoming signals to `handleSignal`: an offer is answered through `signals`, a candidate goes to
 * the peer. The stream and failures come back through the listener. Every asynchronous step shares
 * `isClosed`, so that `close` also stops work still under way.
 */
import { captureMedia, releaseMedia } from '@/platform/camera'
import { openPeer, type Peer } from '@/platform/peer'
import { requestPermission } from '@/platform/permissions'
import { system, windowSize } from '@/platform/system'
import { settings } from '@/settings'
import { log } from '@/utils/log'
import { asText, asWholeNumber } from '@/utils/values'
import type { SignalMessage, Signals } from './signals'

const RELAY_PORT = 3478
/** A picture that stands still for longer would pass for a live one. */
const LONGEST_GAP = 5000

/**
 * Without a host the list is empty, and the connection has no relay to fall back on. The settings
 * are read at each call, not once at loading.
 */
export function iceServers({ turnHost, turnUser, turnCredential } = settings): RTCIceServer[] {
  if (turnHost === '') return []
  const relay = `${turnHost}:${RELAY_PORT}`
  return [
    {
      urls: [`turn:${relay}?transport=udp`, `turn:${relay}?transport=tcp`],
      username: turnUser,
      credential: turnCredential,
    },
    { urls: `stun:${relay}` },
  ]
}

/**
 * `exact` makes the capture fail on a device without a front camera instead of taking another one;
 * the size is only a wish.
 */
function captureFrontCamera() {
  const { width, height } = windowSize.value
  return captureMedia({
    audio: { noiseSuppression: true, echoCancellation: true },
    video: { facingMode: { exact: 'user' }, width: { ideal: width }, height: { ideal: height } },
  })
}

interface CallPeerListener {
  /** Nothing while the connection is away. */
  onStream(stream?: MediaStream): void
  onFailure(step: 'capture' | 'connection'): void
}

/** The media of an answered call: opens camera and microphone, joins the room and answers the station. */
export function startCallPeer(signals: Signals, listener: CallPeerListener) {
  let local: MediaStream | undefined
  let peer: Peer | undefined
  let remote: MediaStream | undefined
  let gap: ReturnType<typeof setTimeout> | undefined
  let isClosed = false

  function followConnection(state: RTCPeerConnectionState) {
    if (state === 'connected' || state === 'failed') {
      // A state in between, such as a brief disconnection, starts one timer, and `??=` keeps
      // further ones from prolonging it. Disconnected at 0 s and connecting at 3 s still clears
      // the picture at 5 s.
      clearTimeout(gap)
      gap = undefined
      listener.onStream(state === 'connected' ? remote : undefined)
    } else gap ??= setTimeout(() => listener.onStream(), LONGEST_GAP)
    if (state === 'failed') failed('connection', '[通话中断]')('The connection failed')
  }

  async function start() {
    // A refusal shows when the capture fails.
    for (const permission of ['CAMERA', 'RECORD_AUDIO'] as const) {
      if (system.platform === 'android') await requestPermission(permission)
      if (isClosed) return
    }
    local = await captureFrontCamera()
    // `close` found no stream to release if it ran during the capture, so the camera is let go
    // here.
    if (isClosed) return releaseMedia(local)
    peer = openPeer(iceServers(), local, {
      onCandidate: signals.candidate,
      onStream(stream) {
        log('ontrack')
        listener.onStream((remote = stream))
      },
      onState: followConnection,
      onRelayError: (error) => log('[中继错误]', error),
    })
    // Joining comes last, because an offer needs the peer to be there.
    signals.join()
  }

  async function answer(offer: string) {
    if (!peer) throw new Error('The offer came before the app had joined')
    const sdp = await peer.answer(offer)
    if (!isClosed) signals.answer(sdp)
  }

  const failed = (step: 'capture' | 'connection', tag: string) => (error: unknown) => {
    log(tag, error)
    if (!isClosed) listener.onFailure(step)
  }

  // This also catches what opening the peer or joining throws, so those count as a capture failure
  // too.
  start().catch(failed('capture', '[通话采集失败]'))

  return {
    handleSignal({ eventName, data }: SignalMessage) {
      if (eventName === '__offer') answer(asText(data.sdp)).catch(failed('connection', 'onOfferError: '))
      if (eventName !== '__ice_candidate') return
      log('[onice]')
      // A label of 0 stays 0, while an empty id becomes null.
      peer?.addCandidate({
        candidate: asText(data.candidate),
        label: asWholeNumber(data.label) ?? null,
        id: asText(data.id) || null,
      })
    },
    hasJoined: () => peer !== undefined,
    /** Also releases a camera that is still being opened. */
    close() {
      isClosed = true
      clearTimeout(gap)
      peer?.close()
      peer = undefined
      releaseMedia(local)
    },
  }
}
