/*
 * Draws devices that heat, cool or move air on a square of 96 units. A drawing takes the look of a
 * device, whose colours are already settled for its state, and returns nested lists of shapes; a
 * later shape covers an earlier one, so the order of a list matters. Nothing is kept between
 * calls.
 */
import { mdiFan, mdiHomeThermometerOutline, mdiLeaf, mdiPower, mdiSnowflake, mdiThermometer } from '@mdi/js'
import { circle, icon, line, palette, rect, ring, shape, times } from '../kit'
import { box, disc, displayPlate, type Drawing, EDGE, GLASS, glass, keys, shell, slits } from './parts'

/** Three wavy streams of air, side by side. */
const streams = (top: number, colour: string) =>
  times(3, (index) => line(`M${32 + index * 16} ${top}q-5 5 0 10t0 10`, colour, 3.2))

/** Unless a mode gives it a colour, its air is grey: neither warm nor cold. */
export const airConditioner: Drawing = ({ working, accent, tint }) => {
  // At work the unit spans 20 to 56, which leaves room for the air from 63 down; at rest it spans
  // 29 to 65, near the middle.
  const top = working ? 20 : 29
  return [
    box(6, top, 84, 36, 9),
    rect(14, top + 25, 68, 5, 2.5, working ? GLASS : EDGE),
    line(`M15 ${top + 10}H29`, EDGE),
    rect(68, top + 7, 13, 6, 3, tint ?? accent),
    working && line('M29 63L24 76M42 63L40 80M54 63L56 80M67 63L72 76', tint ?? palette.grey, 3.2),
  ]
}

/**
 * The air stays in the picture at rest, in a translucent grey; it ends at 36, clear of the floor
 * at 44.
 */
export const floorHeating: Drawing = ({ working, accent, soft }) => [
  streams(16, working ? accent : '#B4AFA966'),
  box(6, 74, 84, 8, 3),
  shell('M22 44H74L90 76H6Z'),
  shape('M24 47H72L85 73H11Z', soft),
  line(
    'M22 70L29 53Q34 48 37 53L35 66Q39 72 44 66V53Q48 48 52 53V66Q57 72 61 66L59 53Q62 48 67 53L74 70',
    accent,
    3,
  ),
]

/**
 * The ducts come first, so that the housing covers their inner ends: the left one reaches 20, the
 * housing begins at 16.
 */
export const freshAir: Drawing = ({ accent, lit }) => [
  [32, 54].map((y) => [rect(6, y, 14, 12, 3, accent), rect(76, y, 14, 12, 3, accent)]),
  box(16, 18, 64, 62, 11),
  disc(48, 49, 22),
  ring(48, 49, 22, accent, 2.4),
  icon(mdiLeaf, 48, 49, 30, lit(palette.green)),
]

export const freshAirControl: Drawing = (look) => [displayPlate(mdiLeaf, look), keys(71, look)]

export const thermostat: Drawing = (look) => [displayPlate(mdiThermometer, look), keys(71, look)]

export const thermostatMaster: Drawing = (look) => [
  displayPlate(mdiPower, look),
  rect(34, 68, 28, 6, 3, look.accent),
]

export const roomTerminal: Drawing = (look) => [displayPlate(mdiHomeThermometerOutline, look), keys(71, look)]

/**
 * Odd pipes are blue and even ones accented, but both turn the same grey while off. The two
 * headers come last and hide the pipe ends.
 */
export const capillaryMat: Drawing = ({ accent, lit }) => [
  times(8, (index) => line(`M${20 + index * 8} 22V74`, index % 2 ? lit(palette.blue) : accent, 2.8)),
  box(10, 15, 76, 10, 5),
  box(10, 71, 76, 10, 5),
]

export const fanCoil: Drawing = ({ accent }) => [
  line('M20 28V19M76 28V19', palette.grey, 3),
  box(7, 26, 82, 46, 8),
  [29, 67].map((x) => [circle(x, 46, 14, GLASS), icon(mdiFan, x, 46, 25, accent)]),
  slits(17, 66, 62, 1),
]

export const returnAir: Drawing = ({ accent }) => [
  box(10, 14, 76, 46, 7),
  glass(17, 21, 62, 32, 3),
  slits(19, 27, 58, 4, 6.7, palette.cream),
  times(3, (index) => line(`M${30 + index * 18} 84V68m-5 5l5-5l5 5`, accent, 3)),
]

export const heatPump: Drawing = ({ accent, display }) => [
  line('M22 76V81M74 76V81', palette.grey, 6),
  box(8, 18, 80, 59, 8),
  circle(37, 47, 22, GLASS),
  icon(mdiFan, 37, 47, 39, accent),
  glass(66, 26, 15, 15, 3),
  icon(mdiSnowflake, 73.5, 33.5, 11, display),
  slits(67, 50, 13, 4),
]
