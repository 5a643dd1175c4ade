import { join } from 'node:path'
import { clamp } from '@/utils/values'
import { mark, wordmark } from '../brand'
import { projectRoot } from '../collect'
import { backdrop, faded, halo, moved, palette, placed, svg } from '../kit'
import { recordFilm } from './record'

const [width, height] = [592, 1280]
const [x, y] = [width / 2, height * 0.36]

// The sky stands still: the recorder breaks a wide, slow change of colour into blocks.
const sky = placed(backdrop('ember', width, height, false), 0, 0, width, height)

/** From 0 to 1 between two moments, slow at both ends. */
function rise(time: number, from: number, to: number) {
  const part = clamp((time - from) / (to - from), 0, 1)
  return part * part * (3 - 2 * part)
}

/** A light comes on in the dark. */
function frame(time: number) {
  const light = rise(time, 0, 0.8)
  const name = rise(time, 0.5, 1.3)
  const scale = 1.35 + 0.2 * light
  return svg(width, height, [
    sky,
    faded(0.4 * light, halo(x, y, 140 + 100 * rise(time, 0, 1.6), palette.glow)),
    faded(light, moved(x - 48 * scale, y - 48 * scale, scale, mark)),
    faded(name, wordmark(x, y + 136 - 14 * name, 1.25)),
  ])
}

await recordFilm(join(projectRoot, 'static/launchImg/launchVideo2.mp4'), {
  width,
  height,
  seconds: 3,
  bitsPerSecond: 3_000_000,
  frame,
})
