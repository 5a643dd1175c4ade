// What decorates the corners of a pad's pop-up: plainly things, and never a disc, which would pass for a button.
import { palette } from './palette'
import { faded, line, moved, shape, svg, turned } from './shapes'

/** Its stalk stands at the point; 0 degrees is to the right. */
const leaf = (x: number, y: number, degrees: number, size = 1, colour = palette.green) =>
  turned(degrees, x, y, moved(x, y, size, shape('M0 0Q6 -7 16 0Q6 7 0 0Z', colour)))

// prettier-ignore
const VINE_LEAVES = [
  [26, 8, 25], [44, 6, -20], [58, 7, 22], [76, 8, -25], [90, 7, 20], [106, 5, -5],
  [11, 19, 125], [8, 36, 62], [8, 52, 112], [10, 68, 60], [10, 84, 115], [8, 100, 85],
] as const

/** It keeps to the margins of the upper left corner, clear of the title. */
export const vine = svg(
  200,
  200,
  faded(
    0.75,
    line('M106 5Q80 10 58 7T26 8Q12 11 9 28T10 68T8 100', palette.green, 1.4),
    VINE_LEAVES.map(([x, y, degrees]) => leaf(x, y, degrees, 0.85)),
  ),
  3,
)

/** Leaves in a draught, for what opens a window. */
export const breeze = svg(
  100,
  100,
  [
    faded(0.6, line('M8 30Q24 22 42 28T74 24M24 42Q40 36 56 41T92 36', palette.blue, 1.6)),
    faded(0.75, leaf(78, 23, -30), leaf(40, 17, -12, 0.7), leaf(4, 44, -20, 0.8)),
  ],
  3,
)
