import type { HistoryRow } from '@/types/deviceRecords'
import { dateFormat } from './dateFormat'
import { asNumber, asRecords, asText } from './values'

export interface HistoryEntry {
  timestamp: number
  /** The day's heading. */
  date: string
  /** The time of day. */
  time: string
  value: string
}

export interface HistoryDay {
  date: string
  list: HistoryEntry[]
}

/** How a row stands out from the others. */
export type HistoryTone = 'accent' | 'danger' | 'success'

/** The rows of a frame, newest first. One whose time gives no date is left out. */
export function readHistoryRows(historyList: unknown): HistoryRow[] {
  return asRecords(historyList)
    .map((row) => ({ time: asNumber(row.time) ?? NaN, value: asText(row.value) }))
    .filter(({ time }) => dateFormat.formatDateToDay(time) !== '')
    .sort((one, other) => other.time - one.time)
}

/** Groups rows by their day's heading, keeping their order. */
export function historyDays(rows: readonly HistoryRow[], heading = dateFormat.formatDateToDay): HistoryDay[] {
  const days = new Map<string, HistoryDay>()
  for (const { time, value } of rows) {
    const date = heading(time)
    const day = days.get(date) ?? { date, list: [] }
    day.list.push({ timestamp: time, date, time: dateFormat.formatTime(time), value })
    days.set(date, day)
  }
  return [...days.values()]
}
