import type { TimeRange } from '@/types/scenes'
import { clockText, fromHalfDay, halfDayText, readClock, toHalfDay, type Clock } from '@/utils/clock'
import { dayNamesText, daysText, everyDay, isEveryDay, weekToIndex } from '@/utils/weekdays'

/** What a period editor hands to its host. Only the pad's tells the halves of the day and the date. */
export interface PeriodChoice {
  allData: boolean
  weeks: string[]
  nextDay: boolean
  startApm?: string
  startHour: string
  startMinutes: string
  endApm?: string
  endHour: string
  endMinutes: string
  date?: string
}

export const wholeWeek = (): TimeRange => ({ time: ['00:00', '24:00'], weekly: everyDay() })

/** The clock times of a period, or nothing for the whole day. An end on the next day is stored 24 hours on. */
export function spanOf({ time }: TimeRange) {
  if (!time[0] || time[0] === '00:00') return undefined
  const end = readClock(time[1])
  const nextDay = end.hour > 24
  return { start: readClock(time[0]), end: { ...end, hour: nextDay ? end.hour - 24 : end.hour }, nextDay }
}

export const endsNextDay = (start: Clock, end: Clock) =>
  start.hour * 60 + start.minute >= end.hour * 60 + end.minute

export const dayWord = (nextDay = false) => (nextDay ? '次日' : '当日')

export function periodOf(choice: PeriodChoice): TimeRange {
  const weekly = choice.weeks.length > 0 ? choice.weeks.map(weekToIndex) : everyDay()
  if (choice.allData) return { ...wholeWeek(), weekly }
  const start = fromHalfDay([choice.startApm ?? '', choice.startHour, choice.startMinutes])
  const end = fromHalfDay([choice.endApm ?? '', choice.endHour, choice.endMinutes])
  if (choice.nextDay) end.hour += 24
  return { time: [clockText(start), clockText(end)], weekly }
}

/** The phone's one line, such as "每天 当日22:00-次日06:30". */
export function periodTitle(period: TimeRange) {
  const span = spanOf(period)
  if (!span) return isEveryDay(period.weekly) ? '全天' : `${dayNamesText(period.weekly)} 全天`
  return `${daysText(period.weekly)} 当日${clockText(span.start)}-${dayWord(span.nextDay)}${clockText(span.end)}`
}

/** The pad's labels of start and end. */
export function periodLabels(period: TimeRange) {
  const span = spanOf(period)
  if (!span) return { start: '全天', end: '24小时' }
  return {
    start: `当日 ${halfDayText(toHalfDay(span.start))}`,
    end: `${dayWord(span.nextDay)} ${halfDayText(toHalfDay(span.end))}`,
  }
}
