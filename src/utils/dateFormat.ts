import { asNumber } from './values'

const WEEKDAYS = '日一二三四五六'

export const twoDigits = (number: number) => String(number).padStart(2, '0')

function fieldsOf(date: Date): Record<string, string> {
  return {
    y: String(date.getFullYear()),
    m: twoDigits(date.getMonth() + 1),
    d: twoDigits(date.getDate()),
    h: twoDigits(date.getHours()),
    i: twoDigits(date.getMinutes()),
    s: twoDigits(date.getSeconds()),
    a: WEEKDAYS.charAt(date.getDay()),
  }
}

const formatter = (pattern: string) => (seconds: unknown) => {
  const date = new Date((asNumber(seconds) ?? NaN) * 1000)
  if (Number.isNaN(date.getTime())) return ''
  const fields = fieldsOf(date)
  return pattern.replace(/{([ymdhisa])}/g, (_, letter: string) => fields[letter] ?? '')
}

/** Times as local display texts. A time is in seconds since 1970; one that can't be read gives no text. */
export const dateFormat = {
  formatDateDay: formatter('{y}-{m}-{d}'),
  formatDate: formatter('{y}-{m}-{d} {h}:{i}'),
  formatDateToSecond: formatter('{y}-{m}-{d} {h}:{i}:{s}'),
  formatDateToDay: formatter('{y}年{m}月{d}日'),
  formatTime: formatter('{h}:{i}:{s}'),
  dateAndWeek: formatter('{y}.{m}.{d} 星期{a}'),
  datePoint: formatter('{y}.{m}.{d}'),

  /** The current time, written over the first y, m, d, h, i and s of a pattern. */
  dateTimeStr(pattern = 'y-m-d h:i:s') {
    const fields = fieldsOf(new Date())
    return [...'ymdhis'].reduce((text, letter) => text.replace(letter, fields[letter] ?? ''), pattern)
  },
}
