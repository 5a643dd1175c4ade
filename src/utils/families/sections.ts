import type { Equipment, Floor, Room } from '@/types/records'
import { roomsHolding } from '@/utils/byRoom'
import { sameValue } from '@/utils/values'

export interface RoomSection extends Room {
  devices: Equipment[]
}

/** The rooms in the order of their first device. A device whose room isn't listed is in none. */
export function sectionsOf(devices: readonly Equipment[], rooms: readonly Room[]): RoomSection[] {
  return roomsHolding(devices).flatMap((held) => {
    const room = rooms.find((each) => sameValue(each.room_id, held.room_id))
    return room ? [{ ...room, devices: held.devices }] : []
  })
}

export const sectionsOn = (floor: Floor | undefined, sections: readonly RoomSection[]) =>
  sections.filter((section) => sameValue(section.floor_id, floor?.floor_id))
