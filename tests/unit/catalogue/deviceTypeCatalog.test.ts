/*
 * Pins the answers of the device type catalogue with two tables of exact results and a test of its
 * list of picture choices. Categories come as numbers and as digit strings, and both forms must be
 * found. A category without an entry gives undefined as its screen type, while the picture lookups
 * give an empty string or, for panels, a general picture.
 */
import { expect, test } from 'vitest'
import { deviceTypeCatalog as catalog } from '@/utils/deviceTypeCatalog'

// Category 3 has the screen type 0, so 0 is a real answer and must stay distinct from undefined. A
// plain object used as the table would answer "constructor" with an inherited member, hence that
// case.
test.each([
  [3, 0],
  [27, 0],
  [36, 28],
  [43, 34],
  [65, 48],
  [47, 4],
  ['53', 40],
  [38, undefined],
  [100, undefined],
  ['', undefined],
  ['constructor', undefined],
  [null, undefined],
])('category %j has screen type %j', (category, screenType) => {
  expect(catalog.deviceType(category)).toBe(screenType)
})

test.each([
  ['setHomeDeviceImg', '7', '/static/homeImgs/home-curtain.png'],
  ['setHomeDeviceImg', 22, '/static/homeImgs/infrared-fan.png'],
  ['setHomeDeviceImg', 61, '/static/newDeviceImgs/rippleNP-img.png'],
  ['setHomeDeviceImg', 3, ''],
  ['setPadDeviceImg', 20, '/static/padGroupImgs/deviceImgs/pad_panel_'],
  ['setPadDeviceImg', 67, ''],
  ['padPicture', 8, '/static/padGroupImgs/deviceImgs/pad_lamp_on.png'],
  ['padPicture', 12, '/static/newDeviceImgs/smokeSensor-img.png'],
  ['padPicture', 33, '/static/newDeviceImgs/knobPanel-img.png'],
  ['setAddDeviceImg', 29, '/static/deviceAddImgs/d-lamp-img.png'],
  ['setAddDeviceImg', 22, '/static/newDeviceImgs/InfraredFan-img.png'],
  ['setDeviceNewImg', 29, '/static/newDeviceImgs/RGBW-img.png'],
  ['setDeviceNewImg', 47, ''],
  ['setDeviceIcon', 41, '/static/newDeviceIcons/d-spotLight-'],
  ['setDeviceIcon', 36, '/static/deviceAddImgs/d-smartgateway-img.png'],
  ['setDeviceIcon', 100, ''],
  ['setPanelImg', 20, '/static/newDeviceImgs/wifiPanel-img.png'],
  ['setPanelImg', 61, '/static/newDeviceImgs/ripplePanel-img.png'],
  ['setPanelImg', 100, '/static/newDeviceImgs/panel-img.png'],
  ['equipmentType', '30', 1],
  ['equipmentType', 63, 0],
  ['filterConstantType', 58, true],
  ['filterAirType', 58, false],
  ['filterLampType', '47', true],
  ['filterRipplePanelType', 4, true],
  ['filterRipplePanelType', 1, false],
  ['filterRipplePanelType', 40, false],
] as const)('%s(%j) is %j', (operation, category, expected) => {
  expect(catalog[operation](category)).toBe(expected)
})

test('the picture choices keep their order and are a new list each time', () => {
  // Both calls change the array in place. If the catalogue handed out its own list, the next call
  // would get it reversed and one entry short.
  catalog.getDeviceType().reverse().pop()
  const choices = catalog.getDeviceType()
  expect(new Set(choices.map(({ imgUrl }) => imgUrl)).size).toBe(36)
  expect(choices[0]).toEqual({ name: '空调', imgUrl: '/static/homeImgs/home-aircondition.png' })
  expect(choices[14]?.name).toBe('1路导轨空开')
  // The first choice whose name is contained in the longer text wins, so a shorter name that also
  // fits must not stand before this one.
  expect(choices.find(({ name }) => '三合一温控执行器(总开关)'.includes(name))?.name).toBe('三合一温控执行器')
})
