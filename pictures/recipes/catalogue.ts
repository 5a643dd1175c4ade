/*
 * Asks the device catalogue for the picture paths of each listed category and draws every path
 * once, at the size of the first request for it. The loop fills `pictures` while the module loads,
 * so it has to run before the export reads the map. Both the order of `kinds` and the order of the
 * calls inside the loop decide what a shared path shows.
 */
import { mdiDevices } from '@mdi/js'
import { deviceTypeCatalog as catalog } from '@/utils/deviceTypeCatalog'
import { device, type DeviceKind } from '../devices'
import { folder, icon, palette, type Picture, svg } from '../kit'

// One category of each kind. Where two kinds share a path, the earlier one is drawn;
// the wall panel leads because its picture is every other kind's panel picture too.
// prettier-ignore
const kinds: [category: number, kind: DeviceKind][] = [
  [3, 'wallPanel'], [1, 'airConditioner'], [5, 'floorHeating'], [6, 'freshAir'], [7, 'curtain'], [8, 'lamp'],
  [9, 'motionSensor'], [10, 'panicButton'], [11, 'gasSensor'], [12, 'smokeSensor'], [13, 'waterSensor'],
  [14, 'valve'], [15, 'thermometer'], [16, 'doorSensor'], [17, 'siren'], [18, 'airBox'], [19, 'socket'],
  [43, 'thermostat'], [20, 'wifiPanel'], [21, 'airConditioner'], [22, 'fan'], [23, 'television'],
  [24, 'topBox'], [25, 'projector'], [26, 'wiredGateway'], [27, 'screenGateway'], [29, 'colourLamp'],
  [30, 'relay'], [32, 'windowPusher'], [33, 'knobPanel'], [34, 'rollerShutter'], [35, 'speaker'],
  [37, 'breaker'], [39, 'fallRadar'], [41, 'spotlight'], [42, 'doorLock'], [44, 'thermostatMaster'],
  [45, 'presenceRadar'], [51, 'freshAirControl'], [52, 'curtainSensor'], [53, 'colourLamp'], [54, 'pushRod'],
  [55, 'capillaryMat'], [56, 'fanCoil'], [57, 'returnAir'], [58, 'heatPump'], [59, 'drawer'],
  [60, 'digitalScreen'], [62, 'ripplePanel'], [61, 'rippleScreenPanel'], [63, 'infraredHub'], [64, 'shield'],
  [66, 'rippleScreenPanel'], [75, 'roomTerminal'],
]

/**
 * Keys are paths as the catalogue gives them, with the ending; the export cuts `/static/` off.
 */
const pictures = new Map<string, Picture>()

/**
 * A path that ends in ".png" gets one plain picture. Other paths are stems: `lamp-` would give
 * `lamp-on.png` and `lamp-off.png`. The first call for a path settles both its kind and its
 * pixels; later ones change nothing.
 */
function draw(path: string, kind: DeviceKind, pixels: number) {
  if (path === '' || pictures.has(path)) return
  if (path.endsWith('.png')) {
    pictures.set(path, device(kind, 'plain', pixels))
  } else if (!pictures.has(`${path}on.png`)) {
    // The check at the top can't catch a repeated stem, because the map holds only names with
    // endings. Both states are set together, so looking for the "on" picture is enough.
    pictures.set(`${path}on.png`, device(kind, true, pixels))
    pictures.set(`${path}off.png`, device(kind, false, pixels))
  }
}

// Within a category the 384 pixel requests come first, so a path shared with a smaller use keeps
// the large picture.
for (const [category, kind] of kinds) {
  draw(catalog.setDeviceNewImg(category), kind, 384)
  draw(catalog.setPanelImg(category), kind, 384)
  draw(catalog.setHomeDeviceImg(category), kind, 192)
  draw(catalog.setAddDeviceImg(category), kind, 288)
  draw(catalog.setPadDeviceImg(category), kind, 288)
  draw(catalog.setDeviceIcon(category), kind, 144)
}

/**
 * The collected paths are complete, so they skip `folder`. The home gateway is not among `kinds`
 * and is drawn here by name.
 */
export default [
  [...pictures].map(([path, picture]) => ({ path: path.replace('/static/', ''), picture })),
  folder('newDeviceImgs', {
    'homeGateway-img': device('homeGateway'),
    'anyDevice-img': svg(96, 96, icon(mdiDevices, 48, 48, 64, palette.accent), 3),
  }),
]
