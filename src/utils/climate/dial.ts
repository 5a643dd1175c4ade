// Where things lie on a dial. Points are counted from its centre with y downwards, and angles are
// degrees clockwise from the right: 90 is down, 180 left, 270 up.
import type { Point } from '@/utils/geometry'
import { clamp } from '@/utils/values'

export interface Arc {
  from: number
  sweep: number
  /** Touches count up to this angle; by default to the arc's end. */
  reach?: number
}

export const UPPER_HALF: Arc = { from: 180, sweep: 180 }
export const LEFT_HALF: Arc = { from: 90, sweep: 180 }
export const WIND_ARC: Arc = { from: 225, sweep: 93.6, reach: 350 }

/** How far past an end a fast finger may have got before it is next seen. */
const OVERSHOOT = 45

const turned = (degrees: number) => (degrees + 720) % 360

const angleOf = ({ x, y }: Point) => turned((Math.atan2(y, x) * 180) / Math.PI)

export function pointAt(angle: number, radius: number): Point {
  const radians = (angle * Math.PI) / 180
  return { x: radius * Math.cos(radians), y: radius * Math.sin(radians) }
}

export const distanceBetween = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y)

/** The angle of a position, of which a dial has those from 0 to `last`. */
export const angleAt = (arc: Arc, position: number, last: number) =>
  arc.from + (last > 0 ? (arc.sweep * clamp(position, 0, last)) / last : 0)

export function arcPath({ from, sweep }: Arc, radius: number) {
  const [start, end] = [pointAt(from, radius), pointAt(from + sweep, radius)]
  return `M${start.x} ${start.y}A${radius} ${radius} 0 ${sweep > 180 ? 1 : 0} 1 ${end.x} ${end.y}`
}

/** The position nearest to a touch, the higher of two equally near; nothing for a touch beside the arc. */
export function positionAt(arc: Arc, point: Point, last: number) {
  if (last < 1 || (point.x === 0 && point.y === 0)) return undefined
  const way = turned(angleOf(point) - arc.from)
  if (way > (arc.reach ?? arc.from + arc.sweep) - arc.from) return undefined
  return Math.min(Math.round((way * last) / arc.sweep), last)
}

/** Like `positionAt`, but a finger that runs off the arc has passed its end on the way. */
export function positionAfterMove(arc: Arc, from: Point, to: Point, last: number) {
  const position = positionAt(arc, to, last)
  if (position !== undefined || positionAt(arc, from, last) === undefined) return position
  if (turned(arc.from - angleOf(to)) <= OVERSHOOT) return 0
  return turned(angleOf(to) - arc.from - arc.sweep) <= OVERSHOOT ? last : undefined
}

/** Where a drag takes the knob of the left-half slider. Slipping off the bottom never leads to the top. */
export function leftHalfPosition(point: Point, position: number, last: number, thickness: number) {
  if (position === last && point.x >= thickness) return position
  if (position === 0 && point.x >= 0) return position
  if (point.x <= 0) return positionAt(LEFT_HALF, point, last) ?? position
  return point.y > 0 && position < last / 2 ? 0 : Math.max(last, 0)
}
