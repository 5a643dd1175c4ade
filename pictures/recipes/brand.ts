/*
 * Builds the app icons, logos, login pictures and splash screens from the shared brand shapes. The
 * same logo is written under several names, and `splash` layers a sunless backdrop, the mark and
 * the wordmark for each mood and size.
 */
import { mdiAccountOutline, mdiLockOutline, mdiShieldCheckOutline } from '@mdi/js'
import { logo, mark, squareMark, wordmark } from '../brand'
import { backdrop, folder, glyph, type Mood, moved, numbered, placed, svg } from '../kit'

/**
 * The mark is drawn on 96 units, so at 1.5 it spans 144; moving it by 72 to the left and up
 * centres it on the point.
 */
function splash(mood: Mood, width: number, height: number) {
  const [x, y] = [width / 2, height * 0.3]
  return svg(width, height, [
    placed(backdrop(mood, width, height, false), 0, 0, width, height),
    moved(x - 72, y - 72, 1.5, mark),
    wordmark(x, y + 116, 1.4),
  ])
}

/**
 * The order sets the number: ember is 1 and dusk 2, as in `Horizontal1.png`.
 */
const splashes = (width: number, height: number) =>
  numbered([splash('ember', width, height), splash('dusk', width, height)])

/**
 * The scale is the wanted pixels over 96 units: 180 / 96 = 1.875.
 */
export default [
  folder('appIcons', {
    'rounded-*': { 192: svg(96, 96, mark, 2), 512: svg(96, 96, mark, 512 / 96) },
    'square-*': { 180: svg(96, 96, squareMark, 180 / 96), 512: svg(96, 96, squareMark, 512 / 96) },
  }),
  folder('loginImgs', { logo, new_logo: logo }),
  folder('groupImgs/userImgs', { app_logo: logo }),
  folder('padGroupImgs', {
    'logo/app_logo': logo,
    'loginImgs/login_bg': backdrop('ember', 1280, 800, false),
    'loginImgs/user-img': glyph(mdiAccountOutline),
    'loginImgs/password-img': glyph(mdiLockOutline),
    'loginImgs/ver-img': glyph(mdiShieldCheckOutline),
    'splash/Horizontal*': splashes(1280, 800),
    'splash/Vertical*': splashes(800, 1280),
  }),
]
