import type { EquipmentAct } from '@/types/records'
import { boundOf, currentOption, rangeOf } from '@/utils/deviceFunctions'
import type { HistoryTone } from '@/utils/history/historyDays'
import { asText, asWholeNumber, sameValue } from '@/utils/values'

type Fn = EquipmentAct | undefined

/** The name of the function's current option; empty when it has none. */
export const stateText = (fn: Fn, value = fn?.value) => asText(currentOption(fn, value)?.name)

/** A fall state wins over a stay state, and that over the quiet text. */
export function alarmLine(fall: Fn, stay: Fn) {
  if (fall && !sameValue(fall.value, '2')) {
    const isAlarm = sameValue(fall.value, '1')
    return { text: stateText(fall) || (isAlarm ? '跌倒告警' : ''), isAlarm }
  }
  if (stay && !sameValue(stay.value, '0')) {
    const isAlarm = sameValue(stay.value, '2')
    return { text: stateText(stay) || (isAlarm ? '驻留告警' : ''), isAlarm }
  }
  return { text: '当前无告警状态', isAlarm: false }
}

export function movementOf(fn: Fn) {
  if (sameValue(fn?.value, '0')) return 'nobody'
  return sameValue(fn?.value, '1') ? 'still' : 'active'
}

export function fallRecord(value: string): { title: string; tone?: HistoryTone } {
  if (value === '1') return { title: '跌倒告警', tone: 'danger' }
  return value === '0' ? { title: '解除跌倒', tone: 'success' } : { title: '跌倒关闭' }
}

/** Whether a setting takes this number. Without both of its bounds it takes none. */
export function isWithinBounds(fn: Fn, number: number) {
  const { min = NaN, max = NaN } = settingBounds(fn)
  return number >= min && number <= max
}

/** The sensitivity lists its steps, where the other settings name their bounds. */
export function settingBounds(fn: Fn) {
  if (fn?.act_name !== '灵敏度') return { min: boundOf(fn, 'min'), max: boundOf(fn, 'max') }
  const steps = rangeOf(fn).filter(({ name }) => name !== 'is_show')
  return { min: asWholeNumber(steps[0]?.value), max: asWholeNumber(steps[steps.length - 1]?.value) }
}
