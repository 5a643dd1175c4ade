// Wall panels: the devices made of their keys, and a ripple panel's lists.
import type { EquipmentAct, Id } from '../../src/types/records'
import {
  addDevice,
  defineOperations,
  defineStore,
  device,
  isReachable,
  MALFORMED,
  refuse,
  type Call,
  type Command,
  type Device,
} from '../kit'
import { addressedFunction } from './deviceCommands'
import { managedDevice } from './deviceSettings'

/**
 * The category that marks a panel as a ripple panel.
 */
const RIPPLE_PANEL = 62
/**
 * Key numbers are kept as strings, and num is converted before it is compared with them.
 */
const [ROOMS_KEY, DEVICES_KEY, SCENES_KEY] = ['2', '3', '4']

/** By model: the category of a virtual device. */
const CATEGORIES: [RegExp, number][] = [
  [/^(cloud|android)light$/, 8],
  [/^android4music$/, 35],
  [/^cloudaircondition(mp|xn)?$/, 4],
  [/^cloudfloorheating(mp)?$/, 5],
  [/^cloudnewflood(1|mp)?$/, 6],
  [/^rurizuvaravoziv$/, 51],
]

/** A climate key brings the panel's functions for its part along, under the names that such a device has. */
const PARTS: Record<string, Record<string, string>> = {
  空调开关: { 设置温度: '温度', 空调模式: '模式', 空调风速: '风速', 室温: '室温' },
  地暖开关: { 地暖温度: '温度', 室温: '室温' },
  新风开关: { 新风风速: '风速', 新风模式: '模式' },
}

/** What a ripple panel itself holds, by key: the lists as they were at the last synchronisation. */
export const syncedListsOf = defineStore<Device, Record<string, unknown>>(() => ({}))

/** A panel and the devices made of its keys are one piece of hardware. */
function sharedWithKeys({ home, device: commanded, fn, value, accept }: Command) {
  // After the command is accepted, its value is copied to every device with the same ref_num, the
  // commanded one included. Functions are matched by num and is_set together, because num alone
  // need not tell two of them apart.
  accept()
  for (const twin of home.devices.filter(({ ref_num }) => ref_num === commanded.ref_num)) {
    for (const same of twin.equipment_act)
      if (same.num === fn.num && same.is_set === fn.is_set) same.value = value
  }
}

/**
 * Builds the functions of a device made from a key. The key itself becomes 开关, and functions
 * listed for it in PARTS follow under their new names: 空调开关 on a panel with 设置温度 gives 开关 and 温度.
 * Their num stays the same, which is what lets sharedWithKeys pair them up later. A key without an
 * entry in PARTS yields the switch alone.
 */
function functionsFor(panel: Device, key: EquipmentAct) {
  const copy = ({ num, value, value_type, value_range }: EquipmentAct, act_name: string) => ({
    act_name,
    num,
    value,
    value_type,
    value_range,
  })
  const names = PARTS[key.act_name] ?? {}
  const others = panel.equipment_act.flatMap((fn) => {
    const name = names[fn.act_name]
    return name ? copy(fn, name) : []
  })
  return [copy(key, '开关'), ...others]
}

/**
 * Searches the ripple panels of the managed home. The id must exist there and the key must also
 * have one of the given numbers, so a scene list can't land on a room key.
 */
function rippleKey(call: Call, id: Id, ...numbers: string[]) {
  const key = call.managedHome.devices
    .filter(({ category_id }) => category_id === RIPPLE_PANEL)
    .flatMap((panel) => panel.equipment_act)
    .find((fn) => fn.equipment_act_id === id && numbers.includes(String(fn.num)))
  return key ?? refuse('参数错误: equipment_act_id 不是这种按键', MALFORMED)
}

/**
 * The limit itself is allowed: with 10, ten entries pass and eleven are refused.
 */
function checkMost(count: number, most: number) {
  if (count > most) refuse(`参数错误: data_set 至多 ${most} 项`, MALFORMED)
}

export default defineOperations({
  generationDevice(fields, call) {
    const panel = managedDevice(call, fields)
    const key = addressedFunction(panel, { num: fields.num, is_set: 1 })
    // subid holds the equipment_id of the generated device, and 0 means there is none, so a key
    // yields one device at a time.
    if (key.subid !== 0) refuse('该按键已生成设备')
    // The patterns cover the whole model name: cloudairconditionmp gives category 4, and a name
    // with any other ending is refused.
    const category =
      CATEGORIES.find(([model]) => model.test(fields.types))?.[1] ?? refuse('该按键不能生成设备')
    const plan = device(fields.equipment_name, panel.room_name, category, functionsFor(panel, key), {
      model: fields.types,
      ref_num: panel.ref_num,
      virtual: true,
      parentId: panel.equipment_id,
      onCommand: sharedWithKeys,
    })
    // The panel needs the handler too, or commands to the panel would not reach the generated
    // device. A handler that is already set stays.
    panel.traits.onCommand ??= sharedWithKeys
    // The link is stored after the device was added, because its id does not exist earlier.
    key.subid = addDevice(call.world, call.home, plan).equipment_id
    key.show_name = fields.equipment_name
  },

  // Looks for the entry with is_set 2 under this number; without one the reply is an empty object
  // and not a refusal.
  getValueRangeDetail: ({ equipment_id, num }, call) =>
    call.device(equipment_id).equipment_act.find((fn) => fn.is_set === 2 && String(fn.num) === String(num)) ??
    {},

  setValueRangeDetail({ equipment_act_id, data_set }, call) {
    const key = rippleKey(call, equipment_act_id, ROOMS_KEY, DEVICES_KEY)
    // Each id is looked up as a room before the count is checked.
    if (String(key.num) === ROOMS_KEY) checkMost(data_set.map(call.room).length, 10)
    else {
      // For devices the limit holds per room: 20 in one room and 20 in another pass, 21 in the
      // same room are refused.
      const rooms = data_set.map((id) => call.device(id).room_id)
      for (const room of rooms) checkMost(rooms.filter((other) => other === room).length, 20)
    }
    // The list is kept as JSON text in value_range and replaces the previous one.
    key.value_range = JSON.stringify(data_set)
  },

  setSceneValueRangeDetail({ equipment_act_id, data_set }, call) {
    const key = rippleKey(call, equipment_act_id, SCENES_KEY)
    checkMost(data_set.length, 10)
    // An entry is itself a list whose first element is the scene id; the rest is stored unchecked.
    for (const [id] of data_set) {
      if (!call.home.scenes.some((scene) => scene.groups_func_id === id)) refuse('场景不存在')
    }
    key.value_range = JSON.stringify(data_set)
  },

  configDataSync(fields, call) {
    const panel = managedDevice(call, fields)
    if (panel.category_id !== RIPPLE_PANEL) refuse('参数错误: 该面板没有可同步的数据', MALFORMED)
    if (!isReachable(panel)) refuse('设备不在线')
    // Copies the ranges of all the panel's keys. Later edits change the key but not this copy,
    // until the next synchronisation.
    for (const key of panel.equipment_act) syncedListsOf(panel)[key.num] = key.value_range
  },
})
