import { twoDigits } from './dateFormat'
import { asText, asWholeNumber } from './values'

// Timers and periods count the hours of a day from 1 to 24, so "下午 12:30" is "24:30".

/** The entries of a wheel that counts from one number to another. */
export const countedColumn = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => twoDigits(first + index))

export const minuteColumn = countedColumn(0, 59)

export const halfDayColumns = [['上午', '下午'], countedColumn(1, 12), minuteColumn]

export const clockLabels = ['时', '分']

export const halfDayLabels = ['', ...clockLabels]

export interface Clock {
  hour: number
  minute: number
}

/** What three wheels show: "上午" or "下午", "01" to "12", and the minute. */
export type HalfDayTime = string[]

export function readClock(time: unknown): Clock {
  const [hour, minute] = asText(time).split(':')
  return { hour: asWholeNumber(hour) ?? 0, minute: asWholeNumber(minute) ?? 0 }
}

export const clockText = ({ hour, minute }: Clock) => `${twoDigits(hour)}:${twoDigits(minute)}`

export const toHalfDay = ({ hour, minute }: Clock): HalfDayTime =>
  hour > 12 ? ['下午', twoDigits(hour - 12), twoDigits(minute)] : ['上午', twoDigits(hour), twoDigits(minute)]

export const halfDayText = ([half, hour, minute]: HalfDayTime) => `${half} ${hour}:${minute}`

export const fromHalfDay = ([half, hour, minute]: HalfDayTime): Clock => ({
  hour: Number(hour) + (half === '下午' ? 12 : 0),
  minute: Number(minute),
})

/** Puts every wheel that has no entry for its value on its first entry. */
export const onWheels = (values: string[], columns: string[][]) =>
  columns.map((column, index) => column.find((entry) => entry === values[index]) ?? column[0] ?? '')
