import type { EquipmentAct } from '@/types/records'
import { boundOf, currentOption, rangeOf } from '@/utils/deviceFunctions'
import type { HistoryTone } from '@/utils/historyDays'
import { asText, asWholeNumber, sameValue } from '@/utils/values'

type Fn = EquipmentAct | undefined

/** The name of the function's current option; empty when it has none. */
export const stateText = (fn: Fn, value = fn?.value) => asText(currentOption(fn, value)?.name)

/** What one alarm function has to say; nothing while it is silent or its value can't be read. */
function lineOf(fn: Fn, { silent, raised }: { silent: string; raised: string }) {
  if (!fn || sameValue(fn.value, silent)) return undefined
  const isAlarm = sameValue(fn.value, raised)
  const text = stateText(fn) || (isAlarm ? fn.act_name : '')
  return text ? { text, isAlarm } : undefined
}

/** A fall state wins over a stay state, but an all-clear never hides a raised alarm. */
export function alarmLine(fall: Fn, stay: Fn) {
  const lines = [lineOf(fall, { silent: '2', raised: '1' }), lineOf(stay, { silent: '0', raised: '2' })]
  return (
    lines.find((line) => line?.isAlarm) ?? lines.find(Boolean) ?? { text: '当前无告警状态', isAlarm: false }
  )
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
