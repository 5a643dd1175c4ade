/*
 * Draws the pictures for groups of devices, once as large illustrations and once as small badges,
 * together with the pad's logo and the icons for selecting and moving. The illustrations are made
 * once and serve two folders.
 */
import {
  mdiAirConditioner,
  mdiCctv,
  mdiCheckboxMarked,
  mdiCheckboxMarkedOutline,
  mdiCurtains,
  mdiFolderMoveOutline,
  mdiHeatingCoil,
  mdiLightbulb,
  mdiMusic,
} from '@mdi/js'
import { logo } from '../brand'
import { device } from '../devices'
import { badge, folder, glyph, illustration, palette, perTheme } from '../kit'

/**
 * A key added here adds a picture to both folders that use this object.
 */
const families = {
  lamp: illustration(device('lamp'), palette.yellow),
  curtain: illustration(device('curtain'), palette.accent),
  air: illustration(device('airConditioner'), palette.blue),
  floor: illustration(device('floorHeating'), palette.red),
  video: illustration(mdiCctv, palette.green),
  system: illustration(device('heatPump'), palette.green),
}
/**
 * Stands apart from families because the first folder needs it under a key that doesn't fit the
 * pattern 'aggrega-*'.
 */
const music = illustration(device('speaker'), palette.violet)

/**
 * The logo's callback ignores its theme, so every theme gets the same drawing.
 */
export default [
  folder('aggregationImgs', { 'aggrega-*': families, 'agggrega-music': music }),
  folder('padGroupImgs/aggregationImgs', {
    '*-img': { ...families, music },
    '*-icon': {
      lamp: badge(mdiLightbulb, palette.yellow),
      curtain: badge(mdiCurtains),
      air: badge(mdiAirConditioner, palette.blue),
      floor: badge(mdiHeatingCoil, palette.red),
      music: badge(mdiMusic, palette.violet),
      video: badge(mdiCctv, palette.green),
    },
  }),
  folder('padGroupImgs/theme1Imgs', { 'logo-*': perTheme(() => logo) }),
  folder('otherImgs', {
    'select-all-icon': glyph(mdiCheckboxMarked, palette.accent),
    'unselect-all-icon': glyph(mdiCheckboxMarkedOutline),
    'move-icon': glyph(mdiFolderMoveOutline, palette.accent),
  }),
]
