import type { Equipment, Room } from '@/types/records'
import { asText, sameValue } from './values'

export interface RoomDevices extends Pick<Room, 'room_id' | 'room_name'> {
  devices: Equipment[]
}

/** The rooms that hold these devices, in the order in which the list first names them. */
export function roomsHolding(devices: readonly Equipment[]) {
  const rooms = new Map<string, RoomDevices>()
  for (const device of devices) {
    const { room_id, room_name } = device
    const room = rooms.get(asText(room_id)) ?? { room_id, room_name, devices: [] }
    room.devices.push(device)
    rooms.set(asText(room_id), room)
  }
  return [...rooms.values()]
}

/** Every one of these rooms with its share of the devices, be it none. */
export function spreadOver(rooms: readonly Room[], devices: readonly Equipment[]): RoomDevices[] {
  const held = new Map(roomsHolding(devices).map((room) => [asText(room.room_id), room.devices]))
  return rooms.map(({ room_id, room_name }) => ({
    room_id,
    room_name,
    devices: held.get(asText(room_id)) ?? [],
  }))
}

/** A host's rooms without the entries that are no place for a device. */
export function realRooms(areas: readonly Room[]) {
  const favourites = areas.find((room) => room.room_name === '常用')
  return areas.filter(
    (room) => room !== favourites && !sameValue(room.room_id, 0) && room.room_name !== '全屋',
  )
}
