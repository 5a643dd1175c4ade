import { mdiCogOutline, mdiPower } from '@mdi/js'
import { folder, glyph, onOff, palette } from '../kit'

// Pictures that the screens of many device kinds share.
export default [
  folder('deviceAddImgs', { 'd-set-img': glyph(mdiCogOutline, palette.white) }),
  folder('lampImgs', {
    'switch-center-*': onOff((on) => glyph(mdiPower, on ? palette.white : palette.grey)),
  }),
]
