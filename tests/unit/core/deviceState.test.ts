/*
 * Checks what a device card shows and which records a socket frame changes. Cards are read once as
 * on a phone and once as on a pad, because the two differ for some categories. Frames pass through
 * deviceIndex and applyFrame into the records, and a card read afterwards must reflect them. The
 * pad flag and the storage are shared by all tests, so they are reset after each one.
 */
import { afterEach, describe, expect, test } from 'vitest'
import { computed } from 'vue'
import { storage } from '@/platform/storage'
import { system } from '@/platform/system'
import type { SocketMessage } from '@/types/frames'
import { cardState, takeValue } from '@/utils/cardState'
import { applyFrame, deviceIndex, type FrameOptions } from '@/utils/deviceFrames'
import { readDevice, readDevices } from '@/utils/deviceRecord'
import { sent } from './records'

const { power, position, arming, setting, device } = sent
const limits = (value: string) => setting(value, { act_name: '有无限位' })
const channel = (value: string) => power(value, { num: 5 })

afterEach(() => {
  system.isPad = false
  for (const key of ['loginInfo', 'equipment_online']) storage.remove(key)
})

/**
 * The flag is set before read runs, so the reading has to happen inside the callback; a value
 * taken outside would be the same twice. The result lists the phone first.
 */
function onPhoneAndPad<Value>(read: () => Value) {
  return [false, true].map((isPad) => {
    system.isPad = isPad
    return read()
  })
}

describe('a card', () => {
  // A known position outranks the power: a window at 30 is on though its power is 0, and a curtain
  // at 100 is off though its power is 1. Close to the shut end a window at 2 and a shutter at 98
  // count as shut, while a curtain at 99 is still on. An empty position, or a shutter with "有无限位"
  // at 0, leaves the decision to the power.
  test.each<[string, number, object[], phone: string, pad: string]>([
    ['a lamp', 8, [power('1')], 'switch on', 'switch on'],
    ['a value that is no option', 8, [power('7')], 'switch off', 'switch off'],
    ['a damaged range', 8, [power('1', { value_range: '[{' })], 'switch off', 'switch off'],
    ['a switch that is a setting', 8, [power('1', { is_set: 2 })], 'off', 'off'],
    ['a curtain without a switch', 7, [position('99')], 'switch on', 'on'],
    ['a window that stands ajar', 32, [power('0'), position('30')], 'switch on', 'switch on'],
    ['a window that rests at 2 %', 32, [power('0'), position('2')], 'switch off', 'switch off'],
    ['a shutter that rests at 98 %', 34, [power('0'), position('98')], 'switch off', 'switch off'],
    ['a shutter without limits', 34, [power('0'), position('30'), limits('0')], 'switch off', 'switch off'],
    ['a day-night curtain', 48, [position('99')], 'on', 'on'],
    ['a closed curtain', 40, [power('1'), position('100')], 'switch off', 'switch off'],
    ['a curtain whose position is unknown', 7, [power('1'), position('')], 'switch on', 'switch on'],
    ['a curtain without a position', 7, [power('1')], 'off', 'switch on'],
    ['a music player', 35, [power('1')], 'off', 'on'],
    ['an infrared appliance', 23, [power('1')], 'off', 'off'],
    ['an armed unit', 64, [arming('1')], 'switch on', 'on'],
    ['a master switch', 44, [power('0'), power('1', { act_name: '总开关' })], 'switch on', 'switch on'],
  ])('of %s', (_name, category, functions, phone, pad) => {
    // The card is made once, before the flag changes, so its fields must be worked out when they
    // are read and not when it is created.
    const card = cardState(readDevice(device(category, functions)))
    expect(onPhoneAndPad(() => (card.haveSwitch ? 'switch ' : '') + (card.status ? 'on' : 'off'))).toEqual([
      phone,
      pad,
    ])
  })

  // The device is A1. A 0 under its own number makes it offline, while a 0 for another device or a
  // damaged map leaves it online. In a knx home the phone disregards the map and the pad follows
  // it.
  test.each([
    ['wifi', { A1: 0 }, [false, false]],
    ['wifi', { B2: 0 }, [true, true]],
    ['wifi', 'damaged', [true, true]],
    ['knx', { A1: 0 }, [true, false]],
  ])('in a %s home with the online map %j', (gwType, map, expected) => {
    storage.set('loginInfo', { gwType })
    storage.set('equipment_online', map)
    const card = cardState(readDevice(device(8, [])))
    expect(onPhoneAndPad(() => card.isOnline)).toEqual(expected)
  })

  test.each<[string, number, object[], boolean]>([
    ['a lamp', 8, [power('0')], true],
    ['a door contact', 12, [power('1', { act_name: '报警开关' })], false],
    ['an infrared appliance', 23, [power('1')], false],
  ])('of %s claims a state only if it has one, also after a report', (_name, category, functions, has) => {
    const record = readDevice(device(category, functions))
    expect(onPhoneAndPad(() => cardState(record).hasState)).toEqual([has, has])
    // A report for every function must not give a state to a device that had none.
    for (const fn of record.equipment_act) takeValue(record, fn, '0')
    expect(onPhoneAndPad(() => cardState(record).hasState)).toEqual([has, has])
  })

  test.each<[string, number, object[], reported: [num: number, value: string], phone: boolean, pad: boolean]>(
    [
      ['a window that has shut', 32, [power('1'), position('40')], [2, '0'], false, false],
      ['a window that stands open', 32, [power('0'), position('40')], [2, '100'], true, true],
      ['a shutter that has come down', 34, [power('1'), position('40')], [2, '100'], false, false],
      ['a music player', 35, [power('0')], [1, '1'], false, true],
      ['an infrared appliance', 23, [power('0')], [1, '1'], false, false],
      // Its key works the first channel, and so does a list that is loaded again.
      ['a switch whose second channel has gone on', 30, [power('0'), channel('0')], [5, '1'], false, false],
      ['a switch whose second channel has gone off', 30, [power('1'), channel('1')], [5, '0'], true, true],
    ],
  )('of %s says so after the report', (_name, category, functions, [num, value], phone, pad) => {
    // Applying a frame changes the record, so each run builds its own and starts from the same
    // values.
    const isOn = onPhoneAndPad(() => {
      const record = readDevice(device(category, functions))
      const topic = { number: 'A1', num }
      applyFrame(deviceIndex([record]), { action: 'push_equipment', topic, payload: { value } })
      return cardState(record).status
    })
    expect(isOn).toEqual([phone, pad])
  })

  test('follows the reports that tell on from off, and no others', () => {
    const curtain = readDevice(device(7, [power('0'), position('100'), arming('0')]))
    // A computed value is cached, so it moves only if the change made by applyFrame is one that
    // Vue can track.
    const status = computed(() => cardState(curtain).status)
    const after = (num: number, value: string) => {
      applyFrame(deviceIndex([curtain]), {
        action: 'push_equipment',
        topic: { number: 'A1', num },
        payload: { value },
      })
      return status.value
    }
    expect(status.value).toBe(false)
    // The position is still 100 when the power reports 1, yet the card turns on, because the newer
    // report counts. Then 9 is no option, channel 3 has no say in the state and x is no position,
    // so the card stays on.
    expect([after(1, '1'), after(1, '9'), after(3, '0'), after(2, 'x')]).toEqual([true, true, true, true])
    expect([after(2, '100'), after(2, '40')]).toEqual([false, true])
  })

  test('shows that its device has left the network and is back', () => {
    const lamp = readDevice(device(8, [power('1')]))
    const after = (status: unknown) => {
      applyFrame(deviceIndex([lamp]), {
        action: 'equipment_status',
        topic: { number: 'A1' },
        payload: { status },
      })
      return cardState(lamp).offGrid
    }
    // Status 1 takes the device off the grid; 2, here as text, and a frame without a status do
    // not.
    expect([after('2'), after(undefined), after(1)]).toEqual([false, false, true])
  })
})

describe('a frame', () => {
  const value = { value: 9 }
  const knx = { state_num: '1/1/1' }

  // push_equipment changes controls and push_value settings, on every record with that number and
  // channel unless info_id picks one. push_knx_value goes by state_num and so crosses devices,
  // until ownKnxValuesOnly limits it to the number in the topic. control_groups finds its records
  // by info_id or ref_num and skips a null entry.
  test.each<[SocketMessage['action'], object, Record<string, unknown>, string[], FrameOptions?]>([
    ['push_equipment', { number: 'A1', num: '1' }, value, ['1 开关', '2 开关']],
    ['push_equipment', { number: 'A1', num: 5 }, value, []],
    ['push_equipment', { number: '', num: 1 }, value, []],
    ['push_equipment', {}, value, []],
    ['push_equipment', { number: 'A1', num: 1 }, { value: null }, []],
    ['push_value', { info_id: '2', number: 'A1', num: 1 }, value, ['2 延时']],
    ['push_value', { number: 'A1', num: 1 }, value, ['1 延时', '2 延时']],
    ['push_knx_value', { num: '1/1/1' }, value, ['1 开关', '3 开关']],
    ['push_knx_value', { num: '1/1/1', number: 'B2' }, value, ['3 开关'], { ownKnxValuesOnly: true }],
    ['push_knx_value', {}, value, []],
    [
      'control_groups',
      { num: 1 },
      { ...value, groupsList: [{ info_id: 2 }, null, { ref_num: 'B2' }] },
      ['2 开关', '3 开关'],
    ],
    ['control_groups', { num: 1 }, { ...value, groupsList: 'x' }, []],
    ['push_history', { number: 'A1', num: 1 }, value, []],
  ])('%s %j %j changes %j', (action, topic, payload, expected, options?) => {
    // The fourth device has an empty ref_num, so a frame with an empty or missing number would hit
    // it if empty numbers were allowed to match.
    const home = readDevices([
      device(8, [power('0', knx), setting('0')]),
      device(8, [power('0'), setting('0')], { equipment_id: 2 }),
      device(8, [power('0', knx)], { equipment_id: 3, ref_num: 'B2' }),
      device(8, [power('0')], { equipment_id: 4, ref_num: '' }),
    ])
    applyFrame(deviceIndex(home), { action, topic, payload }, options)
    const changed = home.flatMap(({ equipment_id, equipment_act }) =>
      equipment_act
        .filter((fn) => fn.value !== '0')
        .map((fn) => [`${equipment_id} ${fn.act_name}`, fn.value]),
    )
    // The list holds everything that is no longer "0", so a change in any other record fails the
    // case. The number 9 must be stored as text.
    expect(changed).toEqual(expected.map((name) => [name, '9']))
  })
})
