/*
 * Checks how dateFormat writes Unix seconds, given as a number or as text, and the current time in
 * a pattern.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { dateFormat } from '@/utils/dateFormat'

/**
 * Months count from 0, so 4 is May. The date is built in local time, so the expected texts hold in
 * any time zone.
 */
const moment = new Date(2024, 4, 7, 9, 3, 1)
const seconds = moment.getTime() / 1000

test.each([
  ['formatDateDay', '2024-05-07'],
  ['formatDate', '2024-05-07 09:03'],
  ['formatDateToSecond', '2024-05-07 09:03:01'],
  ['formatDateToDay', '2024年05月07日'],
  ['formatTime', '09:03:01'],
  ['dateAndWeek', '2024.05.07 星期二'],
  ['datePoint', '2024.05.07'],
] as const)('%s gives %s for a number and for its text', (name, text) => {
  // map calls the method without its object and with extra arguments, so it must not rely on
  // either.
  expect([seconds, String(seconds)].map(dateFormat[name])).toEqual([text, text])
})

test('Sunday has a name, not a number', () => {
  expect(dateFormat.dateAndWeek(new Date(2024, 4, 5).getTime() / 1000)).toBe('2024.05.05 星期日')
})

// 1e20 is a number, but beyond the range of Date.
test.each([undefined, null, '', 'soon', 1e20])('%j is no time', (time) => {
  expect(dateFormat.formatDate(time)).toBe('')
})

// Only the first d becomes the day.
test.each([
  [undefined, '2024-05-07 09:03:01'],
  ['m月d日', '05月07日'],
  ['d d', '07 d'],
])('now, in the pattern %s', (pattern, text) => {
  vi.useFakeTimers({ now: moment })
  onTestFinished(() => void vi.useRealTimers())
  expect(dateFormat.dateTimeStr(pattern)).toBe(text)
})
