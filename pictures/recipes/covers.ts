/*
 * Draws the controls and scenery for curtains, roller shutters, window pushers and push rods. The
 * phone folder takes plain white icons, while most pad buttons go through `key`, which adds an on
 * and an off state to each action. The curtain cloth is built here from repeated pleats; the
 * landscapes, the vine and the breeze come from the kit.
 */
import {
  mdiArrowCollapseHorizontal,
  mdiArrowDown,
  mdiArrowExpandHorizontal,
  mdiArrowUp,
  mdiPause,
  mdiRotateLeft,
  mdiRotateRight,
  mdiStar,
  mdiStarOutline,
  mdiWeatherNight,
  mdiWhiteBalanceSunny,
  mdiWindowClosedVariant,
  mdiWindowOpenVariant,
} from '@mdi/js'
import { device } from '../devices'
import {
  backdrop,
  breeze,
  faded,
  folder,
  glyph,
  gradient,
  onOff,
  palette,
  rect,
  shape,
  svg,
  times,
  vine,
} from '../kit'

const white = (path: string) => glyph(path, palette.white)
/** White on a highlighted button, grey on the others. */
const key = (path: string) => onOff((on) => (on ? white(path) : glyph(path)))

/**
 * Shared by the phone and the pad curtain, so `c-open-01.png` and `c_curtain_switch_on.png` show
 * the same arrows. They point sideways because a curtain parts to the sides; the up and down
 * arrows go to other variants.
 */
const [open, pause, close] = [
  white(mdiArrowExpandHorizontal),
  white(mdiPause),
  white(mdiArrowCollapseHorizontal),
]

/**
 * Each pleat is 30 units wide, so the cloth measures 180 × 360 units, or 540 × 1080 pixels at
 * scale 3.
 */
const PLEATS = 6
/**
 * Without other coordinates an SVG gradient runs from left to right across the box of each shape
 * it fills, so every pleat gets the full run of light. It begins and ends in the same brown, which
 * lets neighbouring pleats meet without a step in colour. The kit's `gradient` runs downwards with
 * two stops and can't do this.
 */
const pleatLight =
  '<linearGradient id="pleat"><stop stop-color="#B9743F"/><stop offset=".4" stop-color="#EDB787"/>' +
  '<stop offset=".7" stop-color="#DD9C68"/><stop offset="1" stop-color="#B9743F"/></linearGradient>'

/** One half of a curtain, drawn shut. */
const cloth = svg(
  PLEATS * 30,
  360,
  [
    pleatLight,
    times(PLEATS, (at) => shape(`M${at * 30} 0h30V353q-15 13 -30 0Z`, 'url(#pleat)')),
    gradient('#4A2A1055', '#4A2A1000', (fill) => rect(0, 0, PLEATS * 30, 70, 0, fill)),
    faded(
      0.3,
      rect(0, 326, PLEATS * 30, 3, 0, palette.cream),
      rect(0, 333, PLEATS * 30, 1.5, 0, palette.cream),
    ),
  ],
  3,
)

/**
 * The quotes around '01' keep the zero in the file name. With two `*` the action comes first and
 * the state second, as in `c_roller_down_on.png`. The pad's angle icons are named for the way they
 * turn, so "left" has the rotate-left icon there, while among the phone's fans that icon belongs
 * to "right".
 */
export default [
  folder('curtainImgs', {
    'c-open-*': { '01': open, '02': white(mdiArrowUp), '03': white(mdiWindowOpenVariant) },
    'c-pause-*': { '01': pause, '02': pause },
    'c-close-*': { '01': close, '02': white(mdiArrowDown), '03': white(mdiWindowClosedVariant) },
    'c-best-*': onOff((on) => white(on ? mdiStar : mdiStarOutline)),
    // A fan is named for the side that its blades come from.
    'c-*-fan': { right: white(mdiRotateLeft), left: white(mdiRotateRight) },
    'c-*-type': { day: white(mdiWhiteBalanceSunny), night: white(mdiWeatherNight) },
    'c-night-view': backdrop('night', 800, 720),
  }),
  folder('padGroupImgs/curtainImgs', {
    curtain_bg: backdrop('day', 800, 720),
    curtain_img: cloth,
    'c_curtain_switch_*': { on: open, stop: pause, off: close },
    'c_switch-*': { open: white(mdiArrowUp), pause, close: white(mdiArrowDown) },
    'c_*-angle': { left: glyph(mdiRotateLeft), right: glyph(mdiRotateRight) },
    'c_*-*': { day: key(mdiWhiteBalanceSunny), night: key(mdiWeatherNight) },
  }),
  folder('padGroupImgs/rollerShutterImgs', {
    'c_roller_*_*': {
      down: key(mdiArrowDown),
      pause: key(mdiPause),
      up: key(mdiArrowUp),
      best: key(mdiStar),
    },
  }),
  folder('padGroupImgs/pushWindowImgs', {
    c_pushWindow_img: vine,
    'c_pushWindow-switch': breeze,
    'c_switch_*_*': {
      open: key(mdiWindowOpenVariant),
      pause: key(mdiPause),
      close: key(mdiWindowClosedVariant),
    },
  }),
  folder('padGroupImgs/pushRodImgs', {
    c_pushRod_img: device('pushRod', true, 576),
    'c_pushRod-switch': breeze,
  }),
]
