/*
 * Records a four-second film of a cat that hops across a meadow.
 */
import { join } from 'node:path'
import { mdiCat } from '@mdi/js'
import { projectRoot } from '../collect'
import { backdrop, icon, palette, placed, svg } from '../kit'
import { recordFilm } from './record'

const [width, height, seconds] = [480, 270, 4]
const garden = placed(backdrop('meadow', width, height, false), 0, 0, width, height)

/** A cat hops through the picture. */
function frame(time: number) {
  // The centre travels 540 units, from 30 outside one edge to 30 outside the other; half the icon
  // is 28, so it starts out of sight.
  const x = -30 + (time / seconds) * (width + 60)
  return svg(width, height, [
    garden,
    icon(mdiCat, x, 225 - 16 * Math.abs(Math.sin(time * 6)), 56, palette.cream),
  ])
}

await recordFilm(join(projectRoot, 'simulator/services/camera/garden.mp4'), {
  width,
  height,
  seconds,
  bitsPerSecond: 300_000,
  frame,
})
