// A fall-down radar keeps the hours in which it may push alarms in the range of its function "告警通知".
import type { Equipment, EquipmentAct, ValueRangeEntry } from '@/types/records'
import { clockText, toHalfDay, type Clock, type HalfDayTime } from '@/utils/clock'
import { findFunction, optionNamed } from '@/utils/deviceFunctions'
import { asList, asText, asWholeNumber, clamp, parseJson } from '@/utils/values'
import { daysOf, daysText, indexToWeek } from '@/utils/weekdays'

interface AlarmWindow {
  /** Start and end in minutes from midnight; empty when none is stored. */
  time: number[]
  weekly: number[]
  isOn: boolean
  /** The day of saving, as "y-m-d". */
  date: string
}

/** 24:59, the last time that the wheels can show. */
const LAST_MINUTE = 1499

export const alarmWindowOf = (device: Equipment) => findFunction(device, '告警通知')

export function readAlarmWindow(fn: Pick<EquipmentAct, 'value_range'> | undefined): AlarmWindow {
  const valueOf = (name: string) => optionNamed(fn, name)?.value
  const numbersOf = (name: string) =>
    asList(parseJson(valueOf(name))).map((each) => Math.max(asWholeNumber(each) ?? 0, 0))
  const [start, end = 0] = numbersOf('time')
  return {
    time: start === undefined ? [] : [start, end],
    weekly: [...new Set(numbersOf('weekly').filter(indexToWeek))],
    isOn: asWholeNumber(valueOf('switch')) === 1,
    date: asText(valueOf('date')),
  }
}

export const alarmWindowRange = ({ time, weekly, isOn, date }: AlarmWindow): ValueRangeEntry[] => [
  { name: 'time', show_name: '时间段', value: JSON.stringify(time) },
  { name: 'weekly', show_name: '星期', value: JSON.stringify(daysOf(weekly)) },
  { name: 'switch', show_name: '开关', value: isOn ? '1' : '0' },
  { name: 'date', show_name: '日期', value: date },
]

const clockOf = (minutes: number): Clock => ({ hour: Math.floor(minutes / 60), minute: minutes % 60 })

export const minutesToWheels = (minutes = 0) => toHalfDay(clockOf(clamp(minutes, 0, LAST_MINUTE)))

/** The afternoon runs from 13 to 24, and its "00" is 24 too. */
export function wheelsToMinutes([half, hour, minute]: HalfDayTime) {
  const hourOfDay = half === '下午' ? (Number(hour) || 12) + 12 : Number(hour)
  return hourOfDay * 60 + Number(minute)
}

/** Such as "08:00-20:00, 每天". Without weekdays it names the day of saving. */
export function alarmWindowText({ time, weekly, date }: AlarmWindow) {
  const [year, month, day] = date.split('-')
  const dateText = day ? `${year}年${month}月${day}日` : ''
  return `${time.map((minutes) => clockText(clockOf(minutes))).join('-')}, ${daysText(weekly) || dateText}`
}
