// Renaming, moving, hiding, replacing and deleting devices, and the settings of their functions.
import type { Id } from '../../src/types/records'
import {
  checkCopies,
  defineOperations,
  isReachable,
  MALFORMED,
  refuse,
  removeDevice,
  report,
  type Call,
  type Device,
  type Home,
} from '../kit'
import { addressedFunction } from './deviceCommands'

const SCENE_KEY = 2

/** A device that the caller may change; the copies of its fields in the request must be its own. */
export function managedDevice(call: Call, fields: { equipment_id: Id; gateway_id?: Id; ref_num?: string }) {
  void call.managedHome
  const device = call.device(fields.equipment_id)
  checkCopies<Pick<Device, 'gateway_id' | 'ref_num'>>(device, fields, 'gateway_id', 'ref_num')
  return device
}

const itemsOf = (home: Home, { equipment_id }: Device) =>
  home.scenes
    .flatMap((scene) => [...scene.condition, ...scene.execute])
    .filter((item) => item.equipment_id === equipment_id)

/** Changes a device together with the copies that scenes hold of it. */
export function describeDevice(
  home: Home,
  device: Device,
  changes: Partial<Pick<Device, 'equipment_name' | 'room_id' | 'room_name'>>,
) {
  if (changes.equipment_name?.trim() === '') refuse('设备名称不能为空')
  for (const record of [device, ...itemsOf(home, device)]) Object.assign(record, changes)
}

function move(call: Call, devices: Device[], roomId: Id) {
  const { room_id, room_name } = call.room(roomId)
  for (const device of devices) describeDevice(call.home, device, { room_id, room_name })
}

/** Scenes keep the items of a deleted device, marked as gone. */
function deleteFrom(home: Home, device: Device) {
  const before = [...home.devices]
  removeDevice(home, device)
  for (const gone of before.filter((each) => !home.devices.includes(each))) {
    for (const item of itemsOf(home, gone)) item.is_del = 0
  }
}

export default defineOperations({
  modifyDeviceName: (fields, call) =>
    describeDevice(call.home, managedDevice(call, fields), { equipment_name: fields.equipment_name }),

  modifyDeviceRoom: (fields, call) => move(call, [managedDevice(call, fields)], fields.room_id),

  equipmentBatchRoom({ room_id, equipment_list }, call) {
    const devices = equipment_list.split(',').map((id) => managedDevice(call, { equipment_id: Number(id) }))
    move(call, devices, room_id)
  },

  showZhGatewaySubDevice(fields, call) {
    managedDevice(call, fields).equipment_show = fields.equipment_show
  },

  deleteDevice: (fields, call) => deleteFrom(call.home, managedDevice(call, fields)),

  // The new device inherits name, room, scenes and groups, and the old one goes.
  replaceDevice(fields, call) {
    const { home } = call
    const [heir, old] = [managedDevice(call, fields), call.device(fields.replace_id)]
    if (heir === old || heir.category_id !== old.category_id) refuse('只能替换同类型的其他设备', MALFORMED)
    const { equipment_id, ref_num, gateway_id } = heir
    for (const item of itemsOf(home, old)) Object.assign(item, { equipment_id, ref_num, gateway_id })
    for (const group of home.devices) {
      const ids = group.equipment_groups.map((id) => (id === old.equipment_id ? equipment_id : id))
      group.equipment_groups = [...new Set(ids)]
    }
    describeDevice(home, heir, {
      equipment_name: old.equipment_name,
      room_id: old.room_id,
      room_name: old.room_name,
    })
    deleteFrom(home, old)
  },

  // The device tells each of its settings anew.
  euipmentSetSync(fields, call) {
    const device = managedDevice(call, fields)
    if (!isReachable(device)) refuse('设备不在线')
    for (const fn of device.equipment_act)
      if (fn.is_set === 2) report(call.world, call.home, device, fn, fn.value)
  },

  // Members set alarm windows with it too, so it asks for no more than the device.
  updateFallDownPushTime(fields, call) {
    const device = call.device(fields.equipment_id)
    checkCopies<Pick<Device, 'ref_num'>>(device, fields, 'ref_num')
    addressedFunction(device, fields).value_range = JSON.stringify(fields.value_range)
  },

  // A key's `subid` names the device that was made from it, which a scene key can't keep.
  functionalTypeConversion(fields, call) {
    const panel = managedDevice(call, fields)
    const { num } = addressedFunction(panel, fields)
    for (const key of panel.equipment_act.filter((fn) => fn.num === num)) {
      key.now_type = fields.now_type
      if (fields.now_type !== SCENE_KEY) continue
      const made = call.home.devices.find(({ equipment_id }) => equipment_id === key.subid)
      if (made) deleteFrom(call.home, made)
      key.subid = 0
    }
  },
})
