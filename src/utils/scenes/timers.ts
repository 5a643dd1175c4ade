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

/** A timer without days fires once: today, or tomorrow when its time is over. A day begins with its hour 24. */
function dateOfOnce(time: string) {
  const day = new Date()
  const { hour, minute } = readClock(time)
  if (clockText({ hour: hour % 24, minute }) <= dateFormat.dateTimeStr('h:i')) day.setDate(day.getDate() + 1)
  return dateFormat.formatDateToDay(day.getTime() / 1000)
}

export const makeTimer = (time: string, days: number[]): TimerEntry => ({
  timerType: '定时',
  time,
  weekly: daysOf(days),
  date: days.length === 0 ? dateOfOnce(time) : '',
})

export const timerDaysText = ({ weekly, date }: TimerCondition) =>
  weekly.length > 0 ? dayNamesText(weekly) : date
