/*
 * Covers the rules behind a device's settings: lock keys, firmware versions, replacement
 * candidates, group members and chosen pictures. Most cases build small lamps through readDevice,
 * vary one property at a time and compare the ids that remain. The pictures are the part that
 * works on shared storage, which is cleared before each of their tests.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { randomBytes } from '@/platform/random'
import { storage } from '@/platform/storage'
import type { VersionEntry } from '@/types/deviceRecords'
import { roomsHolding } from '@/utils/byRoom'
import { idsOf, readDevice } from '@/utils/deviceRecord'
import { devicePictures } from '@/utils/deviceSettings/devicePictures'
import { hostedDevices, lampGroupCandidates } from '@/utils/deviceSettings/groupMembers'
import { placeholdersFirst, replacementCandidates } from '@/utils/deviceSettings/replacement'
import { firmwareSummary, versionText } from '@/utils/firmware/versions'
import { isLockKeyOn, LOCK_KEY_OFF, newLockKey } from '@/utils/lockKey'

// With `spy` the real function stays in place, so only the draws that a test sets up are replaced.
vi.mock('@/platform/random', { spy: true })

/**
 * Makes a lamp whose fields can be overridden through `more`, which is spread last; `names` sets
 * the functions it can perform.
 */
const lamp = (equipment_id: number, more = {}, names = ['开关', '亮度']) =>
  readDevice({
    ...{ equipment_id, category_id: 28, classif: 3, types: 1, ref_num: `R${equipment_id}`, room_id: 1 },
    ...{ equipment_act: names.map((act_name) => ({ act_name })), ...more },
  })

describe('the lock key', () => {
  test('is made of random bytes, drawn again when they begin with a zero', () => {
    // The first draw would start with the hex digits 0a and is thrown away. The second gives ab
    // and fifteen times 01, to which the key adds 012c.
    vi.mocked(randomBytes)
      .mockReturnValueOnce(new Uint8Array(16).fill(0x0a))
      .mockReturnValueOnce(Uint8Array.from([0xab, ...Array(15).fill(1)]))
    expect(newLockKey()).toBe(`ab${'01'.repeat(15)}012c`)
  })

  // The last two keys are zeros but for a digit or so and the ending, and still count as on.
  test.for([
    ['', false],
    [undefined, false],
    [LOCK_KEY_OFF, false],
    [`0a${'0'.repeat(30)}012c`, true],
    [`7${'0'.repeat(31)}012c`, true],
  ] as const)('%s is on: %s', ([value, isOn]) => expect(isLockKeyOn(value)).toBe(isOn))
})

describe('firmware', () => {
  // The last four hex digits count: one for each of the first two numbers, two for the third. So
  // 21a reads as 0, 2 and 1a, which is 26, and 12A10 loses its leading 1 and becomes 2.10.16.
  test('versions read as three numbers', () => {
    expect(['1203', '21a', '', 'f0ff', '12A10'].map(versionText)).toEqual([
      '1.2.3',
      '0.2.26',
      '0.0.0',
      '15.0.255',
      '2.10.16',
    ])
  })

  const entry = (ver_id: number | null, ver: string, new_ver: string) =>
    ({ ver_id, ver, new_ver }) as VersionEntry
  // A module whose ver_id is null is left out even when it is behind. From f to 10 is an upgrade,
  // since as hex numbers these are 15 and 16. A module without a current version is neither
  // upgradable nor up to date.
  test.for([
    [[entry(null, '1', '2'), entry(1, 'f', '10')], 1, false],
    [[entry(null, '1', '2'), entry(1, '2', '2')], 0, true],
    [[entry(0, '', '2')], 0, false],
  ] as const)('the row counts only modules that can be upgraded: %#', ([modules, versionNum, isNV]) => {
    expect(firmwareSummary(modules)).toEqual({ versionNum, isNV })
  })
})

test('replacement candidates are of the same kind, by room, the last placeholder first', () => {
  const own = lamp(1)
  const others = [
    lamp(2, { ref_num: '' }),
    lamp(3, { room_id: 9 }),
    lamp(4, { types: 9 }),
    lamp(5, { ref_num: '' }),
  ]
  // Each of these differs from `own` in a single field, and that alone must rule it out. Lamp 4
  // above shows that not every difference in `types` does.
  const unfit = [
    lamp(6, { types: 5 }),
    lamp(7, { types: 6 }),
    lamp(8, { classif: 2 }),
    lamp(9, { category_id: 8 }),
  ]
  const rooms = roomsHolding(replacementCandidates([own, ...others, ...unfit], own))
  // Lamps 2 and 5 have an empty ref_num and so count as placeholders: they come first, in reverse
  // order, before lamp 4. Lamp 3 is in room 9 and forms a room of its own.
  expect(rooms.map((room) => idsOf(placeholdersFirst(room.devices)))).toEqual([[5, 2, 4], [3]])
})

test('a lamp joins a group when it can do all that the group can; the group joins only as its own member', () => {
  // Lamp 2 can do more than the group, which is fine. Lamp 3 lacks 亮度, lamp 4 has another category
  // and lamp 5 already has an entry in equipment_groups.
  const others = [
    lamp(2, {}, ['开关', '亮度', '色温']),
    lamp(3, {}, ['开关']),
    lamp(4, { category_id: 53 }),
    lamp(5, { equipment_groups: [2] }),
  ]
  const candidatesOf = (group = lamp(1)) => idsOf(lampGroupCandidates([group, ...others], group))
  expect(candidatesOf()).toEqual([1, 2])
  expect(candidatesOf(lamp(1, { equipment_groups: [1, 2] }))).toEqual([1, 2])
  // The group's members do not include its own id 1, so it is not offered. In the line before they
  // do, and it is.
  expect(candidatesOf(lamp(1, { equipment_groups: [2] }))).toEqual([2])
  expect(candidatesOf(lamp(1, {}, []))).toEqual([])
})

test("a host's lists give each device once, in whichever form they come", () => {
  const [one, two] = [lamp(1), lamp(2)]
  // The three forms are a flat list, several lists that overlap, and a single list inside another.
  for (const lists of [[one, two], [[one, two], [one], [two]], [[one, two]]]) {
    expect(idsOf(hostedDevices(lists))).toEqual([1, 2])
  }
})

describe('chosen pictures', () => {
  beforeEach(() => storage.remove('deviceImgSource'))
  const curtain = lamp(1, { category_name: '窗帘;开合帘' })

  // Without any choices the kind comes from the category name up to the semicolon. A choice for
  // device 2 is enough to stop the guess for device 1.
  test('the kind is guessed only while no device has a chosen one', () => {
    expect(devicePictures.kindOf(curtain)).toBe('窗帘')
    devicePictures.choose(2, { name: '空调', imgUrl: 'a' })
    expect(devicePictures.kindOf(curtain)).toBeUndefined()
  })

  test('a device has one entry, and forgetting it leaves the others', () => {
    for (const [id, name] of [
      [1, '空调'],
      [2, '地暖'],
      [1, '卷帘'],
    ] as const)
      devicePictures.choose(id, { name, imgUrl: name })
    expect([devicePictures.of(1), devicePictures.kindOf(curtain)]).toEqual(['卷帘', '卷帘'])
    // Device 3 has no entry, so forgetting it must change nothing.
    devicePictures.forget(3)
    devicePictures.forget(1)
    expect(storage.get('deviceImgSource')).toEqual([{ id: 2, name: '地暖', imgUrl: '地暖' }])
  })
})
