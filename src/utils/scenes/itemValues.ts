import type { ValueRange, ValueRangeEntry } from '@/types/records'
import type { SceneFuncItem } from '@/types/scenes'
import { ALARM_PUSH, rangeOf } from '@/utils/deviceFunctions'
import { sameValue } from '@/utils/values'

/** As comparison and as value: "whatever triggered this". */
export const SYNC = '~'

export const syncEntry = (): ValueRangeEntry => ({ name: '同步', show_name: '同步', value: SYNC })

export const isSyncEntry = (entry: ValueRangeEntry) => entry.name === '同步'

export type Comparison = '同步' | '小于' | '等于' | '大于'

const signs = { 同步: SYNC, 小于: '<', 等于: '=', 大于: '>' } as const

export const gleOf = (comparison: Comparison) => signs[comparison]

export const comparisonOf = (gle: unknown) =>
  (Object.keys(signs) as Comparison[]).find((name) => signs[name] === gle)

/** What a device function and an item made of it have in common. */
interface ValuedFunction {
  act_name: string
  value_type: number
  value_range: ValueRange
}

type ValueKind = 'none' | 'single' | 'options' | 'number' | 'colour'

export const startsWithBound = (range: readonly ValueRangeEntry[]) =>
  range[0]?.name === 'min' || range[0]?.name === 'max'

/** The kind of value that a function's range alone tells. */
export function rangeKind(fn: ValuedFunction): ValueKind {
  const range = rangeOf(fn)
  if (range.length === 0) return 'none'
  if (!sameValue(fn.value_type, 0) && startsWithBound(range)) return 'number'
  return range.length === 1 ? 'single' : 'options'
}

/** How the value of a function or an item is shown and edited. */
export function showFuncViewByType(fn: ValuedFunction): ValueKind {
  if (fn.act_name === '当前播放') return 'options'
  return fn.act_name === '颜色' ? 'colour' : rangeKind(fn)
}

/** Whether a row names the item's value by an entry of its range. */
export function readsAsOption(item: SceneFuncItem) {
  if (sameValue(item.value_type, 0))
    return !(item.act_name.includes('开关') && item.gle === SYNC && item.value === SYNC)
  if (sameValue(item.value_type, 4)) return !startsWithBound(rangeOf(item))
  return item.gle !== SYNC && (item.act_name === '暂停' || item.act_name === ALARM_PUSH)
}

/** Switches and scene keys that offer a choice can follow what triggered an automation. */
export const isKeyWithChoice = (fn: ValuedFunction) => /开关|场景/.test(fn.act_name) && rangeOf(fn).length > 1

/** The two values of an action that switches an automation. */
export const automationOptions = (): ValueRangeEntry[] => [
  { name: '禁用', show_name: '禁用', value: '0' },
  { name: '启用', show_name: '启用', value: '1' },
]
