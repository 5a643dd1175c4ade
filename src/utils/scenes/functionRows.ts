// A function while the user decides whether, and with which value, it becomes an item.
import type { Equipment, ValueRangeEntry } from '@/types/records'
import { RGBW_LAMP } from '@/utils/categories'
import { boundOf, optionLabel, optionNamed } from '@/utils/deviceFunctions'
import { numberText, typedNumber } from '@/utils/numberEntry'
import { asNumber, asText } from '@/utils/values'
import { comparisonChoices } from './comparisons'
import { isSyncEntry, showFuncViewByType, SYNC, type Comparison } from './itemValues'
import { scaleOf } from './numberValues'
import { functionOffers, offeredFunctions, type Adding, type OfferedFunction } from './offeredFunctions'

export interface FunctionRow extends OfferedFunction {
  /** The label of the chosen option. */
  value_name: string
  inequality: Comparison
  /** Ticked. */
  status: boolean
  isShow: boolean
}

/** What the fields of a number need to know. */
export type NumberRow = Pick<FunctionRow, 'act_name' | 'value' | 'value_range'>

export const rowScale = (row: Omit<NumberRow, 'value'>) => scaleOf(row.act_name, row.value_range)

function startingRow(fn: OfferedFunction, { isAction, isOnlyTimed }: Adding): FunctionRow {
  const first = fn.value_range.find((entry) => !isSyncEntry(entry))
  const sync = isAction && isOnlyTimed && first ? undefined : fn.value_range.find(isSyncEntry)
  const entry = (showFuncViewByType(fn) === 'options' && sync) || first || sync
  return {
    ...fn,
    value: asText(entry?.value),
    value_name: optionLabel(entry),
    inequality: sync ? '同步' : '等于',
    status: false,
    isShow: true,
  }
}

/** The pad shows every field at once, so a row starts on what its fields can show. */
function fitToPad(row: FunctionRow, device: Equipment, { isAction }: Adding) {
  const kind = showFuncViewByType(row)
  const choices = comparisonChoices(row.act_name, device.category_id, isAction, 'pad')
  if (kind === 'number' && !choices.includes(row.inequality)) row.inequality = '等于'
  if (kind === 'colour' && device.category_id === RGBW_LAMP) row.value ||= '0'
}

export function functionRows(device: Equipment, adding: Adding, size: 'phone' | 'pad') {
  const rows = offeredFunctions(device, adding, functionOffers[size]).map((fn) => startingRow(fn, adding))
  if (size === 'pad') rows.forEach((row) => fitToPad(row, device, adding))
  return rows
}

export function takeOption(row: FunctionRow, option: ValueRangeEntry) {
  row.value = isSyncEntry(option) ? SYNC : asText(option.value)
  row.value_name = optionLabel(option)
  row.inequality = isSyncEntry(option) ? '同步' : '等于'
}

export function takeComparison(row: FunctionRow, comparison: Comparison) {
  row.inequality = comparison
  if (comparison !== '同步' && row.value === SYNC) row.value = numberText(rowScale(row).min, rowScale(row))
}

/** A number or a colour that was set is meant: "同步" would drop it at saving. */
export function takeValue(row: FunctionRow, value: string) {
  row.value = value
  if (row.inequality === '同步' && value !== SYNC) row.inequality = '等于'
}

/** A player names a song only while it plays its own library. */
export function followSource(rows: FunctionRow[], source: ValueRangeEntry) {
  const song = rows.find((row) => row.act_name === '当前播放')
  if (song) song.status = song.isShow = source.name === '离线'
}

const switchOption = (row: FunctionRow, position: '开' | '关') =>
  optionNamed(row, position) ?? optionNamed(row, `${position}机`)

/**
 * Ticks every switch that has the position and sets it; without one it unticks them and leaves their values.
 * What can be switched neither on nor off is no switch, whatever its name.
 */
export function setSwitches(rows: FunctionRow[], position?: '开' | '关') {
  for (const row of rows.filter(({ act_name }) => act_name.includes('开关'))) {
    if (!switchOption(row, '开') && !switchOption(row, '关')) continue
    const option = position && switchOption(row, position)
    row.status = option !== undefined
    if (option) takeOption(row, option)
  }
}

/** A typed number, brought within the bounds that the function has; nothing when the text is no number. */
export function typedValue(row: NumberRow, text: string) {
  const [min = -Infinity, max = Infinity] = [boundOf(row, 'min'), boundOf(row, 'max')]
  if (row.value_range.length === 0) return asNumber(text)?.toString()
  const scale = { ...rowScale(row), min, max }
  const number = typedNumber(text, scale, 'clamp')
  return number === undefined ? undefined : numberText(number, scale)
}
