/*
 * Builds the texts of a function's row, where the value reads as an option's label, as 同步 or as
 * the stored value with its unit, tried in that order.
 */
import type { SceneFuncItem } from '@/types/scenes'
import { currentOption, optionLabel } from '@/utils/deviceFunctions'
import { asText, asWholeNumber, sameValue } from '@/utils/values'
import { comparisonOf, readsAsOption, SYNC } from './itemValues'
import { unitOf } from './units'

type RowScreen = 'phoneRow' | 'padRow'

export function valueText(item: SceneFuncItem, screen: RowScreen) {
  // A row that reads as an option but matches none falls through and, unless it is 同步, shows its
  // stored value without a unit.
  const option = readsAsOption(item) ? currentOption(item) : undefined
  if (option) return optionLabel(option)
  if (item.gle === SYNC) return '同步'
  const hasUnit = !readsAsOption(item) && !sameValue(item.value_type, 4)
  return item.value + (hasUnit ? unitOf(screen, item.act_name) : '')
}

export const functionLead = ({ show_name }: SceneFuncItem) => `${asText(show_name)}: `

/** The text between a function's name and its value, such as "大于 ". */
export const comparisonText = ({ gle }: SceneFuncItem) =>
  gle === '>' || gle === '<' ? `${comparisonOf(gle)} ` : ''

export const automationText = (item: SceneFuncItem) => (asWholeNumber(item.value) === 1 ? '启用' : '禁用')
