/*
 * Draws the marks used in lists of scenes: favourites, visibility, the choice of card style and
 * the pad's button for adding. That last one is drawn for each theme in the theme's own accent
 * text colour.
 */
import * as mdi from '@mdi/js'
import { padColours } from '@/utils/themeColours'
import { folder, glyph, numbered, onOff, palette, perTheme } from '../kit'

/** Each style of cards, chosen and not. */
const styles = [
  [mdi.mdiImage, mdi.mdiImageOutline],
  [mdi.mdiViewModule, mdi.mdiViewModuleOutline],
  [mdi.mdiViewList, mdi.mdiViewListOutline],
  [mdi.mdiViewGrid, mdi.mdiViewGridOutline],
] as const

/**
 * The first star in 's-style*-*' takes the position in styles, counted from 0, and the second the
 * chosen state. The list style is therefore number 2.
 */
export default [
  folder('sceneImgs', {
    'alert-success': glyph(mdi.mdiCheckCircleOutline, palette.white),
    'favor-*': { on: glyph(mdi.mdiStar, '#ffd479'), off: glyph(mdi.mdiStarOutline, palette.white) },
    'scene-eye-g': glyph(mdi.mdiEyeOutline),
    'scene-eyeclose-g': glyph(mdi.mdiEyeOffOutline),
    's-style*-*': numbered(
      styles.map(([filled, outlined]) =>
        onOff((on) => (on ? glyph(filled, palette.accentDeep) : glyph(outlined))),
      ),
      { from: 0 },
    ),
  }),
  folder('padGroupImgs/theme1Imgs', {
    'add-*': perTheme(({ name }) => glyph(mdi.mdiPlus, padColours[name]['accent-text'])),
  }),
]
