/*
 * Draws one picture, a faint accent disc that fills its square.
 */
import { circle, faded, folder, palette, svg } from '../kit'

export default [
  folder('deviceAddImgs', { 'd-back-img': svg(96, 96, faded(0.18, circle(48, 48, 48, palette.accent)), 2) }),
]
