/*
 * Draws the keys of the infrared remotes, a fan disc and a hint that shows a remote aimed at the
 * controller. `KEYS` is the source for the key icons: every entry becomes two pictures under
 * complete names, so no `*` is needed, and the export spreads them into one folder beside the
 * larger drawings.
 */
import * as mdi from '@mdi/js'
import { device } from '../devices'
import {
  circle,
  faded,
  folder,
  glyph,
  line,
  palette,
  placed,
  rect,
  ring,
  shape,
  svg,
  times,
  turned,
} from '../kit'

/**
 * The stem starts the file name: `switch` gives a red `switch01-icon.png` and a white
 * `switch03-icon.png`. Where the second value is left out, it reaches `glyph` as undefined, and
 * the default grey applies.
 */
const KEYS: Record<string, [icon: string, resting?: string]> = {
  switch: [mdi.mdiPower, palette.red],
  powerOn: [mdi.mdiPower, palette.green],
  fanPowerOn: [mdi.mdiFan, palette.green],
  fanPowerOff: [mdi.mdiFanOff, palette.red],
  add: [mdi.mdiPlus, palette.accent],
  jian: [mdi.mdiMinus, palette.accent],
  back: [mdi.mdiArrowULeftTop],
  main: [mdi.mdiHomeOutline],
  model: [mdi.mdiSunSnowflakeVariant],
  windSpeed: [mdi.mdiFan],
  sweepWind: [mdi.mdiAutorenew],
  udsw: [mdi.mdiSwapVertical],
  lrsw: [mdi.mdiSwapHorizontal],
  wStrong: [mdi.mdiLightningBoltOutline],
  lamp: [mdi.mdiLightbulbOutline],
  auxiliaryHeat: [mdi.mdiHeatWave],
  sleep: [mdi.mdiWeatherNight],
  changeAir: [mdi.mdiWeatherWindy],
  silence: [mdi.mdiVolumeOff],
  energy: [mdi.mdiLeaf],
  health: [mdi.mdiHeartPulse],
  hum: [mdi.mdiWaterOutline],
  negativeion: [mdi.mdiAtom],
  timerAdd: [mdi.mdiTimerPlusOutline],
  timerJian: [mdi.mdiTimerMinusOutline],
}

/** "01" is a key at rest, "03" the same key on the accent colour while it is pressed. */
const keyPictures = Object.entries(KEYS).flatMap(([stem, [icon, resting]]) => [
  [`${stem}01-icon`, glyph(icon, resting)],
  [`${stem}03-icon`, glyph(icon, palette.white)],
])

/**
 * The blade starts and ends at 50, 50, the centre of the disc. The turns below go round that same
 * point, so moving the root would pull the blades off the hub.
 */
const blade = shape('M50 50C36 38 38 12 52 11C66 12 62 34 50 50Z', palette.grey)
/**
 * Six blades at steps of 60 degrees fill the circle. The opacity sits on the group around them, so
 * places where blades overlap don't turn darker. The hub comes last to cover the roots.
 */
const fanDisc = svg(
  100,
  100,
  [
    faded(0.16, circle(50, 50, 48, palette.grey)),
    faded(0.4, ring(50, 50, 48, palette.grey, 1.5)),
    faded(
      0.7,
      times(6, (index) => turned(index * 60, 50, 50, blade)),
    ),
    circle(50, 50, 8, palette.grey),
    circle(50, 50, 3, palette.sand),
  ],
  5,
)

/** A remote that points at the controller from close by. */
const aiming = svg(
  240,
  130,
  [
    faded(0.14, circle(184, 65, 54, palette.accent)),
    placed(device('infraredHub'), 134, 15, 100),
    rect(4, 46, 92, 38, 14, palette.grey),
    circle(82, 65, 5, palette.red),
    times(4, (column) => [58, 72].map((y) => circle(20 + column * 14, y, 3.5, palette.cream))),
    line('M104 58q5 7 0 14M113 52q9 13 0 26M122 46q13 19 0 38', palette.accent, 3),
  ],
  3,
)

/**
 * `jian02-icon` is a grey minus beside the accent and white ones from `KEYS`, which makes only 01
 * and 03. The climate recipe adds its own icons to this folder, so a new stem must not repeat a
 * name from there.
 */
export default [
  folder('infraredImgs', {
    ...Object.fromEntries(keyPictures),
    'jian02-icon': glyph(mdi.mdiMinus),
    'fan-disc': fanDisc,
    'tip-icon': aiming,
  }),
]
