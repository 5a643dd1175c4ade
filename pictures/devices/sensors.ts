/*
 * Draws sensors, alarms, a valve and a lock on a square of 96 units. In several of them, working
 * stands for an alarm or a detection and changes more than colour: it adds waves, smoke or rays,
 * or moves parts. A plain look is on without working, so it shows the quiet pose in colour. Shapes
 * are listed from back to front.
 */
import { mdiFingerprint, mdiFire, mdiHome, mdiHumanMale, mdiRadar, mdiWalk, mdiWater } from '@mdi/js'
import { circle, faded, halo, icon, line, moved, palette, rect, ring, shape, times } from '../kit'
import { box, disc, type Drawing, EDGE, GLASS, glass, shell, slits } from './parts'

export const motionSensor: Drawing = ({ working, accent }) => [
  working && line('M13 28Q7 42 13 56M83 28Q89 42 83 56', accent, 3),
  box(43, 66, 10, 16, 2),
  box(31, 79, 34, 7, 3.5),
  disc(48, 42, 29),
  circle(48, 42, 20, accent),
  icon(mdiWalk, 48, 42, 28, palette.white),
]

export const panicButton: Drawing = ({ lit }) => {
  // Runs from the upper right end down to the lower left, 7 wide and 9 high. It starts with an
  // absolute move, so two of them can be joined into one path; at 31 and 58 they stand 4.2 from
  // the ring between them.
  const letterS = (x: number) => `M${x + 7} 43.5c-2-3-7-2-7 1c0 4 7 2.5 7 7c0 3-5 4-7 1`
  return [
    disc(48, 48, 36),
    circle(48, 49.5, 26, lit('#BC4C41', palette.grey)),
    circle(48, 47.5, 26, lit(palette.red)),
    line(letterS(31) + letterS(58), palette.white, 2.6),
    ring(48, 48, 5.8, palette.white, 2.6),
  ]
}

/**
 * Working wins over the look's own colours: red at work, blue while plain, grey while off.
 */
export const gasSensor: Drawing = ({ working, lit }) => [
  box(19, 12, 58, 72, 14),
  circle(48, 39, 18, working ? palette.red : lit(palette.blue)),
  icon(mdiFire, 48, 39, 25, palette.white),
  slits(33, 65, 30, 3),
  circle(68, 21, 2.4, working ? palette.red : EDGE),
]

/**
 * At rest the whole detector moves down by 13, since no smoke needs the space below.
 */
export const smokeSensor: Drawing = ({ working, accent }) =>
  moved(0, working ? 0 : 13, 1, [
    shell('M17 30H79L72 50Q70 54 65 54H31Q26 54 24 50Z'),
    box(9, 20, 78, 13, 5),
    line('M20 26.5H76', accent, 2.4),
    times(6, (index) => line(`M${30.5 + index * 7} 39V46`, GLASS, 2.4)),
    working && halo(48, 56, 15, palette.red),
    rect(41, 53, 14, 5, 2.5, working ? palette.red : EDGE),
    working && times(3, (index) => line(`M${33 + index * 15} 66q-5 5 0 9t0 9`, palette.grey, 3.2)),
  ])

/**
 * The q draws the first half wave and each t mirrors the one before, 12 units long: 6 of them
 * reach from 12 to 84, 4 from 24 to 72.
 */
export const waterSensor: Drawing = ({ working, lit }) => [
  working &&
    line(`M12 76q6-6 12 0${'t12 0'.repeat(5)}M24 86q6-6 12 0${'t12 0'.repeat(3)}`, palette.blue, 3.2),
  moved(0, working ? 0 : 6, 1, [
    line('M38 66V73M58 66V73', palette.grey, 3.4),
    disc(48, 40, 29),
    icon(mdiWater, 48, 39, 42, lit(palette.blue)),
  ]),
]

/**
 * The disc hides where the water stops: while off, the line ends at 34 and the disc begins at 30.
 */
export const valve: Drawing = ({ on, accent, deep, lit }) => [
  box(6, 56, 84, 18, 3),
  line(on ? 'M10 65H86' : 'M10 65H34', lit(palette.blue), 5),
  box(43, 28, 10, 24, 2),
  box(16, 51, 8, 28, 3),
  box(72, 51, 8, 28, 3),
  disc(48, 63, 18),
  icon(mdiWater, 48, 63, 22, lit(palette.blue)),
  rect(25, 22, 46, 10, 5, accent),
  rect(42, 18, 12, 17, 4, deep),
]

export const thermometer: Drawing = ({ accent, lit }) => [
  box(14, 14, 68, 68, 18),
  line('M36 29V56', EDGE, 9),
  line('M36 29V56', palette.white, 6),
  line('M36 40V58', accent, 4),
  circle(36, 61, 8.5, accent),
  icon(mdiWater, 62, 56, 28, lit(palette.blue)),
  slits(46, 29, 6, 3),
]

/**
 * Working means open: the gap between the halves grows from 3 to 16. The bar and the dot move with
 * the body by 6.
 */
export const doorSensor: Drawing = ({ working, accent }) => [
  box(working ? 15 : 21, 14, 34, 68, 12),
  box(working ? 65 : 58, 26, 17, 44, 8),
  rect(working ? 29 : 35, 26, 6, 18, 3, accent),
  circle(working ? 32 : 38, 69, 2.4, EDGE),
  working && line('M54 42H60M54 48H60M54 54H60', accent, 2.4),
]

export const siren: Drawing = ({ working, accent, soft }) => [
  working && [
    halo(48, 48, 38, '#F6B49A'),
    line('M48 8V15M21 19L26 24M75 19L70 24M10 44H17M79 44H86', accent, 3.2),
  ],
  shape('M27 66V45A21 21 0 0 1 69 45V66Z', working ? palette.red : soft),
  faded(0.55, line('M35 52V45Q35 36 43 33', palette.white, 3)),
  box(18, 64, 60, 19, 6),
  times(5, (index) => line(`M${34 + index * 7} 70V77`, EDGE)),
]

/**
 * Bars share their foot at 55, so a bar of 18 starts at 37. While off, even bars take the
 * display's grey as well.
 */
export const airBox: Drawing = ({ display, lit }) => [
  box(12, 18, 72, 62, 14),
  glass(20, 26, 56, 36, 7),
  [10, 18, 13, 22, 16].map((height, index) =>
    rect(28 + index * 8.7, 55 - height, 5, height, 2.5, index % 2 ? display : lit('#8FD0A6', display)),
  ),
  times(7, (index) => circle(30 + index * 6, 71, 1.5, EDGE)),
]

export const fallRadar: Drawing = ({ accent }) => [
  box(14, 14, 68, 68, 20),
  circle(48, 48, 25, accent),
  icon(mdiRadar, 48, 48, 36, palette.white),
]

export const presenceRadar: Drawing = ({ accent, soft }) => [
  disc(48, 48, 37),
  ring(48, 48, 29, soft, 2.4),
  ring(48, 48, 23, soft, 2.4),
  circle(48, 48, 17, accent),
  icon(mdiHumanMale, 48, 48, 24, palette.white),
]

export const curtainSensor: Drawing = ({ working, accent }) => [
  faded(working ? 1 : 0.3, line('M37 64L25 86M44 65L40 88M52 65L56 88M59 64L71 86', accent, 2.6)),
  box(30, 9, 36, 50, 12),
  circle(48, 19, 2.4, accent),
  glass(37, 28, 22, 24, 7),
  line('M44 33V47M52 33V47', accent, 1.6),
]

/**
 * Nine dots in rows of three: index 5 gives column 2 and row 1, a dot at 51, 26.
 */
export const doorLock: Drawing = ({ accent, display }) => [
  glass(24, 6, 36, 84, 11),
  times(9, (index) => circle(33 + (index % 3) * 9, 18 + Math.floor(index / 3) * 8, 2, display)),
  rect(42, 53, 40, 10, 5, accent),
  circle(42, 58, 11.5, accent),
  circle(42, 58, 8.5, GLASS),
  icon(mdiFingerprint, 42, 58, 13, display),
  line('M42 78V82', EDGE, 2.4),
]

export const shield: Drawing = ({ accent }) => [
  shell('M48 9L81 21V45C81 65 67 80 48 88C29 80 15 65 15 45V21Z'),
  shape('M48 17L74 26.5V45C74 61 63 73 48 80C33 73 22 61 22 45V26.5Z', accent),
  icon(mdiHome, 48, 46, 32, palette.white),
]
