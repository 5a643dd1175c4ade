import { clamp } from './values'

export interface SliderScale {
  min: number
  max: number
  step?: number
}

/** How much shorter than its track a knob's travel is, in px. */
export const KNOB_ALLOWANCE = 25

/** Where a value lies between the bounds, from 0 to 1. Without a span or a value it lies at the start. */
export function fractionOf(value: number, { min, max }: SliderScale) {
  return max > min && Number.isFinite(value) ? clamp((value - min) / (max - min), 0, 1) : 0
}

export const decimalsOf = (step: number) => String(step).split('.')[1]?.length ?? 0

/** Rounds away the floating-point error of adding tenths. */
export const roundedToStep = (value: number, step: number) => Number(value.toFixed(decimalsOf(step)))

/**
 * The value at a position of the knob's travel. With a step it is the nearest step. Without one it is
 * cut to a whole number from the hundredths of the travel, in double precision: 0.29 of 100 is 28.
 */
export function valueAtPosition(position: number, travel: number, { min, max, step }: SliderScale) {
  if (!(travel > 0 && max > min)) return min
  const fraction = clamp(position, 0, travel) / travel
  if (fraction === 1) return max
  if (!step) return Math.trunc(min + (max - min) * Number(fraction.toFixed(2)))
  const steps = Math.round(((max - min) * fraction) / step)
  return clamp(roundedToStep(min + steps * step, step), min, max)
}

/** The value that a key leads to; nothing for a key that means nothing to a slider. */
export function valueAfterKey(key: string, value: number, { min, max, step }: SliderScale) {
  const small = step || Math.max(1, Math.round((max - min) / 100))
  const large = small * Math.max(1, Math.round((max - min) / small / 10))
  const targets: Record<string, number> = {
    ArrowRight: value + small,
    ArrowUp: value + small,
    ArrowLeft: value - small,
    ArrowDown: value - small,
    PageUp: value + large,
    PageDown: value - large,
    Home: min,
    End: max,
  }
  const target = targets[key]
  return target === undefined ? undefined : clamp(roundedToStep(target, small), min, Math.max(min, max))
}
