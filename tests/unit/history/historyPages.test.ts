/*
 * Checks how pages of a device's history are joined into one list and then grouped by day.
 * takePage gets the pages so far, a frame and the number of the awaited page; it returns the new
 * state, or undefined for a frame it refuses.
 */
import { expect, test } from 'vitest'
import { historyDays } from '@/utils/historyDays'
import { hasMorePages, NO_PAGES, takePage, type HistoryPages } from '@/utils/historyPages'

/**
 * Local noon on 3 May, as months count from 0. The expected dates and times are local as well.
 */
const NOON = new Date(2024, 4, 3, 12).getTime() / 1000
/**
 * Rows run from the newest back, one minute apart, with values alternating between 0 and 1.
 */
const rowsOf = (count: number, newest = NOON) =>
  Array.from({ length: count }, (_, at) => ({ time: newest - at * 60, value: String(at % 2) }))
/**
 * Pages start at 1 and hold 50 rows, so page 2 covers the indexes 50 to 99. The total is sent as a
 * string.
 */
const pageOf = (rows: object[], page: number) => ({
  page,
  count: String(rows.length),
  historyList: rows.slice((page - 1) * 50, page * 50),
})
const firstOf = (rows: object[]) => takePage(NO_PAGES, pageOf(rows, 1), 1) as HistoryPages

test.for([
  [0, false],
  [50, false],
  [51, true],
] as const)('a history of %i rows has a second page: %s', ([count, hasMore]) => {
  expect(hasMorePages(firstOf(rowsOf(count)))).toBe(hasMore)
})

test('only the page that was asked for is taken, and only once', () => {
  const rows = rowsOf(120)
  const first = firstOf(rows)
  // No page is awaited here, so a second copy of page 1 is refused.
  expect(takePage(first, pageOf(rows, 1), undefined)).toBeUndefined()
  expect(takePage(first, pageOf(rows, 3), 2)).toBeUndefined()
  expect(takePage(first, pageOf(rows, 2), 2)?.rows).toEqual(rows.slice(0, 100))
})

test('rows that a new record pushed onto the next page are not shown twice', () => {
  const rows = rowsOf(70)
  // Two new records shift the list, so page 2 now begins with rows 48 and 49, which page 1 already
  // held.
  const grown = [...rowsOf(2, NOON + 600), ...rows]
  expect(takePage(firstOf(rows), pageOf(grown, 2), 2)?.rows).toEqual(rows)
})

test('a newer first page replaces the older one that came just before', () => {
  const rows = rowsOf(4)
  expect(takePage(firstOf(rows.slice(1)), pageOf(rows, 1), undefined)?.rows).toEqual(rows)
})

test('an unpaged frame is the whole list, unless it has no rows', () => {
  const first = firstOf(rowsOf(120))
  // The same object comes back, so a frame without readable rows loses nothing.
  expect(takePage(first, { page: null, historyList: 'x' }, 2)).toBe(first)
  const whole = takePage(first, { historyList: rowsOf(3) }, 2) as HistoryPages
  expect([whole.rows.length, hasMorePages(whole)]).toEqual([3, false])
})

test('days and rows stand newest first, without what has no date', () => {
  // A time given as a numeric string is accepted; null and a time that is not a number are
  // dropped.
  const historyList = [{ time: NOON - 86_400 }, null, { time: 'x' }, { time: `${NOON}` }, { time: NOON + 1 }]
  const days = historyDays(takePage(NO_PAGES, { historyList }, 1)?.rows ?? [])
  expect(days.map(({ date, list }) => [date, ...list.map(({ time }) => time)])).toEqual([
    ['2024年05月03日', '12:00:01', '12:00:00'],
    ['2024年05月02日', '12:00:00'],
  ])
})
