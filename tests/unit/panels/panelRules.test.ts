/*
 * Pins down how the category, function records and settings of a panel decide which keys are
 * shown, which of them can become a virtual device and of what model, and which picture and
 * section a device gets. Bus addresses and the key lists and limits of ripple keys follow. The
 * builders key, setting and panel make small records, in which a row overrides just the fields it
 * is about.
 */
import { describe, expect, test } from 'vitest'
import type { EquipmentAct } from '@/types/records'
import { readDevice } from '@/utils/deviceRecord'
import { addressLabel, byAddress } from '@/utils/panels/busAddress'
import { offersVirtualDevice, shownKeys, virtualModel } from '@/utils/panels/panelKeys'
import { padPicture, padSectionOf, phoneListPicture, phonePicture } from '@/utils/panels/panelKinds'
import { readKeyList, refusalOf, typedIndex } from '@/utils/panels/rippleKeys'

const key = (more: object = {}) =>
  ({ num: '1', act_name: '开关1', is_set: 1, now_type: 1, act_type: 1, subid: 0, ...more }) as EquipmentAct
/**
 * A setting may have the same num as a key, because is_set 2 tells it apart from the 1 of a key.
 */
const setting = (num: number, value: string) => ({ num, value, is_set: 2, act_name: '设置' })
const panel = (category_id: number, equipment_act: object[] = [], types = 2) =>
  readDevice({ category_id, equipment_act, types })

describe('keys', () => {
  test('only a Wi-Fi temperature panel hides the keys that its settings turn off', () => {
    const functions = [
      ...['1', '7', '9'].map((num) => key({ num })),
      key({ num: '10', act_name: '场景', now_type: 2 }),
      key({ num: '11', now_type: 0 }),
      key({ num: '12', act_name: '室温' }),
      setting(1, '0'),
      setting(2, '1'),
    ]
    // Setting 1 at 0 takes key 1 from category 20 but not from category 3. Key 11 with now_type 0
    // and the 室温 entry appear in neither.
    const shown = (category: number) => shownKeys(panel(category, functions)).map(({ num }) => num)
    expect(shown(20)).toEqual(['7', '9', '10'])
    expect(shown(3)).toEqual(['1', '7', '9', '10'])
  })

  // Each refused row of category 3 changes one thing in the first, accepted row. A 场景 key is
  // accepted there with act_type 3, yet category 27 takes its key 7 with act_type 1.
  test.for([
    [3, {}, 2, true],
    [3, {}, 10, false],
    [3, { subid: 5 }, 2, false],
    [3, { now_type: 2 }, 2, false],
    [3, { act_type: 0 }, 2, false],
    [3, { act_name: '场景' }, 2, false],
    [3, { act_name: '场景', act_type: 3 }, 2, true],
    [27, { num: '7', act_name: '场景' }, 2, true],
    [36, { num: '8' }, 2, false],
  ] as const)('category %i, key %o, types %i offers a device: %s', ([category, more, types, offers]) => {
    expect(offersVirtualDevice(panel(category, [], types), key(more))).toBe(offers)
  })

  test.for([
    [20, 1, 'cloudaircondition'],
    [20, 7, 'cloudfloorheating'],
    [20, 9, 'cloudnewflood'],
    [20, 2, ''],
    [27, 3, 'androidlight'],
    [36, 5, ''],
    [36, 7, 'android4music'],
    [43, 1, 'cloudairconditionmp'],
    [43, 9, 'cloudnewfloodmp'],
    [65, 1, 'cloudairconditionxn'],
    [65, 7, 'cloudfloorheatingmp'],
    [65, 9, 'rurizuvaravoziv'],
    [61, 9, 'cloudlight'],
  ] as const)('category %i, key %i makes "%s"', ([category, num, model]) => {
    const choices = { freshTypeIndex: 1, heedsFreshAirSetting: true }
    expect(virtualModel(panel(category), key({ num }), choices)).toBe(model)
  })

  test("a panel's fresh-air setting chooses the model only where it is heeded", () => {
    const model = (heedsFreshAirSetting: boolean) =>
      virtualModel(panel(20, [setting(4, '0')]), key({ num: '9' }), {
        freshTypeIndex: 0,
        heedsFreshAirSetting,
      })
    expect([model(true), model(false)]).toEqual(['cloudnewflood1', 'cloudnewflood'])
  })
})

test('without function records only gateways and infrared controllers keep their section', () => {
  expect([26, 63, 33, 62, 3].map((category) => padSectionOf(panel(category)))).toEqual([
    'hvac',
    'infrared',
    'bare',
    'bare',
    'bare',
  ])
})

test('a home gateway looks like one in the lists and on its own screen', () => {
  const gateway = readDevice({ category_id: 3, classif: 1 })
  for (const pictureOf of [phoneListPicture, phonePicture, padPicture]) {
    expect(pictureOf(gateway)).toBe('/static/newDeviceImgs/homeGateway-img.png')
    // This device has the same category 3 but no classif 1, so the category alone cannot decide
    // the picture.
    expect(pictureOf(panel(3))).toContain('panel')
  }
})

test('units are ordered and labelled by their bus address', () => {
  const units = ['AA3C4D_1', '0010_1', '', 'nonsense', '0002_1'].map((ref_num) => ({ ref_num }))
  // The last four hex digits before the underscore count: AA3C4D gives 3C and 4D, so 60-77. Units
  // without a readable address come first with an empty label, the rest in numeric order.
  expect(byAddress(units).map(addressLabel)).toEqual(['', '', '0-2', '0-16', '60-77'])
})

describe('ripple keys', () => {
  test('a list holds ids, their text or triples; what is no list is not an empty one', () => {
    // A triple is id, colour and icon; a bare id gets 0 for both. null and {} are dropped, and the
    // second 12 neither repeats the id nor replaces its look.
    const list = readKeyList('[[12,"3",7],"15",null,12,{}]')
    expect(list?.ids).toEqual([12, '15'])
    expect([...(list?.looks.values() ?? [])]).toEqual([
      { colour: 3, icon: 7 },
      { colour: 0, icon: 0 },
    ])
    for (const range of ['{', '{}', '', null]) expect(readKeyList(range)).toBeUndefined()
  })

  test('devices are counted per room, scenes over all rooms', () => {
    const ids = (count: number) => Array.from({ length: count }, (_, id) => String(id))
    const room = (count: number) => ({ name: '', entries: ids(count).map((id) => ({ id, name: '' })) })
    // The room's ids 0 to 19 are all among the 30 chosen, so exactly 20 count; the other 10 lie
    // outside this room.
    expect(refusalOf('devices', new Set(ids(30)), room(20))).toBeUndefined()
    expect(refusalOf('devices', new Set(ids(30)), room(21))).toBe('每个房间至多只能选择20个设备！')
    expect(refusalOf('scenes', new Set(ids(10)), room(3))).toBeUndefined()
    expect(refusalOf('scenes', new Set(ids(11)), room(3))).toBe('至多只能选择10个场景！')
  })

  test('a typed position is rounded and limited', () => {
    // Typed positions count from 1 and results from 0: 3.5 rounds to position 4, so index 3, and 9
    // among 5 gives the last index, 4.
    expect(['9', '0', '-2', '3.5', '', 'x'].map((typed) => typedIndex(typed, 5))).toEqual([
      4,
      0,
      0,
      3,
      undefined,
      undefined,
    ])
  })
})
