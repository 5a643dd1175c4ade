/*
 * Draws the pictures that guide people through adding a device and setting up the network. Those
 * for pairing aren't listed here: their names come from the pairing catalogue, and each name
 * decides which device is drawn and in which view. The network pictures are composed by hand on
 * the same card background.
 */
import { mdiCellphoneWireless, mdiCheck, mdiGestureTapHold, mdiWifi } from '@mdi/js'
import { pairingCatalogue } from '../../src/utils/onboarding/pairingCatalogue'
import { device, type DeviceKind } from '../devices'
import { badge, folder, illustration, palette } from '../kit'
import { circle, faded, icon, placed, rect, svg, times, type Shapes } from '../kit/shapes'

/**
 * The tinted ground comes first, so that the given shapes lie on top of it.
 */
const card = (...shapes: Shapes[]) =>
  svg(320, 180, [faded(0.14, rect(0, 0, 320, 180, 16, palette.accent)), shapes], 2)

/**
 * These keys are the last part of the catalogue's file names, so renaming one means renaming the
 * pictures there too.
 */
const views = {
  product: (kind: DeviceKind) => device(kind, 'plain'),
  steps: (kind: DeviceKind) =>
    card(
      placed(device(kind), 24, 25, 130),
      placed(badge(mdiGestureTapHold), 118, 112, 42),
      times(3, (at) => circle(182 + at * 14, 90, 3, palette.accent)),
      icon(mdiCellphoneWireless, 262, 90, 72, palette.grey),
    ),
  // Three drawings 92 wide start at 16, 114 and 212. The last ends at 304, which leaves the same
  // margin of 16 on both sides of the card.
  range: (kind: DeviceKind) => card(times(3, (at) => placed(device(kind, 'plain'), 16 + at * 98, 44, 92))),
}

/**
 * A picture that several devices share occurs more than once here. Object.fromEntries keeps one
 * entry for each name, and equal names give equal drawings.
 */
const cataloguePictures = pairingCatalogue
  .flatMap(({ list }) => list.flatMap(({ image, imgList }) => [image, ...imgList]))
  .flatMap((path) => {
    // A path ending in "valve-steps.png" gives the kind "valve" and the view "steps". Paths of
    // another form are dropped. The casts check nothing: a view that views lacks would throw here.
    const [, kind, view] = /(\w+)-(\w+)\.png$/.exec(path) ?? []
    return kind ? [[`${kind}-${view}`, views[view as keyof typeof views](kind as DeviceKind)] as const] : []
  })

/** A row of a phone's list of networks. */
const network = (y: number, width: number, colour: string) => [
  icon(mdiWifi, 92, y, 20, colour),
  rect(112, y - 4, width, 8, 4, colour),
]

export default [
  folder('addDeviceImgs', Object.fromEntries(cataloguePictures)),
  folder('deviceAddImgs', { 'phone-img': badge(mdiCellphoneWireless) }),
  folder('networkConfigImgs', {
    'wifi-img': illustration(mdiWifi),
    'gateway-img': card(
      placed(device('homeGateway'), 85, 15, 150),
      placed(badge(mdiGestureTapHold), 212, 108, 42),
      times(3, (at) => circle(221 + at * 12, 96, 4, palette.green)),
    ),
    'hotspot-img': card(
      rect(64, 22, 192, 136, 14, palette.white),
      rect(72, 32, 176, 38, 9, palette.accentSoft),
      network(51, 84, palette.accentDeep),
      icon(mdiCheck, 228, 51, 20, palette.accentDeep),
      network(94, 64, palette.sand),
      network(132, 96, palette.sand),
    ),
  }),
]
