// The values of the option pages, where one device's functions are set one at a time.
import type { Equipment } from '@/types/records'
import { currentOption, optionLabel } from '@/utils/deviceFunctions'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { numberText, type NumberScale } from '@/utils/numberEntry'
import { asNumber } from '@/utils/values'
import { rowScale } from './functionRows'
import { startsWithBound, SYNC, type Comparison } from './itemValues'
import type { ChosenFunction } from './newItems'
import { functionOffers, offeredFunctions, type Adding } from './offeredFunctions'
import { unitOf } from './units'

export type OptionValue = [value: string, word: Comparison]

/** An empty value means that the function is not chosen. */
export const optionRows = (device: Equipment, adding: Adding): ChosenFunction[] =>
  offeredFunctions(device, adding, functionOffers.options).map((fn) => ({
    ...fn,
    value: '',
    inequality: adding.isAction && adding.isOnlyTimed ? '等于' : '',
  }))

/**
 * The empty value has to be caught first: it stands for a function that is not chosen and would
 * otherwise still be given a unit.
 */
export function optionRowText(row: ChosenFunction) {
  if (row.value === '') return ''
  if (row.value === SYNC) return '同步'
  const unit = unitOf('optionList', row.act_name)
  // These rows show only the option's label, so a stored comparison word is left out.
  if (row.value_type === 0 || row.act_name === '暂停') return optionLabel(currentOption(row)) + unit
  const isOption = row.value_type === 4 && !startsWithBound(row.value_range)
  // Equality goes unsaid: a numeric 湿度 row of 60 reads "大于60%" with 大于, but just "60%" with 等于.
  const word = row.inequality === '等于' ? '' : row.inequality
  return word + (isOption ? optionLabel(currentOption(row)) : row.value) + unit
}

/**
 * 位置 may stand anywhere in the name. The others have to be the whole name, so 设置温度 does not match.
 */
const NUMBER_NAMES = /位置|^(亮度|湿度|电量|音量|色温|室温|温度|CO2|TVOC|甲醛)$/

/**
 * The order of the tests decides. 开关 or 暂停 anywhere in the name gives a list even with an empty
 * range, and number names are ruled out before the range's content counts. A value_type 0 function
 * whose only entry is a bound gets no list either.
 */
export function showsOptionList({ act_name, value_type, value_range }: ChosenFunction) {
  if (/开关|暂停|^(模式|风速|场景|当前播放)$/.test(act_name)) return true
  if (NUMBER_NAMES.test(act_name) || value_range.length === 0) return false
  return (value_type === 0 && value_range.length > 1) || !startsWithBound(value_range)
}

/** Readings come without a range. They start at 0. */
const readingScales = new Map<string, NumberScale>([
  ['室温', { min: -20, max: 50, step: 1 }],
  ['湿度', { min: 0, max: 100, step: 1 }],
])

export const optionScale = (row: ChosenFunction) => readingScales.get(row.act_name) ?? rowScale(row)

const passesThrough = (device: Equipment, { inAutomation }: Adding) =>
  inAutomation && deviceTypeCatalog.passThroughDeviceType(device.category_id)

export function optionComparisons(row: ChosenFunction, device: Equipment, adding: Adding): Comparison[] {
  if (!passesThrough(device, adding) || readingScales.has(row.act_name)) return ['小于', '等于', '大于']
  // The order matters to startingValue, which falls back on the second word: a pass-through action
  // without a fitting word opens on 同步, anything else on 等于, as does every function of value_type
  // 0.
  return adding.isAction ? ['等于', '同步'] : ['小于', '等于', '大于', '同步']
}

export const isComparisonLocked = (device: Equipment, adding: Adding) =>
  adding.isAction && !passesThrough(device, adding)

/** What a value editor opens on. A word that is not among the choices gives way to the second of them. */
export function startingValue(row: ChosenFunction, choices: Comparison[]): OptionValue {
  const word =
    row.value_type === 0 ? '等于' : (choices.find((name) => name === row.inequality) ?? choices[1] ?? '等于')
  // A list gets SYNC as its value at once, while a number row keeps its number beside 同步 until
  // settledValue replaces it.
  if (showsOptionList(row)) return [word === '同步' ? SYNC : row.value, word]
  if (asNumber(row.value) !== undefined) return [row.value, word]
  const scale = optionScale(row)
  return [numberText(readingScales.has(row.act_name) ? 0 : scale.min, scale), word]
}

/** "~" and "同步" only go together. */
export const settledValue = ([value, word]: OptionValue): OptionValue =>
  value === SYNC || word === '同步' ? [SYNC, '同步'] : [value, word]
