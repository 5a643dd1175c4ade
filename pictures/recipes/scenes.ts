/*
 * Draws the pictures of scenes and automations: tiles for the kinds of steps, icons to choose from
 * and wide backgrounds. The icons and both sets of backgrounds derive from motifs, whose order
 * becomes their file numbers. Inserting or moving a motif therefore changes what existing numbers
 * show.
 */
import * as mdi from '@mdi/js'
import { backdrop, badge, folder, glyph, numbered, onOff, palette, type Mood } from '../kit'

const tile = (path: string, colour: string) => badge(path, colour, palette.white, { square: true })
/**
 * The constants device, timer and scene also serve as keys below through shorthand properties, so
 * renaming one would rename its picture.
 */
const device = tile(mdi.mdiLightbulbOnOutline, palette.accent)
const timer = tile(mdi.mdiClockOutline, palette.blue)
const scene = tile(mdi.mdiStarFourPoints, palette.green)
const automation = tile(mdi.mdiAutorenew, palette.violet)

/** What people make scenes for, each in the light of its hour. */
const motifs: [string, Mood][] = [
  [mdi.mdiHomeHeart, 'dawn'],
  [mdi.mdiExitRun, 'day'],
  [mdi.mdiLightbulbGroup, 'lamplight'],
  [mdi.mdiLightbulbGroupOff, 'night'],
  [mdi.mdiSofa, 'meadow'],
  [mdi.mdiBookOpenPageVariant, 'sea'],
  [mdi.mdiAccountGroup, 'rose'],
  [mdi.mdiSilverwareForkKnife, 'dawn'],
  [mdi.mdiMovieOpen, 'dusk'],
  [mdi.mdiSleep, 'night'],
  [mdi.mdiWeatherNight, 'dusk'],
  [mdi.mdiWeatherSunsetUp, 'day'],
  [mdi.mdiMusic, 'rose'],
  [mdi.mdiCoffee, 'ember'],
  [mdi.mdiShower, 'sea'],
  [mdi.mdiMeditation, 'meadow'],
  [mdi.mdiPartyPopper, 'dusk'],
  [mdi.mdiDesk, 'day'],
  [mdi.mdiTeddyBear, 'rose'],
  [mdi.mdiShieldHome, 'night'],
]

/** In the order of their file numbers; without an icon, a plain landscape. */
const padBackgrounds: [string | undefined, Mood][] = [
  ...motifs.slice(2, 4),
  ...motifs.slice(0, 2),
  ...motifs.slice(4, 12),
  [undefined, 'dawn'],
  [mdi.mdiPower, 'day'],
  [mdi.mdiPowerSleep, 'night'],
]

/**
 * Phone backgrounds use all 20 motifs, the icons only the first 13, up to the music note. The pad
 * has 15 backgrounds: twelve motifs with the lights moved to the front, then three of its own. The
 * house with a heart is thus first on the phone but third on the pad, while the sofa is fifth on
 * both.
 */
export default [
  folder('sceneImgs', {
    device,
    timer,
    scene,
    auto: automation,
    's-e-timer': timer,
    's-e-scene': scene,
    's-e-auto': automation,
    's-e-delay': glyph(mdi.mdiTimerSand, palette.accent),
    'es-delay-*': onOff(mdi.mdiTimerSand),
    add_auto_scene: glyph(mdi.mdiPlusCircle, palette.accent),
    's-back-1': backdrop('dawn', 750, 300),
    's-icon-*': numbered(motifs.slice(0, 13).map(([icon]) => glyph(icon, palette.accent))),
  }),
  folder('sceneBackImgs', {
    'sb-img-*': numbered(motifs.map(([icon, mood]) => backdrop(mood, 750, 300, icon))),
  }),
  folder('padGroupImgs/autoEditorImgs', {
    'se-*-img': { time: timer, device, scene, auto: automation },
    'editor-timer': timer,
    'sceneBackImg*': numbered(padBackgrounds.map(([icon, mood]) => backdrop(mood, 750, 300, icon))),
  }),
]
