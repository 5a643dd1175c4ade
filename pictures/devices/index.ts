import { svg } from '../kit'
import * as climate from './climate'
import * as living from './living'
import * as panels from './panels'
import { type DeviceState, lookOf } from './parts'
import * as sensors from './sensors'

const drawings = { ...living, ...climate, ...sensors, ...panels }

export type DeviceKind = keyof typeof drawings

/** A device on a clear square: warm and at work while on, grey and at rest while off. */
export const device = (kind: DeviceKind, state: DeviceState = true, pixels = 384, tint?: string) =>
  svg(96, 96, drawings[kind](lookOf(state, tint)), pixels / 96)
