/*
 * Pins down the rules for adding a new gateway or device: the Bluetooth exchange with a gateway,
 * the functions that are switched as a trial, the reading and comparing of firmware versions, and
 * the contents of the pairing catalogue. The tests share no state.
 */
import { expect, test } from 'vitest'
import { readDevice } from '@/utils/deviceRecord'
import { moduleRows } from '@/utils/firmware/moduleRows'
import {
  bluetoothSignalStrength,
  gatewayBleReply,
  wifiHandoverRecord,
} from '@/utils/onboarding/gatewayBluetooth'
import { testSwitches, unitNumber } from '@/utils/onboarding/newDevices'
import { pairingCatalogue } from '@/utils/onboarding/pairingCatalogue'

// Three bars need more than -70 and two need more than -90, so both limits fall to the weaker
// side. Without a reading one bar remains.
test('signal strengths light one to three bars', () => {
  expect([-69, -70, -89, -90, undefined].map(bluetoothSignalStrength)).toEqual([3, 2, 2, 1, 1])
})

test('the hand-over record is compact UTF-8 in its fixed order', () => {
  expect(Buffer.from(wifiHandoverRecord('家😀', 'a"b', 'H')).toString()).toBe(
    '{"ssid":"家😀","wifiPD":"a\\"b","userHome":"H"}',
  )
})

// Valid JSON without a mac, even null, gives an empty one. The NUL at the end makes the text
// invalid JSON and gives no reply at all.
test.for([
  ['{"mac":"A1"}', { mac: 'A1' }],
  ['{}', { mac: '' }],
  ['null', { mac: '' }],
  ['{"mac":"A1"}\0', undefined],
] as const)('the reply %j', ([text, reply]) => {
  expect(gatewayBleReply(Buffer.from(text))).toEqual(reply)
})

// The last four hex digits before the underscore are read as two bytes: 0A1F is 10-31. Too few
// digits or stray characters give an empty text.
test.for([
  ['VirtualChild_TS0603_MaiSiAc', '00120A1F_0203', '10-31'],
  ['VirtualChild_TS0603_VrvlinkAc', 'ff00', '255-0'],
  ['VirtualChild_TS0603_MaiSiAc', '1F_0203', ''],
  ['VirtualChild_TS0603_MaiSiAc', '0A1Fxy', ''],
  ['other', '0A1F', ''],
] as const)('the unit number of %s %s', ([model, ref_num, shown]) => {
  expect(unitNumber({ model, ref_num })).toBe(shown)
})

test('only controls are switched for a test, and never those of a lock', () => {
  const equipment_act = [
    { act_name: '开关1', is_set: 1 },
    { act_name: '背光开关', is_set: 2 },
    { act_name: '亮度', is_set: 1 },
  ]
  expect(testSwitches(readDevice({ category_id: 3, equipment_act }))).toMatchObject([{ act_name: '开关1' }])
  expect(testSwitches(readDevice({ category_id: 42, equipment_act }))).toEqual([])
})

// Hex 1203 reads as 1.2.3, with the last two digits forming one number. 10000 beats FFFF only as a
// number, not as text; a blank version or a null ver_id offers no update.
test('modules are listed in reverse with the wireless server last, and offered only when newer', () => {
  const rows = moduleRows([
    { name: 'A', types: 'a', ver: 'FFFF', new_ver: '10000', ver_id: 1 },
    { name: 'B', types: 'b', ver: '', new_ver: '1203', ver_id: 2 },
    { name: 'W', types: 'websocketWirelServer', ver: '1203', new_ver: '2A10', ver_id: 3 },
    { name: 'C', types: 'c', ver: '1', new_ver: '2', ver_id: null },
  ])
  expect(rows.map((row) => [row.name, row.ver, row.isUpdatable])).toEqual([
    ['C', '0.0.1', false],
    ['B', '0.0.0', false],
    ['A', '15.15.255', true],
    ['W', '1.2.3', true],
  ])
})

test('the catalogue holds the whole range', () => {
  const counts = pairingCatalogue.map(({ type, list }) => [
    type,
    list.length,
    list.filter(({ content, imgList }) => content.length > 0 && imgList.length > 0).length,
    list.filter(({ image }) => image === '').length,
  ])
  expect(counts).toEqual([
    ['智能面板', 7, 7, 0],
    ['智能屏', 3, 3, 0],
    ['智能照明', 10, 3, 0],
    ['智能窗帘', 4, 2, 2],
    ['智能周边', 18, 13, 5],
  ])
})
