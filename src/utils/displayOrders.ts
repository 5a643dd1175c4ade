// The user's own order of rooms, devices, scenes and cards. It never leaves the phone and is kept per home.
// Readers return a new list and read reactive storage, so a `computed` around one follows every save.
import { storage } from '@/platform/storage'
import type { Equipment, Id, Room } from '@/types/records'
import { session } from './session'
import { asNumber, asRecords, asText, sameValue } from './values'

export type RoomOrder = 'roomSort' | 'sceneRoomSort'
export type DeviceOrder = 'deviceSort' | 'PanelSort'
type SceneOrder = 'SceneSort' | 'AutoSort'
type Order = RoomOrder | DeviceOrder | SceneOrder | 'aggregaSort'

type Entry = Record<string, unknown>
type OrderedRoom = Pick<Room, 'room_id' | 'room_name'>
type OrderedDevice = Pick<Equipment, 'equipment_id' | 'equipment_name' | 'category_id'>
type OrderedScene = { groups_func_id: Id; groups_func_name: string }

/** The floor id of a home without floors, and of screens that don't tell floors apart. */
export const NO_FLOOR = -1

const read = (order: Order) => asRecords(storage.get(session.user.home + order))
const write = (order: Order, entries: Entry[]) => storage.set(session.user.home + order, entries)

function recordOf(stored: Entry[], field: string, id: unknown) {
  return stored.find((record) => sameValue(record[field], id))
}

function withRecord(stored: Entry[], field: string, record: Entry) {
  const old = recordOf(stored, field, record[field])
  return old ? stored.map((each) => (each === old ? record : each)) : [...stored, record]
}

/** Items that the entries don't name come last, in the order in which they were given. */
function inOrder<Item>(
  items: readonly Item[],
  entries: Entry[],
  field: keyof Item & string,
  position = 'id',
) {
  if (entries.length === 0) return [...items]
  const positions = new Map(entries.map((entry) => [asText(entry[field]), asNumber(entry[position])]))
  return items
    .map((item) => ({ item, place: positions.get(asText(item[field])) ?? Number.MAX_SAFE_INTEGER }))
    .sort((one, other) => one.place - other.place)
    .map(({ item }) => item)
}

/** A home without floors has one list of rooms, any other has one record per floor. */
export function sortRooms<Item extends OrderedRoom>(
  order: RoomOrder,
  rooms: readonly Item[],
  floorId: Id = NO_FLOOR,
) {
  const stored = read(order)
  const entries = floorId === NO_FLOOR ? stored : asRecords(recordOf(stored, 'floor_id', floorId)?.list)
  return inOrder(rooms, entries, 'room_id')
}

export function saveRoomOrder(order: RoomOrder, rooms: readonly OrderedRoom[], floorId: Id = NO_FLOOR) {
  const list = rooms.map(({ room_id, room_name }, id) => ({ id, room_id, room_name }))
  const floors = read(order).filter((entry) => 'floor_id' in entry)
  // A home also looks floorless while its floors can't be read, so their orders stay, behind the list.
  if (floorId === NO_FLOOR) write(order, [...list, ...floors])
  else write(order, withRecord(floors, 'floor_id', { floor_id: floorId, list }))
}

/** Takes a deleted room out of an order without floors. */
export function forgetRoom(order: RoomOrder, roomId: Id) {
  const stored = read(order)
  const kept = stored.filter((entry) => !sameValue(entry.room_id, roomId))
  if (kept.length < stored.length) write(order, kept)
}

function entriesOfRoom(order: DeviceOrder | SceneOrder, roomId: Id) {
  return asRecords(recordOf(read(order), 'room_id', roomId)?.sortArray)
}

function saveEntriesOfRoom(order: DeviceOrder | SceneOrder, roomId: Id, sortArray: Entry[]) {
  write(order, withRecord(read(order), 'room_id', { room_id: roomId, sortArray }))
}

/** `roomId` names the list; a list of all rooms is stored under 0. */
export function sortDevices<Item extends OrderedDevice>(
  order: DeviceOrder,
  devices: readonly Item[],
  roomId: Id,
) {
  return inOrder(devices, entriesOfRoom(order, roomId), 'equipment_id')
}

export function saveDeviceOrder(order: DeviceOrder, devices: readonly OrderedDevice[], roomId: Id) {
  const entries = devices.map(({ category_id, equipment_id, equipment_name }, id) => ({
    id,
    category_id,
    equipment_id,
    equipment_name,
  }))
  saveEntriesOfRoom(order, roomId, entries)
}

export function sortScenes<Item extends OrderedScene>(
  order: SceneOrder,
  scenes: readonly Item[],
  roomId: Id,
) {
  return inOrder(scenes, entriesOfRoom(order, roomId), 'groups_func_id')
}

export function saveSceneOrder(order: SceneOrder, scenes: readonly OrderedScene[], roomId: Id) {
  const entries = scenes.map(({ groups_func_id, groups_func_name }, id) => ({
    id,
    groups_func_id,
    groups_func_name,
  }))
  saveEntriesOfRoom(order, roomId, entries)
}

/** Takes a deleted scene out of its room's order; the others keep their positions. */
export function forgetScene(order: SceneOrder, sceneId: Id, roomId: Id) {
  const entries = entriesOfRoom(order, roomId)
  const kept = entries.filter((entry) => !sameValue(entry.groups_func_id, sceneId))
  if (kept.length < entries.length) saveEntriesOfRoom(order, roomId, kept)
}

/** The cards of the devices tab. */
export function sortCards<Card extends { id: number }>(cards: readonly Card[]) {
  return inOrder(cards, read('aggregaSort'), 'id', 'sort')
}

/** Pins one card before the others. `cards` are all of them, the hidden ones too. */
export function putOnTop(cards: readonly { id: number }[], cardId: number) {
  const others = sortCards(cards)
    .map((card) => card.id)
    .filter((id) => id !== cardId)
  write(
    'aggregaSort',
    [cardId, ...others].map((id, sort) => ({ id, sort })),
  )
}
