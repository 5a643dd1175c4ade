import type { TimerCondition } from '@/types/scenes'
import {
  clockText,
  fromHalfDay,
  halfDayColumns,
  onWheels,
  readClock,
  toHalfDay,
  type HalfDayTime,
} from '@/utils/clock'
import { dateFormat } from '@/utils/dateFormat'
import { dayNamesText, daysOf } from '@/utils/weekdays'
import type { TimerEntry } from './entries'

export const timeOnWheels = (wheels: HalfDayTime) => clockText(fromHalfDay(wheels))

/** Where the wheels of a timer start: at its time, or at the present for a new one. */
export function timerWheels(time?: string): HalfDayTime {
  const now = new Date()
  const { hour, minute } = time ? readClock(time) : { hour: now.getHours(), minute: now.getMinutes() }
  // The wheels have no hour 0: they know the hour after midnight as 24.
  return onWheels(toHalfDay({ hour: hour || 24, minute }), halfDayColumns)
}

/** Whether a timer without days is still to ring. Hour 24 is the midnight at the end of its day. */
function isAhead({ time, date }: TimerCondition) {
  const [year = NaN, month = NaN, day = NaN] = (date.match(/\d+/g) ?? []).map(Number)
  const { hour, minute } = readClock(time)
  return new Date(year, month - 1, day, hour, minute).getTime() > Date.now()
}

/** A timer without days rings once. Where its date is over or missing, it gets today's, or else tomorrow's. */
export function dated<Timer extends TimerCondition>(timer: Timer): Timer {
  if (timer.weekly.length > 0 || isAhead(timer)) return timer
  const day = new Date()
  const onDay = () => ({ ...timer, date: dateFormat.formatDateToDay(day.getTime() / 1000) })
  if (isAhead(onDay())) return onDay()
  day.setDate(day.getDate() + 1)
  return onDay()
}

export const makeTimer = (time: string, days: number[], date = ''): TimerEntry =>
  dated({ timerType: '定时', time, weekly: daysOf(days), date })

export const timerDaysText = ({ weekly, date }: TimerCondition) =>
  weekly.length > 0 ? dayNamesText(weekly) : date
