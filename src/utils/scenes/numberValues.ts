import type { ValueRangeEntry } from '@/types/records'
import { asNumber, asWholeNumber, clamp } from '@/utils/values'

export interface NumberScale {
  min: number
  max: number
  step: number
}

/** The bounds and the step of a function's number; a bound that its range lacks is 0 or `defaultMax`. */
export function scaleOf(actName: string, range: ValueRangeEntry[], defaultMax = 100): NumberScale {
  const bound = (name: string) => asWholeNumber(range.find((entry) => entry.name === name)?.value)
  const step = actName === '甲醛' || actName === 'TVOC' ? 0.01 : 1
  return { min: bound('min') ?? 0, max: bound('max') ?? defaultMax, step }
}

export const numberText = (number: number, { step }: NumberScale) =>
  step < 1 ? number.toFixed(2) : String(Math.trunc(number))

/** A value that is no number, such as "~", stands at the lower bound. */
export const numberOn = (value: unknown, scale: NumberScale) =>
  Number(numberText(asNumber(value) ?? scale.min, scale))

/** One step up or down. It ends at the bound, and from beyond a bound it only leads back. */
export function steppedText(value: unknown, direction: 1 | -1, scale: NumberScale) {
  if (asNumber(value) === undefined) return numberText(scale.min, scale)
  const from = numberOn(value, scale)
  const to = clamp(from + direction * scale.step, Math.min(from, scale.min), Math.max(from, scale.max))
  return numberText(to, scale)
}

/** The value that a typed text stands for, or nothing when it is no number between the bounds. */
export function typedText(typed: string, scale: NumberScale) {
  if (asNumber(typed) === undefined) return undefined
  const number = numberOn(typed, scale)
  return number >= scale.min && number <= scale.max ? numberText(number, scale) : undefined
}
