import { circle, gradient, halo, line, moved, palette, rect, svg } from './kit'

const background = (radius: number) =>
  gradient('#EBB083', '#D2834B', (fill) => rect(0, 0, 96, 96, radius, fill))

const house = [
  halo(48, 52, 22, '#FFE3B3'),
  line(
    'M38 73H31Q25 73 25 67V45Q25 42 27.5 40L44.5 25Q48 22 51.5 25L68.5 40Q71 42 71 45V67Q71 73 65 73H58',
    palette.white,
    5.5,
  ),
  circle(48, 52, 7.5, palette.white),
  line('M48 68V73', palette.white, 5.5),
]

/** The app's mark on a square of 96 units: a house with a light on. */
export const mark = [background(24), ...house]

/** For a home screen, which cuts its own shape out of it. */
export const squareMark = [background(0), ...house]

export const logo = svg(96, 96, mark, 4)

// "VELMORA Tarvoli" as strokes, 20 units high, each letter from its own left edge.
const letters: [left: number, strokes: string][] = [
  [0, 'M0 0L8 20L16 0'],
  [23, 'M12 0H0V20H12M0 10H10'],
  [43, 'M0 0V20H11'],
  [61, 'M0 20V0L9 14L18 0V20'],
  [86, 'M0 10a10 10 0 0 1 20 0a10 10 0 0 1-20 0'],
  [113, 'M0 20V0H7a5.5 5.5 0 0 1 0 11H0M7 11L13 20'],
  [132, 'M0 20L8 0L16 20M3 14H13'],
  [162, 'M0 0H14M7 0V20'],
  [176, 'M13 7V20M0 13.5a6.5 6.5 0 0 1 13 0a6.5 6.5 0 0 1-13 0'],
  [196, 'M0 7V20M0 13Q1 7 7 7'],
  [208, 'M0 7L6 20L12 7'],
  [225, 'M0 13.5a6.5 6.5 0 0 1 13 0a6.5 6.5 0 0 1-13 0'],
  [245, 'M0 0V20'],
  [253, 'M0 7V20M0 1V1.2'],
]

/** The app's name in white, centred below a point; it is 253 × 20 units at scale 1. */
export const wordmark = (x: number, y: number, scale: number) =>
  moved(
    x - 126.5 * scale,
    y,
    scale,
    letters.map(([left, strokes]) => moved(left, 0, 1, line(strokes, palette.white, 2.2))),
  )
