import { frontRoute, openPage } from '@/platform/pageStack'
import { storage } from '@/platform/storage'
import type { Id } from '@/types/records'
import { appEvents } from './appEvents'
import { asRecord, asRecords, asText, isRecord, sameValue } from './values'

const ALARM_PAGE = '/pages/user/alarmPage'

const entries = () => asRecords(storage.get('AlarmPush'))

/** The devices whose alarms the user has silenced on this phone. */
export const alarmFilter = {
  /** Only a plain "off" silences: a damaged entry must not swallow an alarm. */
  allows: (equipmentId: unknown) => entries().find(({ id }) => sameValue(id, equipmentId))?.status !== false,

  /** The ids of the silenced devices, as texts. */
  get silenced() {
    return [...new Set(entries().map(({ id }) => asText(id)))].filter((id) => !alarmFilter.allows(id))
  },

  set(equipmentId: Id, status: boolean) {
    const others = entries().filter(({ id }) => !sameValue(id, equipmentId))
    storage.set('AlarmPush', [...others, { id: equipmentId, status }])
  },
}

export const isAllowedAlarm = (alarm: Record<string, unknown>) =>
  isRecord(alarm.alarm_info) && alarmFilter.allows(alarm.alarm_info.equipment_id)

let shown: Promise<unknown> = Promise.resolve()

function nameOf({ time, alarm_info }: Record<string, unknown>) {
  const { equipment_id, act_name, value } = asRecord(alarm_info)
  return [time, equipment_id, act_name, value].map(asText).join()
}

let last = { name: '', isTapped: false }

/** Opens the alarm page, or hands the alarm to the one in front. */
export function showAlarm(info: Record<string, unknown>, isTapped = false) {
  // What came while the app was closed arrives twice: on the socket, and by the tap on its notification.
  const name = nameOf(info)
  const isShown = name === last.name && isTapped !== last.isTapped
  last = { name, isTapped }
  if (isShown) return
  // One after another: a page that is still loading would miss the event.
  shown = shown.then(() =>
    frontRoute() === ALARM_PAGE ? appEvents.emit('alarmInfo', info) : openPage(ALARM_PAGE, { info }),
  )
}
