// What a notification says, and what a tap on it hands to the app.
import { currentOption } from '../../src/utils/deviceFunctions'
import { alarmCard } from '../../src/utils/sensors/alarmCard'
import { asRecord, asText, isScalar } from '../../src/utils/values'

export interface Notice {
  title: string
  body: string
  /** A notification takes the place of an earlier one with the same tag. */
  tag: string
  /** What the app gets when the notification is tapped. */
  payload?: unknown
  /** In seconds: after that, a phone that was out of reach needn't hear of it. */
  lasts: number
  /** Replaces without a sound. */
  silent?: boolean
}

const DAY = 24 * 60 * 60
const WEEK = 7 * DAY
/** Seconds after which nobody waits at the door any more. */
export const LONGEST_RING = 120
/** An impatient visitor rings twice: only the last ring can be answered. */
const CALL = 'call'
/** In letters of three bytes each: a push message holds 4 KB. */
const LONGEST_FIELD = 60
/** What the alarm's card and the filter read. */
const FIELDS = [
  'equipment_id',
  'equipment_name',
  'room_name',
  'home_name',
  'category_id',
  'category_name',
  'act_name',
  'show_name',
  'value',
]

export const roomOfCall = (payload: Record<string, unknown>) =>
  payload.action === 'push_webrtc' ? asText(asRecord(payload.alarm_info).room) : ''

const cut = (value: unknown) => (typeof value === 'string' ? value.slice(0, LONGEST_FIELD) : value)

/** The alarm without what nobody reads: a range can be long. */
function shortened({ time, alarm_info }: Record<string, unknown>) {
  const info = asRecord(alarm_info)
  const { name, show_name, value } = currentOption(info) ?? {}
  const option = { name: cut(name), show_name: cut(show_name), value: cut(value) }
  return {
    action: 'push_alarmInfo',
    time: cut(asText(time)),
    alarm_info: {
      ...Object.fromEntries(
        FIELDS.map((field) => [field, isScalar(info[field]) ? cut(info[field]) : undefined]),
      ),
      value_range: name === undefined ? '' : JSON.stringify([option]),
    },
  }
}

function alarmNotice(alarm: Record<string, unknown>): Notice {
  const payload = shortened(alarm)
  const { deviceName, actionName, valueName, homeName, roomName, time } = alarmCard(payload, 'phone')
  return {
    title: `${deviceName} ${actionName}${valueName && `: ${valueName}`}`,
    body: [`${homeName} ${roomName}`.trim(), time && `发生时间: ${time}`].filter(Boolean).join('\n'),
    tag: `alarm ${asText(asRecord(payload.alarm_info).equipment_id)}`,
    payload,
    lasts: WEEK,
  }
}

/** For an alarm or a ring; nothing for all else that a server may send. */
export function noticeOf(payload: Record<string, unknown>): Notice | undefined {
  if (payload.action === 'push_alarmInfo') return alarmNotice(payload)
  if (!roomOfCall(payload)) return undefined
  return { title: '来自于门铃机的呼叫', body: '', tag: CALL, payload, lasts: LONGEST_RING }
}

/** Takes the place of a ring that is over. */
export const endOfCallNotice = (reason: string): Notice => ({
  title: '门铃机的呼叫已结束',
  body: reason,
  tag: CALL,
  lasts: DAY,
  silent: true,
})

export const deafNotice: Notice = {
  title: '现在收不到告警',
  body: '家中的电脑连不上服务器，请打开应用查看。',
  tag: 'deaf',
  lasts: DAY,
}

/** Takes its place. */
export const hearingNotice: Notice = {
  ...deafNotice,
  title: '又能收到告警了',
  body: '家中的电脑已重新连上服务器。',
  silent: true,
}

/** The last that comes to an address which phones can no longer open. */
export const movedNotice: Notice = {
  title: '家中的电脑换了地址',
  body: '旧地址不再接收告警。请用手机扫描电脑上显示的新二维码；已经扫过的，不用再扫。',
  tag: 'moved',
  lasts: WEEK,
}
