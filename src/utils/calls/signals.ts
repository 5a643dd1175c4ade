import { log } from '@/utils/log'
import { asRecord, asText, asWholeNumber, isRecord, parseJson } from '@/utils/values'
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

/** All that the app says in a call. */
export function signalsOf({ rid: room, inviteID, uid }: Call, send: (text: string) => void) {
  const toStation = { fromID: uid, userID: inviteID }
  function say(eventName: string, data: object) {
    log('[发送socket消息]', { eventName, data })
    send(JSON.stringify({ data, eventName }))
  }
  return {
    askStatus: () => say('__wait_jion_room', { room }),
    reject: () => say('__reject', { ...toStation, room }),
    join: () => say('__join', { userID: uid, room }),
    answer: (sdp: string) => say('__answer', { ...toStation, sdp }),
    candidate: (candidate: Candidate) => say('__ice_candidate', { ...candidate, ...toStation }),
    openDoor: () => say('__msg', { door: 'open', userID: inviteID }),
    leave: () => say('__leave', { ...toStation, room }),
  }
}
