/*
 * Draws lights, window covers, switches and home electronics on a square of 96 units. The look
 * tells two things apart: being on picks colours and positions, such as an open drawer, while
 * working adds light or sound. A plain look is on without working, so it shows a lamp in colour
 * but without its beam. Shapes are listed from back to front, and nothing is kept between calls.
 */
import { mdiFan, mdiLightningBolt, mdiMusicNote, mdiPower } from '@mdi/js'
import { circle, faded, gradient, halo, icon, line, palette, rect, ring, shape, times, turned } from '../kit'
import { box, disc, type Drawing, EDGE, GLASS, glass, type Look, shell, slits } from './parts'

/**
 * Both stops are one colour and differ only in alpha, from 80% (CC) to nothing, so the light fades
 * without changing its hue.
 */
const beam = (path: string) => gradient('#FFC670CC', '#FFC67000', (fill) => shape(path, fill))

export const lamp: Drawing = ({ working, lit, accent, deep }) => [
  working && [beam('M22 55H74L90 92H6Z'), halo(48, 60, 24, palette.glow)],
  line('M48 10V26', palette.grey, 2.4),
  rect(38, 6, 20, 5, 2.5, palette.grey),
  circle(48, 56, 10, lit('#FFF3D2', '#DEDAD5')),
  rect(42, 22, 12, 9, 3, deep),
  shape('M18 54C19 38 32 28 48 28S77 38 78 54Q78 57 75 57H21Q18 57 18 54Z', accent),
  faded(0.5, line('M27 48Q30 38 40 35', palette.white, 2.4)),
]

/**
 * The beam is turned along with the head, so it keeps pointing where the lamp does; the stem and
 * the hinge stay outside the turn.
 */
export const spotlight: Drawing = ({ working, lit, accent }) => [
  line('M42 14V30', palette.grey, 4),
  box(20, 9, 44, 7, 3.5),
  turned(-28, 42, 32, [
    working && beam('M30 60H54L68 92H16Z'),
    rect(31, 56, 22, 8, 4, lit('#FFE2A6', '#DEDAD5')),
    box(28, 24, 28, 35, 7),
    rect(27, 53, 30, 7, 2.5, accent),
  ]),
  circle(43, 34, 2.6, EDGE),
]

/**
 * The three spots are one circle, 6.5 above the centre at 48, 37, turned by 0, 120 and 240
 * degrees; its radius is 6.5 too, so they meet in the middle.
 */
export const colourLamp: Drawing = ({ working, lit }) => [
  working && halo(48, 40, 40, '#F6BFA5'),
  gradient(lit('#B79BE6', '#E2DFDB'), lit('#FFC07A', '#C4BFB9'), (fill) =>
    shape('M37 68C37 58 24 54 24 38A24 24 0 0 1 72 38C72 54 59 58 59 68Z', fill),
  ),
  faded(0.85, circle(48, 37, 16, palette.white)),
  [palette.red, palette.green, palette.blue].map((colour, index) =>
    turned(index * 120, 48, 37, faded(0.9, circle(48, 30.5, 6.5, lit(colour)))),
  ),
  rect(42, 78, 12, 9, 4, palette.grey),
  box(36, 66, 24, 16, 4),
  slits(41, 72, 14, 2, 4.5),
]

const pane = ({ lit }: Look, x: number, y: number, width: number, height: number) =>
  gradient(lit('#B9DAF0', '#D9DBDD'), lit('#FFF0D6', '#ECEBE9'), (fill) => rect(x, y, width, height, 2, fill))

export const curtain: Drawing = (look) => {
  // Just the left half: on is drawn aside, off hangs to 47.4, which leaves a gap of 1.2 to its
  // mirror image at 48.6.
  const cloth = look.on
    ? [
        shape('M13 18H42C41 38 33 52 24 58C28 66 29 74 29 83H13Z', look.accent),
        line('M22 22Q22 42 18 54M32 22Q31 40 23 52M20 64V79', look.deep, 1.4),
        line('M14 58H24', palette.accentSoft, 3),
      ]
    : [rect(13, 18, 34.4, 65, 2, look.accent), line('M22 22V79M31 22V79M40 22V79', look.deep, 1.4)]
  // The matrix maps x to 96 - x, so the left edge at 13 lands at 83. Keep the cloth a flat list
  // without conditions: join would put commas into a nested list and the word false for a skipped
  // shape.
  return [
    box(18, 19, 60, 58, 3),
    pane(look, 22, 22, 52, 51),
    line('M48 22V73M22 48H74', palette.white),
    cloth,
    `<g transform="matrix(-1 0 0 1 96 0)">${cloth.join('')}</g>`,
    line('M9 16H87', '#8C7F73', 4),
  ]
}

export const rollerShutter: Drawing = (look) => {
  // On is open. A drop of 24 gives 3 grooves and one of 54 gives 6 (6.75 rounded down); the bottom
  // bar follows the drop and covers the lower edge.
  const drop = look.on ? 24 : 54
  return [
    box(18, 18, 60, 66, 4),
    pane(look, 23, 22, 50, 57),
    line('M48 22V79', palette.white),
    rect(20, 20, 56, drop, 0, look.accent),
    slits(23, 29, 50, Math.floor(drop / 8), 7.5, look.deep),
    rect(18, 19 + drop, 60, 5, 2.5, look.deep),
    box(13, 12, 70, 11, 5),
    line('M84 24V54', palette.grey, 1.4),
    circle(84, 56, 2.6, look.accent),
  ]
}

export const windowPusher: Drawing = (look) => [
  box(18, 12, 60, 66, 5),
  pane(look, 24, 18, 48, 54),
  look.on
    ? [
        faded(0.5, shape('M24 18H72L84 60H12Z', palette.blue)),
        line('M24 18H72L84 60H12ZM48 61V76', look.accent, 3.6),
      ]
    : line('M24 18H72V70H24Z', look.accent, 3.6),
  line('M36 40L46 28M45 43L53 33', palette.white),
  box(30, 75, 36, 11, 5),
  circle(58, 80.5, 2, look.accent),
]

/**
 * Drawn upright, then turned by 45 degrees. The rod and its ring both shift by 18 between on and
 * off, so change them together. The housing comes later and hides the rod's lower end.
 */
export const pushRod: Drawing = ({ on, accent }) =>
  turned(45, 48, 48, [
    rect(44, on ? 6 : 24, 8, 40, 2, accent),
    ring(48, on ? 3 : 21, 4.5, accent, 3.4),
    ring(48, 91, 4.5, palette.grey, 3.4),
    box(55, 58, 16, 27, 5),
    box(39, 38, 18, 49, 5),
    rect(39.7, 45, 16.6, 4, 0, accent),
    slits(60, 66, 6, 3),
  ])

/**
 * An open drawer's front is wider, 68 instead of 52, as if it were nearer; its handle moves down
 * by the same 8 units as the front.
 */
export const drawer: Drawing = ({ on, accent, soft }) => [
  line('M24 76V85M72 76V85', palette.grey, 4),
  box(16, 16, 64, 62, 7),
  box(22, 22, 52, 22, 4),
  line('M41 33H55', EDGE, 3),
  on && shape('M23 49H73L81 58H15Z', soft),
  on ? rect(14, 57, 68, 23, 4, accent) : rect(22, 49, 52, 23, 4, accent),
  line(`M41 ${on ? 68 : 60}H55`, palette.white, 3),
]

export const socket: Drawing = ({ accent, lit }) => [
  box(14, 14, 68, 68, 15),
  disc(48, 48, 24),
  ring(48, 48, 24, lit(accent, EDGE), 3),
  line('M43 34V40M53 34V40M48 47V52M40 56L43 61M56 56L53 61', GLASS, 2.8),
  circle(73, 23, 2.4, accent),
]

export const relay: Drawing = ({ accent, deep }) => [
  line('M33 72V86M43 72V86', deep, 3),
  line('M53 72V86M63 72V86', palette.grey, 3),
  box(19, 12, 58, 64, 11),
  circle(48, 37, 16, accent),
  icon(mdiPower, 48, 37, 21, palette.white),
  glass(26, 60, 44, 10, 3),
  times(4, (index) => circle(33 + index * 10, 65, 2.3, EDGE)),
]

export const breaker: Drawing = ({ on, accent }) => [
  rect(10, 40, 76, 16, 2, '#BDB7B0'),
  box(30, 8, 36, 80, 6),
  [16, 80].map((y) => [circle(48, y, 4, EDGE), line(`M46 ${y}h4`, GLASS, 1.2)]),
  box(27, 24, 42, 48, 5),
  icon(mdiLightningBolt, 48, 32, 12, accent),
  glass(40, 40, 16, 26, 3),
  rect(35, on ? 41 : 55, 26, 10, 3, accent),
]

export const speaker: Drawing = ({ working, accent, deep }) => [
  box(23, 12, 46, 74, 11),
  circle(46, 30, 8, GLASS),
  circle(46, 30, 3, accent),
  circle(46, 61, 17, GLASS),
  circle(46, 61, 12, accent),
  circle(46, 61, 5, deep),
  working && [icon(mdiMusicNote, 82, 26, 20, accent), faded(0.6, icon(mdiMusicNote, 12, 48, 15, accent))],
]

export const fan: Drawing = ({ accent }) => [
  box(44, 60, 8, 24, 2),
  box(29, 81, 38, 7, 3.5),
  disc(48, 38, 29),
  icon(mdiFan, 48, 38, 54, accent),
  disc(48, 38, 5),
]

export const television: Drawing = ({ on }) => [
  line('M28 72L23 80M68 72L73 80', palette.grey, 3),
  glass(7, 19, 82, 53, 5),
  on && [
    gradient('#EFAE80', '#FCE7CB', (fill) => rect(11, 23, 74, 45, 2, fill)),
    circle(66, 37, 6, palette.cream),
    shape('M11 60Q28 42 46 56T85 54V68H11Z', palette.accentDeep),
  ],
]

export const topBox: Drawing = ({ on, accent, display }) => [
  on && line('M39 33Q48 25 57 33M32 26Q48 12 64 26', accent, 3),
  line('M22 70V73M74 70V73', palette.grey, 5),
  shell('M20 40H76L86 51H10Z'),
  box(9, 50, 78, 20, 5),
  glass(17, 55, 32, 10, 3),
  line('M22 60H30M35 60H44', display),
  circle(76, 60, 4, accent),
  circle(65, 60, 2, EDGE),
]

/**
 * The halo lies over the housing but under the lens, so the front glows around it.
 */
export const projector: Drawing = ({ working, lit, accent }) => [
  line('M22 68V74M74 68V74', palette.grey, 5),
  box(9, 32, 78, 38, 10),
  slits(19, 44, 20, 3, 6),
  working && halo(63, 50, 30, palette.glow),
  circle(63, 50, 15, GLASS),
  circle(63, 50, 10, accent),
  circle(63, 50, 5, lit('#FFF3D2', '#DEDAD5')),
]
