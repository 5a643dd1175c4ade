import type { ValueRangeEntry } from '@/types/records'
import type { NumberScale } from '@/utils/numberEntry'
import { asWholeNumber } from '@/utils/values'

/** The bounds and the step of a function's number; a bound that its range lacks is 0 or `defaultMax`. */
export function scaleOf(actName: string, range: readonly ValueRangeEntry[], defaultMax = 100): NumberScale {
  const bound = (name: string) => asWholeNumber(range.find((entry) => entry.name === name)?.value)
  const step = actName === '甲醛' || actName === 'TVOC' ? 0.01 : 1
  return { min: bound('min') ?? 0, max: bound('max') ?? defaultMax, step }
}
