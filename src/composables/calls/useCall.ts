import { onScopeDispose, shallowRef } from 'vue'
import { useTimers } from '@/composables/useTimers'
import { toast } from '@/platform/feedback'
import { startCallPeer } from '@/utils/calls/callPeer'
import { errorText, readSignal, signalsOf, type Call } from '@/utils/calls/signals'
import { log } from '@/utils/log'
import type { SignallingSocket } from '@/utils/websocketUntil'

const HANG_UP_TIME = 500
/** How long the leave signal may wait for a socket that is still opening. */
const LONGEST_LEAVE_WAIT = 2000

const FAILURE_TEXTS = { capture: '未授权摄像头权限或麦克风权限!', connection: '通话连接失败!' }

/** A step of the app's own failed, the service reported an error, or the other side hung up. */
export type CallEnding = 'capture' | 'connection' | 'error' | 'left'

interface CallListener {
  /** The first thing that ended the call, with its text for the user. Nothing is closed yet. */
  onEnding(ending: CallEnding, text: string): void
  /** After `hangUp`, when all is closed. */
  onHungUp(): void
}

/** An answered call. Pass the socket's frames to `handleSignal`; camera and microphone end with the screen. */
export function useCall(call: Call, socket: SignallingSocket, listener: CallListener) {
  const signals = signalsOf(call, socket)
  const timers = useTimers()
  const stream = shallowRef<MediaStream>()
  let ending: CallEnding | undefined
  let isHungUp = false

  function end(reason: CallEnding, text: string) {
    if (ending || isHungUp) return
    ending = reason
    dropUnjoined()
    listener.onEnding(reason, text)
  }

  const peer = startCallPeer(signals, {
    onStream: (remote) => (stream.value = remote),
    onFailure: (step) => end(step, FAILURE_TEXTS[step]),
  })
  onScopeDispose(peer.close)

  /** A call that ends while the camera is opening must not join the room after all. */
  function dropUnjoined() {
    if (!peer.hasJoined()) peer.close()
  }

  function handleSignal(text: string) {
    const signal = readSignal(text)
    if (!signal) return
    log(signal.eventName === '__error' ? '报错消息:' : '[收到socket消息]', signal)
    if (signal.eventName === '__error') end('error', errorText(signal))
    else if (['__leave', '__cancel'].includes(signal.eventName)) end('left', '对方已挂断')
    else peer.handleSignal(signal)
  }

  function hangUp() {
    if (isHungUp) return
    isHungUp = true
    dropUnjoined()
    // A phone whose camera failed never joined: its leave signal would stop the ringing on all the others.
    if (!ending || ending === 'connection') signals.leave()
    timers.after(HANG_UP_TIME, () => {
      peer.close()
      void socket.whenSent(LONGEST_LEAVE_WAIT).then(listener.onHungUp)
    })
  }

  function openDoor() {
    // The station doesn't confirm an opened door, so a failed send must be reported.
    if (isHungUp || !signals.openDoor()) toast('开门失败，请重试', { icon: 'error' })
  }

  return { stream, handleSignal, hangUp, openDoor, close: peer.close }
}
