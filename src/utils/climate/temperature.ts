import type { Bounds } from '@/utils/deviceFunctions'
import { asNumber, asWholeNumber, clamp } from '@/utils/values'

/** How a screen shows a set temperature. */
export type TemperatureRule = (value: string, bounds: Bounds) => number | undefined

export const withinBounds: TemperatureRule = (value, { min, max }) =>
  min > max ? undefined : clamp(asWholeNumber(value) ?? min, min, max)

export const asReceived: TemperatureRule = (value, { min }) => asNumber(value) ?? min

/** A controller that was never set says 0. */
export const wholeOrLowest: TemperatureRule = (value, { min }) => asWholeNumber(value) || min

/**
 * Where a step leads: never past a bound, and from outside to the nearer one. Nothing when it is at that
 * bound already.
 */
export function stepWithin(from: number, to: number, { min, max }: Bounds) {
  const hasRoom = to > from ? from < max : from > min
  return hasRoom && min <= max ? clamp(to, min, max) : undefined
}
