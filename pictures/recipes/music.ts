/*
 * Composes the record and its tone arm from shapes, and takes the other pictures from ready icons.
 * The player's glyphs are white, while those for the pad keep the default colour of glyph.
 */
import * as mdi from '@mdi/js'
import { circle, faded, folder, glyph, icon, line, numbered, palette, ring, shape, svg, times } from '../kit'

const white = (path: string) => glyph(path, palette.white)

/**
 * Later shapes lie over earlier ones, so the label and its note come last. Counted from 0, the
 * seven grooves have radii from 46 to 88, which keeps them outside the label (36) and inside the
 * dark disc (94).
 */
const disc = svg(
  200,
  200,
  [
    faded(0.1, circle(100, 100, 100, palette.white)),
    circle(100, 100, 94, '#171514'),
    faded(
      0.1,
      times(7, (groove) => ring(100, 100, 46 + groove * 7, palette.white, 0.7)),
    ),
    faded(
      0.05,
      shape('M100 100L147 19A94 94 0 0 1 181 53ZM100 100L53 181A94 94 0 0 1 19 147Z', palette.white),
    ),
    circle(100, 100, 36, palette.accent),
    icon(mdi.mdiMusicNote, 100, 100, 36, palette.cream),
  ],
  4,
)

/**
 * The pivot is drawn after the arm and covers its upper end. Its faint outer circle, radius 12
 * around (84, 12), just touches the top and right edges.
 */
const toneArm = svg(
  96,
  96,
  [
    line('M84 12L44 16L20 28', palette.sand, 3.5),
    line('M20 28L9 33.500', palette.cream, 8),
    faded(0.2, circle(84, 12, 12, palette.white)),
    circle(84, 12, 7, palette.cream),
    circle(84, 12, 2.5, palette.accent),
  ],
  4,
)

/**
 * The loop pictures are numbered from 0 in array order: repeat is 0, shuffle 1 and repeat-once 2.
 * Another order would put the wrong icon under a number.
 */
export default [
  folder('musicPlayerImgs', {
    '*-img': {
      pan: disc,
      gan: toneArm,
      pre: white(mdi.mdiSkipPrevious),
      next: white(mdi.mdiSkipNext),
      // These two are named by the state in which they show, and draw what a tap will do.
      play: white(mdi.mdiPause),
      pause: white(mdi.mdiPlay),
      voiceRec: white(mdi.mdiVolumeMinus),
      voiceAdd: white(mdi.mdiVolumePlus),
      order: white(mdi.mdiRepeat),
      random: white(mdi.mdiShuffleVariant),
      single: white(mdi.mdiRepeatOnce),
      songList: white(mdi.mdiPlaylistMusic),
    },
  }),
  folder('padGroupImgs/commpnlyUsedImgs', {
    'loop*-img': numbered(
      [mdi.mdiRepeat, mdi.mdiShuffleVariant, mdi.mdiRepeatOnce].map((path) => glyph(path)),
      { from: 0 },
    ),
    'silence-img': glyph(mdi.mdiVolumeMinus),
    'voice-img': glyph(mdi.mdiVolumePlus),
  }),
]
