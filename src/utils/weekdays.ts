import { sameValue } from './values'

const dayNames = ['周一', '周二', '周三', '周四', '周五', '周六', '周日']

/** Days are numbered from 1, Monday, to 7, Sunday. */
export const everyDay = () => dayNames.map((_, index) => index + 1)

export const indexToWeek = (day: unknown) => dayNames[Number(day) - 1] ?? ''

export const weekToIndex = (name: string) => dayNames.indexOf(name) + 1

/** The days of a stored list as numbers, Monday first, each once. */
export const daysOf = (weekly: unknown[]) =>
  everyDay().filter((day) => weekly.some((stored) => sameValue(stored, day)))

export const isEveryDay = (weekly: unknown[]) => daysOf(weekly).length === dayNames.length

export const toggleDay = (days: number[], day: number) =>
  days.includes(day) ? days.filter((other) => other !== day) : daysOf([...days, day])

export const dayNamesText = (weekly: unknown[]) => weekly.map(indexToWeek).join('、')

export const daysText = (weekly: unknown[]) => (isEveryDay(weekly) ? '每天' : dayNamesText(weekly))

/** How the repeat row of a KNX timer task names its days. */
export function taskRepeatText(weekly: unknown[]) {
  const days = daysOf(weekly)
  if (isEveryDay(days)) return '每天'
  if (days.join('') === '12345') return '工作日'
  if (days.join('') === '67') return '周末'
  return days.map(indexToWeek).join(' ')
}
