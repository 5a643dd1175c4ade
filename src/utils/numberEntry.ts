import { decimalsOf, roundedToStep, type SliderScale } from './sliderScale'
import { asNumber, clamp } from './values'

export type NumberScale = Required<SliderScale>

/** The whole part, or with a finer step the nearest number that has the step's decimals. */
const onScale = (number: number, { step }: NumberScale) =>
  step < 1 ? roundedToStep(number, step) : Math.trunc(number)

export const numberText = (number: number, scale: NumberScale) =>
  onScale(number, scale).toFixed(scale.step < 1 ? decimalsOf(scale.step) : 0)

/** A value that is no number, such as "~", counts as the lower bound. */
export const numberOn = (value: unknown, scale: NumberScale) => onScale(asNumber(value) ?? scale.min, scale)

/** One step up or down. It ends at the bound, and from beyond a bound it only leads back. */
export function stepped(from: number, direction: 1 | -1, scale: NumberScale) {
  const to = onScale(from + direction * scale.step, scale)
  return clamp(to, Math.min(from, scale.min), Math.max(from, scale.max))
}

/** The number that a typed text stands for; nothing when it is none, or out of range and not to be clamped. */
export function typedNumber(typed: string, scale: NumberScale, outOfRange: 'refuse' | 'clamp' = 'refuse') {
  if (asNumber(typed) === undefined) return undefined
  const number = numberOn(typed, scale)
  const within = clamp(number, scale.min, scale.max)
  return within === number || outOfRange === 'clamp' ? within : undefined
}
