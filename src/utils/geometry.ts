// Where things lie on a ring and on the colour wheel. Points are counted from the centre, y downwards.
import type { Hsb } from './colours'

export interface Point {
  x: number
  y: number
}

/** The positions of one turn of a ring, counted clockwise from straight down. */
export const TURN = 100
/** A finger has crossed the bottom when it was this close on one side and is this close on the other. */
const SEAM = TURN / 30

const clockwiseFromRight = ({ x, y }: Point) => (Math.atan2(y, x) / (2 * Math.PI) + 1) % 1

/** The position that lies in the direction of a point. */
export const ringPosition = ({ x, y }: Point) => Math.round(clockwiseFromRight({ x: y, y: -x }) * TURN)

/** A ring with two ends stops at them: crossing the bottom must not jump from full to dark or back. */
export function heldAtEnds(from: number, to: number) {
  if (from >= TURN) return to < TURN / 2 ? TURN : to
  if (from > TURN - SEAM && to < SEAM) return TURN
  return to - from >= TURN / 2 ? 0 : to
}

/** The hue ring has red on the right and runs counter-clockwise, like the wheel. */
export const hueAtPosition = (position: number) => Math.round(630 - (position * 360) / TURN) % 360

export const positionOfHue = (hue: number) => Math.round(((630 - hue) * TURN) / 360) % TURN

/** The wheel's colour at a point, for a wheel of radius 1. Beyond the rim it is the rim's. */
export const wheelColour = (point: Point): Hsb => ({
  h: Math.round(360 - 360 * clockwiseFromRight(point)),
  s: Math.round(100 * Math.min(Math.hypot(point.x, point.y), 1)),
  b: 100,
})

export function wheelPoint({ h, s }: Hsb): Point {
  const angle = (-h * Math.PI) / 180
  return { x: (s / 100) * Math.cos(angle), y: (s / 100) * Math.sin(angle) }
}
