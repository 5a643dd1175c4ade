import { circle, gradient, group, icon, line, palette, rect, shape, type Shapes } from '../kit'

/** On, off, or 'plain': in colour but at rest, for a picture that stays the same whatever the device does. */
export type DeviceState = boolean | 'plain'

/** The colours of a device in one state: whatever is coloured while it is on goes grey when it is off. */
export function lookOf(state: DeviceState, tint?: string) {
  const on = state !== false
  const lit = (colour: string, unlit = '#B4AFA9') => (on ? colour : unlit)
  return {
    on,
    /** Whether it gives off light, air or sound. */
    working: state === true,
    lit,
    /** The colour of the mode that it works in, where that is known. */
    tint,
    accent: lit(palette.accent),
    deep: lit(palette.accentDeep, palette.grey),
    soft: lit('#F5D3B4', '#D9D5D0'),
    /** What a display shows. */
    display: lit(palette.glow, '#7C7670'),
  }
}

export type Look = ReturnType<typeof lookOf>

/** A device on a square of 96 units. */
export type Drawing = (look: Look) => Shapes

export const EDGE = '#BFB3A6'
export const GLASS = '#4B4541'

// The edge sets a white housing off from a light background, and a dark one from a dark background.
const housing = (draw: (fill: string) => Shapes) =>
  group(`stroke="${EDGE}" stroke-width="1.4" stroke-linejoin="round"`, gradient('#FFFFFF', '#EEE7DF', draw))

export const box = (x: number, y: number, width: number, height: number, radius: number) =>
  housing((fill) => rect(x, y, width, height, radius, fill))

export const disc = (x: number, y: number, radius: number) => housing((fill) => circle(x, y, radius, fill))

export const shell = (path: string) => housing((fill) => shape(path, fill))

export const glass = (x: number, y: number, width: number, height: number, radius: number) =>
  group(
    'stroke="#7A726B" stroke-width="1.2"',
    gradient('#59524D', '#38332F', (fill) => rect(x, y, width, height, radius, fill)),
  )

/** Level grooves, one below the other. */
export function slits(x: number, y: number, width: number, count: number, step = 5, colour = EDGE) {
  return line(`M${x} ${y}h${width}${`m${-width} ${step}h${width}`.repeat(count - 1)}`, colour, 1.8)
}

/** A wall plate with a dark display that shows an icon. */
export const displayPlate = (path: string, { display }: Look) => [
  box(14, 14, 68, 68, 13),
  glass(22, 22, 52, 38, 7),
  icon(path, 48, 41, 26, display),
]

/** Three round keys in a row; the middle one is lit. */
export const keys = (y: number, { accent }: Look) => [
  circle(34, y, 3, EDGE),
  circle(48, y, 3.6, accent),
  circle(62, y, 3, EDGE),
]
