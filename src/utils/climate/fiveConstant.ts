// The five-constant system: HVAC hosts, with room terminals and mixing centres under each.
import type { SocketMessage } from '@/types/frames'
import type { Equipment, Floor, Room } from '@/types/records'
import { HVAC_HOST, MIXING_CENTRE } from '@/utils/categories'
import { CONTROL, lastFunction } from '@/utils/deviceFunctions'
import { takeReport } from '@/utils/lateReports'
import { asText, asWholeNumber, isScalar, sameValue } from '@/utils/values'

export const isHvacHost = (device: { category_id?: unknown }) => sameValue(device.category_id, HVAC_HOST)
export const isMixingCentre = (device: Equipment) => device.category_id === MIXING_CENTRE

const MARKERS = { 顶辐射开关: 'tr', 地辐射开关: 'br', 风盘开关: 'ws' }

/** The small marks of a terminal's row. They go by the raw value, whatever the options are called. */
export const markersOf = (terminal: Equipment) =>
  Object.entries(MARKERS).flatMap(([key, stem]) => {
    const fn = lastFunction(terminal, key, CONTROL)
    if (!fn) return []
    const isOn = asWholeNumber(fn.value) === 1
    return {
      key,
      name: fn.show_name,
      isOn,
      picture: `/static/constantImgs/${stem}-${isOn ? 'on' : 'off'}.png`,
    }
  })

interface TerminalFloor {
  floor_name: string
  terminals: Equipment[]
}

/** The floors that hold terminals, each with its terminals room by room. A home of one floor lists them all. */
export function terminalsByFloor(
  terminals: Equipment[],
  floors: readonly Floor[],
  rooms: readonly Room[],
): TerminalFloor[] {
  if (floors.length <= 1) return [{ floor_name: '', terminals }]
  const roomOf = (terminal: Equipment) => rooms.find(({ room_id }) => sameValue(room_id, terminal.room_id))
  const floorOf = (room: Room) => floors.find(({ floor_id }) => sameValue(floor_id, room.floor_id))

  const heldRooms = [...new Set(terminals.flatMap((terminal) => roomOf(terminal) ?? []))]
  return [...new Set(heldRooms.flatMap((room) => floorOf(room) ?? []))].map((floor) => ({
    floor_name: asText(floor.floor_name),
    terminals: heldRooms
      .filter((room) => floorOf(room) === floor)
      .flatMap((room) => terminals.filter((terminal) => roomOf(terminal) === room)),
  }))
}

/** The system speaks KNX in every home, and its settings report on status objects like its controls. */
export function takeKnxValue(devices: readonly Equipment[], frame: SocketMessage, take = takeReport) {
  const { action, topic, payload } = frame
  if (action !== 'push_knx_value' || !isScalar(payload.value) || asText(topic.num) === '') return
  for (const device of devices) {
    for (const fn of device.equipment_act.filter(({ state_num }) => sameValue(state_num, topic.num))) {
      take(device, fn, asText(payload.value))
    }
  }
}
