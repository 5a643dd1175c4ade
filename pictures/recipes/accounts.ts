/*
 * Lists the menu and info icons for the phone and pad folders, and a small preview for each entry
 * of `padColours`. The menu tables map a file number to an icon; `drawn` turns a table into
 * variants with one drawing function, and `folder` puts each number in place of the `*`. `padMenu`
 * goes through `drawn` twice, once in white and once in grey.
 */
import {
  mdiAccount,
  mdiAccountMultipleOutline,
  mdiBluetooth,
  mdiCctv,
  mdiCloudSyncOutline,
  mdiHomeOutline,
  mdiInformationOutline,
  mdiIpNetworkOutline,
  mdiLineScan,
  mdiLockReset,
  mdiPaletteOutline,
  mdiServerOutline,
  mdiSwapHorizontal,
  mdiSync,
  mdiViewGridOutline,
  mdiWifi,
  mdiWrenchOutline,
} from '@mdi/js'
import { padColours, type ThemeColours } from '../../src/utils/themeColours'
import { badge, circle, faded, folder, glyph, icon, numbered, palette, rect, svg, times } from '../kit'

/** The disc lets the row's background through, so it suits the light and the dark theme. */
const rowIcon = (path: string) =>
  svg(
    36,
    36,
    [faded(0.18, circle(18, 18, 18, palette.accent)), icon(path, 18, 18, 20, palette.accentDeep)],
    4,
  )

/**
 * The table's keys survive as variant names: 99 in `phoneMenu`, used under `u*`, ends up as
 * `groupImgs/userImgs/u99.png`.
 */
const drawn = (icons: Record<number, string>, draw: (path: string) => string) =>
  Object.fromEntries(Object.entries(icons).map(([number, path]) => [number, draw(path)]))

const phoneMenu = {
  0: mdiWifi,
  1: mdiBluetooth,
  3: mdiHomeOutline,
  5: mdiAccountMultipleOutline,
  7: mdiViewGridOutline,
  8: mdiInformationOutline,
  99: mdiSwapHorizontal,
  100: mdiSync,
  101: mdiServerOutline,
  111: mdiCloudSyncOutline,
  112: mdiWrenchOutline,
}

/**
 * The numbers differ from the phone's: home is 4 here and 3 there. The 0 in `user-off-0*` is
 * literal text, not padding, so entry 10 becomes `user-off-010.png`.
 */
const padMenu = {
  0: mdiWifi,
  1: mdiBluetooth,
  4: mdiHomeOutline,
  5: mdiAccountMultipleOutline,
  6: mdiCloudSyncOutline,
  7: mdiWrenchOutline,
  8: mdiPaletteOutline,
  9: mdiViewGridOutline,
  10: mdiLineScan,
  11: mdiInformationOutline,
}

/** A home screen in small, in the theme's own colours. */
function themePreview(colours: ThemeColours) {
  const tile = (index: number) => {
    // Three columns 72 apart and rows 50 apart leave 8 units between tiles of 64 × 42. Index 4 is
    // column 1, row 1, so it starts at x 88, y 92.
    const [x, y] = [16 + (index % 3) * 72, 42 + Math.floor(index / 3) * 50]
    const isOn = index === 0 || index === 4
    return [
      rect(x, y, 64, 42, 8, isOn ? colours.accent : colours.surface),
      circle(x + 14, y + 14, 6, isOn ? colours['glyph-on-accent'] : colours['accent-text']),
      rect(x + 8, y + 28, 34, 5, 2.5, isOn ? colours['glyph-on-accent'] : colours.track),
    ]
  }
  const heading = [rect(16, 18, 52, 9, 4.5, colours.text), circle(217, 22, 7, colours['accent-text'])]
  return svg(240, 150, [rect(0, 0, 240, 150, 0, colours['page-bg']), heading, times(6, tile)], 2)
}

/**
 * `theme-*` is numbered from 1 in the order of `padColours`, so reordering its entries gives the
 * previews other file names.
 */
export default [
  folder('aboutus', { 0: rowIcon(mdiIpNetworkOutline), 1: rowIcon(mdiCctv) }),
  folder('groupImgs/userImgs', {
    avatar: badge(mdiAccount),
    pass: rowIcon(mdiLockReset),
    'u*': drawn(phoneMenu, rowIcon),
  }),
  folder('padGroupImgs/userImgs', {
    // "off" is the chosen entry's.
    'user-off-0*': drawn(padMenu, (path) => glyph(path, palette.white)),
    'user-on-0*': drawn(padMenu, (path) => glyph(path)),
    'theme-*': numbered(Object.values(padColours).map(themePreview)),
  }),
]
