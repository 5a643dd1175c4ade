import type { SceneFuncItem } from '@/types/scenes'
import { currentOption, optionLabel, rangeOf } from '@/utils/deviceFunctions'
import { asText, asWholeNumber, sameValue } from '@/utils/values'
import { isDeviceItem } from './entries'
import { comparisonOf, startsWithBound, SYNC } from './itemValues'
import { unitOf } from './units'

export type RowScreen = 'phoneRow' | 'padRow'

export const isColourItem = (item: SceneFuncItem) => item.act_name === '颜色'

/** Whether a row names the item's value by an entry of its range. */
function readsAsOption(item: SceneFuncItem) {
  if (sameValue(item.value_type, 0))
    return !(item.act_name.includes('开关') && item.gle === SYNC && item.value === SYNC)
  if (sameValue(item.value_type, 4)) return !startsWithBound(rangeOf(item))
  return item.gle !== SYNC && (item.act_name === '暂停' || item.act_name === '告警推送')
}

export function valueText(item: SceneFuncItem, screen: RowScreen) {
  const option = readsAsOption(item) ? currentOption(item) : undefined
  if (option) return optionLabel(option)
  if (item.gle === SYNC) return '同步'
  const hasUnit = !readsAsOption(item) && !sameValue(item.value_type, 4)
  return item.value + (hasUnit ? unitOf(screen, item.act_name) : '')
}

/** A function line up to its value, such as "亮度: 大于 ". */
export const functionLead = ({ show_name, gle }: SceneFuncItem) =>
  `${asText(show_name)}: ${gle === '>' || gle === '<' ? comparisonOf(gle) : ''} `

export const automationText = (item: SceneFuncItem) => (asWholeNumber(item.value) === 1 ? '启用' : '禁用')

/** A device item that an editor shows carries its range as a list. */
export function unpackRange(item: SceneFuncItem) {
  if (isDeviceItem(item) && !isColourItem(item) && typeof item.value_range === 'string') {
    const range = rangeOf(item)
    if (range.length > 0) item.value_range = range
  }
}

/** An item whose value is none of its options takes the first, so that what its row says is what is saved. */
export function settleOption(item: SceneFuncItem) {
  if (!isDeviceItem(item) || isColourItem(item) || !readsAsOption(item) || currentOption(item)) return
  const [first] = rangeOf(item)
  if (first) item.value = asText(first.value)
}
