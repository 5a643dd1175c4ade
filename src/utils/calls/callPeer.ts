import { captureMedia, releaseMedia } from '@/platform/camera'
import { openPeer, type Peer } from '@/platform/peer'
import { requestPermission } from '@/platform/permissions'
import { system, windowSize } from '@/platform/system'
import { settings } from '@/settings'
import { log } from '@/utils/log'
import { asText, asWholeNumber } from '@/utils/values'
import type { SignalMessage, Signals } from './signals'

const RELAY_PORT = 3478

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

function captureFrontCamera() {
  const { width, height } = windowSize.value
  return captureMedia({
    audio: { noiseSuppression: true, echoCancellation: true },
    video: { facingMode: { exact: 'user' }, width: { ideal: width }, height: { ideal: height } },
  })
}

interface CallPeerListener {
  onStream(stream: MediaStream): void
  onFailure(step: 'capture' | 'answer'): void
}

/** The media of an answered call: opens camera and microphone, joins the room and answers the station. */
export function startCallPeer(signals: Signals, listener: CallPeerListener) {
  let local: MediaStream | undefined
  let peer: Peer | undefined
  let isClosed = false

  async function start() {
    // A refusal shows when the capture fails.
    for (const permission of ['CAMERA', 'RECORD_AUDIO'] as const) {
      if (system.platform === 'android') await requestPermission(permission)
      if (isClosed) return
    }
    local = await captureFrontCamera()
    if (isClosed) return releaseMedia(local)
    peer = openPeer(iceServers(), local, {
      onCandidate: signals.candidate,
      onStream(stream) {
        log('ontrack')
        listener.onStream(stream)
      },
    })
    signals.join()
  }

  async function answer(offer: string) {
    if (!peer) throw new Error('The offer came before the app had joined')
    const sdp = await peer.answer(offer)
    if (!isClosed) signals.answer(sdp)
  }

  const failed = (step: 'capture' | 'answer', tag: string) => (error: unknown) => {
    log(tag, error)
    if (!isClosed) listener.onFailure(step)
  }

  start().catch(failed('capture', '[通话采集失败]'))

  return {
    handleSignal({ eventName, data }: SignalMessage) {
      if (eventName === '__offer') answer(asText(data.sdp)).catch(failed('answer', 'onOfferError: '))
      if (eventName !== '__ice_candidate') return
      log('[onice]')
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
      peer?.close()
      peer = undefined
      releaseMedia(local)
    },
  }
}
