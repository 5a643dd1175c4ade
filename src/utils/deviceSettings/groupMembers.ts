// Which lamps may be members of a lamp group, and of a knob key's dimming group.
import type { Equipment, Id } from '@/types/records'
import { TUNABLE_WHITE_LAMP } from '@/utils/categories'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { includesId } from '@/utils/ids'
import { ScreenType } from '@/utils/screenTypes'
import { sameValue } from '@/utils/values'

export const isGroupableLamp = (device: Equipment) =>
  deviceTypeCatalog.deviceType(device.category_id) === ScreenType.lamp

export const isGroup = (device: Equipment) => device.equipment_groups.length > 0

export const isMemberOf = (group: Equipment, lamp: Equipment) =>
  includesId(group.equipment_groups, lamp.equipment_id)

export const groupRowTitle = (device: Equipment) => (isGroup(device) ? '编辑群组' : '创建群组')

function mayJoin(group: Equipment, lamp: Equipment) {
  // The lamp that a group was made from is the group itself, and would otherwise fall out at the first edit.
  const isOwnLamp = sameValue(lamp.equipment_id, group.equipment_id) && isMemberOf(group, lamp)
  const names = lamp.equipment_act.map((fn) => fn.act_name)
  return (
    isGroupableLamp(lamp) &&
    (isOwnLamp || !isGroup(lamp)) &&
    group.equipment_act.every((fn) => names.includes(fn.act_name))
  )
}

export const lampGroupCandidates = (devices: readonly Equipment[], group: Equipment) =>
  group.equipment_act.length > 0 ? devices.filter((lamp) => mayJoin(group, lamp)) : []

export const padLampGroupCandidates = (devices: readonly Equipment[], group: Equipment) =>
  devices.filter((lamp) => mayJoin(group, lamp) && lamp.equipment_act.length >= group.equipment_act.length)

/** One flat list, or one list per room after that of the whole home. */
export type HostDevices = readonly Equipment[] | readonly Equipment[][]

export function hostedDevices(lists: HostDevices) {
  const perRoom = Array.isArray(lists[0]) && lists.length > 1 ? lists.slice(1) : lists
  return perRoom.flat()
}

/** Members that an editor can't show, such as those of other floors. An edit must not drop them. */
export const membersOutside = (devices: readonly Equipment[], memberIds: readonly Id[]) =>
  memberIds.filter((id) => !devices.some((device) => sameValue(device.equipment_id, id)))

export const isDimmingCandidate = (device: Equipment) =>
  !sameValue(device.types, 5) &&
  device.category_id === TUNABLE_WHITE_LAMP &&
  device.category_name === '灯光;色温调光'
