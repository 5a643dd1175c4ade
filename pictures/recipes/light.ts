/*
 * Draws the colour wheels that lamps are set with, and the pad's hanging lamp with its switch.
 * Both wheels come from `wedges`, which asks a function for the colour at each degree; the lamp is
 * one drawing with colours for its shade and an on and an off state.
 */
import { mdiPower } from '@mdi/js'
import {
  badge,
  circle,
  faded,
  folder,
  gradient,
  group,
  halo,
  line,
  onOff,
  palette,
  rect,
  shape,
  svg,
  times,
  turned,
} from '../kit'

/**
 * Both the number of wedges and the full turn in the colour sums, so the two stay in step.
 */
const DEGREES = 360

/** A disc of one-degree wedges, clockwise from the right. They overlap, so that no seam shows. */
const wedges = (colourAt: (degree: number) => string) => [
  '<clipPath id="disc"><circle cx="100" cy="100" r="100"/></clipPath>',
  group(
    'clip-path="url(#disc)" shape-rendering="crispEdges"',
    times(DEGREES, (degree) =>
      turned(degree, 100, 100, shape('M100 100L202 99L202 102.8Z', colourAt(degree))),
    ),
  ),
]

/**
 * Wedges advance clockwise, so subtracting the degree makes the hues run the other way: red on the
 * right, hue 90 at the top, 270 at the bottom. The remainder turns 360 into 0 for the first wedge.
 * The white laid over it fades from the centre to nothing at the rim, where the colours stay full.
 */
const wheel = svg(
  200,
  200,
  [
    wedges((degree) => `hsl(${(DEGREES - degree) % DEGREES}, 100%, 50%)`),
    '<radialGradient id="pale"><stop stop-color="#fff"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>',
    circle(100, 100, 100, 'url(#pale)'),
  ],
  3,
)

/** Warm at the bottom, then clockwise through white to cool. */
function whiteAt(degree: number) {
  // Shifts the count so that 0 is the bottom, which is degree 90 of the wheel: (90 + 270) % 360 =
  // 0.
  const turn = ((degree + 270) % DEGREES) / DEGREES
  const tint = turn < 0.5 ? [255, 176, 32] : [94, 170, 250]
  // 1 at the bottom, 0 at the top. On the left, degree 180 gives a turn of 0.25 and a strength of
  // 0.5, so the warm tint is mixed halfway with white to rgb(255,216,144). Warm and cool meet at
  // full strength at the bottom, so the colour jumps there, while the top is pure white.
  const strength = Math.abs(turn - 0.5) * 2
  return `rgb(${tint.map((channel) => Math.round(255 + (channel - 255) * strength)).join()})`
}

/** A lamp that hangs from the top edge; its screen draws the beam below the shade. */
const pendant = (on: boolean, top: string, bottom: string) =>
  svg(
    160,
    160,
    [
      line('M80 0V66', palette.grey, 2.4),
      on && halo(80, 130, 30, palette.white),
      circle(80, 129, 15, on ? '#FFF6DC' : '#77716C'),
      rect(71, 60, 18, 16, 5, on ? palette.sand : palette.grey),
      gradient(on ? top : '#A8A29C', on ? bottom : '#827C77', (fill) =>
        shape('M14 129C17 94 44 72 80 72S143 94 146 129Q146 133 142 133H18Q14 133 14 129Z', fill),
      ),
      faded(0.4, line('M32 116Q39 94 62 86', palette.white, 3)),
    ],
    3,
  )

/**
 * One wheel serves both the phone and the pad. A lamp that is off ignores the shade colours it is
 * given, so `c_lamp_off` and `c_rgbw_off` look the same.
 */
export default [
  folder('lampImgs', { chromatographic: wheel, 'colorTemp-plate-img': svg(200, 200, wedges(whiteAt), 3) }),
  folder('padGroupImgs/lampImgs', {
    chromatographic: wheel,
    'c_lamp_*': onOff((on) => pendant(on, '#EDB183', palette.accentDeep)),
    'c_lamp_switch_*': onOff((on) => badge(mdiPower, on ? palette.accent : '#5E5955')),
  }),
  folder('padGroupImgs/rgbwLampImgs', { 'c_rgbw_*': onOff((on) => pendant(on, palette.cream, '#CDBFE8')) }),
]
