// A position is a whole percentage: how far a curtain or shutter is closed, and how far a window is open.
import { asWholeNumber, clamp } from '@/utils/values'

export const FULL_RANGE = { min: 0, max: 100 }

export function readPosition(value: unknown) {
  const position = asWholeNumber(value)
  return position === undefined ? undefined : clamp(position, 0, 100)
}

/** The percentage of a length at which a finger is. */
export const positionAt = (offset: number, length: number) =>
  length > 0 ? Math.round((100 * clamp(offset, 0, length)) / length) : 0

/** The position at which the inner edge of one half of a curtain lies under the finger. */
export const curtainPositionAt = (x: number, width: number, half: 'left' | 'right') =>
  half === 'left'
    ? positionAt(Math.trunc(x), width / 2)
    : 100 - positionAt(Math.trunc(x - width / 2), width / 2)
