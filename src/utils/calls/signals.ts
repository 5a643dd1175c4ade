import { log } from '@/utils/log'
import { asRecord, asText, asWholeNumber, isRecord, parseJson } from '@/utils/values'
import type { SignallingSocket } from '@/utils/websocketUntil'
import type { Candidate } from '@/platform/peer'

/** A call's room, the door station that makes it, and the app's own id. */
export interface Call {
  rid: string
  inviteID: string
  uid: string
}

export interface SignalMessage {
  eventName: string
  data: Record<string, unknown>
}

export const signallingAddress = (url: string, uid: string) => `${url}?id=${encodeURIComponent(uid)}&type=app`

export function readSignal(text: string): SignalMessage | undefined {
  const frame = parseJson(text)
  return isRecord(frame) ? { eventName: asText(frame.eventName), data: asRecord(frame.data) } : undefined
}

export const errorText = ({ data }: SignalMessage) => asText(data.msg) || '通话连接失败!'

/** What to tell the user when a frame ends the ringing; nothing when it rings on. */
export function endOfRinging(signal: SignalMessage) {
  const { eventName, data } = signal
  if (eventName === '__error') return errorText(signal)
  if (eventName === '__leave') return '对方已挂断!'
  if (eventName === '__cancel') return '对方已取消通话!'
  if (eventName !== '__wait_jion_room') return undefined
  const status = asWholeNumber(data.status)
  if (status === 0) return '通话已被接听!'
  return status === 2 ? '通话已取消或已结束!' : undefined
}

export type Signals = ReturnType<typeof signalsOf>

/** All signals that the app sends in a call. */
export function signalsOf(
  { rid: room, inviteID, uid }: Call,
  socket: Pick<SignallingSocket, 'send' | 'sendNow'>,
) {
  const toStation = { fromID: uid, userID: inviteID }
  function frame(eventName: string, data: object) {
    log('[发送socket消息]', { eventName, data })
    return JSON.stringify({ data, eventName })
  }
  const say = (eventName: string, data: object) => socket.send(frame(eventName, data))
  return {
    askStatus: () => say('__wait_jion_room', { room }),
    reject: () => say('__reject', { ...toStation, room }),
    join: () => say('__join', { userID: uid, room }),
    answer: (sdp: string) => say('__answer', { ...toStation, sdp }),
    candidate: (candidate: Candidate) => say('__ice_candidate', { ...candidate, ...toStation }),
    /** Returns whether it went out. It never waits for a connection: a door must not open late. */
    openDoor: () => socket.sendNow(frame('__msg', { door: 'open', userID: inviteID })),
    leave: () => say('__leave', { ...toStation, room }),
  }
}
