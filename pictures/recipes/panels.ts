/*
 * Provides icons for the ripple panel, a white pencil for managing panels and the pad's drawing of
 * a dimming panel.
 */
import {
  mdiAccountMultiple,
  mdiBed,
  mdiBookOpenPageVariant,
  mdiExitRun,
  mdiHomeImportOutline,
  mdiLightbulbGroup,
  mdiLightbulbGroupOff,
  mdiLightbulbNight,
  mdiMovieOpen,
  mdiPencilOutline,
  mdiSilverwareForkKnife,
  mdiSofa,
} from '@mdi/js'
import { device } from '../devices'
import { folder, glyph, numbered, palette } from '../kit'

/**
 * The position decides the file number, which starts at 1 and has two digits: the book is 01 and
 * the last icon 11. Add new ones at the end.
 */
const rippleIcons = [
  mdiBookOpenPageVariant,
  mdiSofa,
  mdiLightbulbGroup,
  mdiExitRun,
  mdiBed,
  mdiLightbulbNight,
  mdiMovieOpen,
  mdiSilverwareForkKnife,
  mdiHomeImportOutline,
  mdiAccountMultiple,
  mdiLightbulbGroupOff,
].map((icon) => glyph(icon, palette.accent))

export default [
  folder('RipplePanelImgs', { 'rp-icon*': numbered(rippleIcons, { from: 1, digits: 2 }) }),
  folder('panelManageImgs', { 'write-img': glyph(mdiPencilOutline, palette.white) }),
  folder('padGroupImgs/deviceImgs', { c_dimmingPanel_img: device('knobPanel') }),
]
