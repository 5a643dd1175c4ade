/*
 * Checks how saved orders of rooms, devices and cards rearrange a list. Room and device orders lie
 * in storage under the home's name followed by a key such as roomSort. The helpers sort the same
 * ascending ids each time, so any other sequence comes from the saved order alone.
 */
import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/platform/storage'
import * as orders from '@/utils/displayOrders'

const rooms = (...ids: number[]) => ids.map((room_id) => ({ room_id, room_name: `房间${room_id}` }))
const devices = (...ids: number[]) =>
  ids.map((equipment_id) => ({ equipment_id, equipment_name: '灯', category_id: 8 }))
const roomIds = (floorId?: number) =>
  orders.sortRooms('roomSort', rooms(1, 2, 3, 4), floorId).map((room) => room.room_id)
const deviceIds = (roomId: number) =>
  orders.sortDevices('deviceSort', devices(1, 2, 3), roomId).map((device) => device.equipment_id)

let homes = 0
// Nothing here empties the storage; a new home name gives each test keys under which nothing was
// saved yet.
beforeEach(() => storage.set('loginInfo', { home: `H${++homes}` }))

test('rooms that the order lacks come last, and those that are gone disturb nothing', () => {
  orders.saveRoomOrder('roomSort', rooms(9, 4, 2))
  // Room 9 is in the order but not in the list, so it is skipped; 1 and 3 are missing from the
  // order and follow as they came.
  expect(roomIds()).toEqual([4, 2, 1, 3])
  orders.forgetRoom('roomSort', 4)
  // Once forgotten, 4 counts as a room that the order lacks and falls behind 1 and 3.
  expect(roomIds()).toEqual([2, 1, 3, 4])
})

test('each floor keeps its own order, also from a list that was saved without floors', () => {
  orders.saveRoomOrder('roomSort', rooms(4, 3))
  expect(roomIds(7)).toEqual([1, 2, 3, 4])
  orders.saveRoomOrder('roomSort', rooms(2, 1), 7)
  orders.saveRoomOrder('roomSort', rooms(3), 8)
  orders.saveRoomOrder('roomSort', rooms(4), 7)
  // The first save for a floor replaced the list without floors, and the second save for floor 7
  // replaced that floor's entry in its place.
  expect(storage.get(`H${homes}roomSort`)).toEqual([
    { floor_id: 7, list: [{ id: 0, room_id: 4, room_name: '房间4' }] },
    { floor_id: 8, list: [{ id: 0, room_id: 3, room_name: '房间3' }] },
  ])
  expect([roomIds(7), roomIds(8), roomIds()]).toEqual([
    [4, 1, 2, 3],
    [3, 1, 2, 4],
    [1, 2, 3, 4],
  ])

  // As while the floors can't be read.
  orders.saveRoomOrder('roomSort', rooms(2, 3))
  // Saving without a floor adds an order for the rooms as a whole and leaves floor 7 as it was.
  expect([roomIds(7), roomIds()]).toEqual([
    [4, 1, 2, 3],
    [2, 3, 1, 4],
  ])
})

test("neither the whole house nor another home touches a room's order", () => {
  orders.saveDeviceOrder('deviceSort', devices(2, 1, 3), 5)
  // Room 0 stands for the whole house here and has an order of its own.
  orders.saveDeviceOrder('deviceSort', devices(3, 2, 1), 0)
  expect([deviceIds(5), deviceIds(0)]).toEqual([
    [2, 1, 3],
    [3, 2, 1],
  ])
  storage.set('loginInfo', { home: 'other' })
  expect(deviceIds(5)).toEqual([1, 2, 3])
})

// Ids stored as text still match, a null entry is passed over, and equipment_id 3 counts rather
// than id 7. A value of the wrong shape acts like no order at all.
test.for([
  [[{ room_id: '5', sortArray: [null, { id: '7', equipment_id: '3' }] }], [3, 1, 2]],
  [[{ room_id: 5, sortArray: 'broken' }], [1, 2, 3]],
  ['broken', [1, 2, 3]],
])('a stored order of %j gives %j', ([stored, expected]) => {
  storage.set(`H${homes}deviceSort`, stored)
  expect(deviceIds(5)).toEqual(expected)
})

test('the card pinned last stands before those pinned earlier', () => {
  const cards = [0, 1, 2, 3].map((id) => ({ id }))
  orders.putOnTop(cards, 2)
  orders.putOnTop(cards, 3)
  expect(orders.sortCards(cards).map(({ id }) => id)).toEqual([3, 2, 0, 1])
})
