// Lamp groups, and the dimming groups of a knob panel's keys.
import type { FieldsOf } from '../../src/types/operations'
import type { Id } from '../../src/types/records'
import {
  defineOperations,
  defineStore,
  MALFORMED,
  onWire,
  refuse,
  type Call,
  type Device,
  type Home,
} from '../kit'
import { addressedFunction } from './deviceCommands'
import { describeDevice, managedDevice } from './deviceSettings'

/** By `subid`: the panel's id and then those of the lamps. */
export const dimmingGroupsOf = defineStore<Home, Map<Id, Id[]>>(() => new Map())

/**
 * '12,15' gives the ids 12 and 15. The empty string needs its own case, since splitting it yields
 * one empty piece, which Number turns into a lookup of device 0.
 */
const memberIds = (call: Call, joined: string) =>
  joined === '' ? [] : joined.split(',').map((id) => call.device(Number(id)).equipment_id)

function storeGroup(group: Device, fields: FieldsOf<'creatDeviceGroups'>, call: Call) {
  const members = memberIds(call, fields.equipment_groups)
  if (members.length === 0) refuse('群组设备不能为空')
  const { room_id, room_name } = call.room(fields.room_id)
  describeDevice(call.home, group, { equipment_name: fields.equipment_name, room_id, room_name })
  // Written last, because describeDevice refuses a blank name and the group must then keep its old
  // members.
  group.equipment_groups = members
}

export default defineOperations({
  creatDeviceGroups(fields, call) {
    const lamp = managedDevice(call, fields)
    // The member list is what tells a group from a lamp: storeGroup refuses an empty one, so
    // creating needs length 0 and editing needs more.
    if (lamp.equipment_groups.length > 0) refuse('该设备已是群组')
    storeGroup(lamp, fields, call)
  },

  editorDeviceGroups(fields, call) {
    const group = managedDevice(call, fields)
    if (group.equipment_groups.length === 0) refuse('该设备不是群组')
    storeGroup(group, fields, call)
  },

  getGroupsByDimming({ subid }, { home, devices }) {
    const ids = dimmingGroupsOf(home).get(subid) ?? refuse('群组不存在')
    // The result follows the order of the caller's devices and not that of the stored ids. The
    // panel is in it too, as its id heads the list.
    return { list: devices.filter(({ equipment_id }) => ids.includes(equipment_id)).map(onWire) }
  },

  creatGroupsByDimming(fields, call) {
    const key = addressedFunction(managedDevice(call, fields), fields)
    if (key.subid !== 0) refuse('该按键已有群组')
    // Resolved before the key gets its subid, so a failed lookup leaves the key without a group.
    const members = memberIds(call, fields.equipment_groups)
    key.subid = call.world.nextId()
    dimmingGroupsOf(call.home).set(key.subid, [fields.equipment_id, ...members])
  },

  editorGroupsByDimming(fields, call) {
    const key = addressedFunction(managedDevice(call, fields), fields)
    // Zero marks a key without a group. It's tested by itself because a request with subid 0 would
    // otherwise equal such a key and pass.
    if (key.subid === 0 || key.subid !== fields.subid) refuse('参数错误: subid 与按键不符', MALFORMED)
    dimmingGroupsOf(call.home).set(key.subid, [
      fields.equipment_id,
      ...memberIds(call, fields.equipment_groups),
    ])
  },
})
