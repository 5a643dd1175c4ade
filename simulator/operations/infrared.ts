/*
 * Simulates an infrared controller and the appliances operated through it. A remote is set up in
 * one of two ways: a brand number is stored per appliance type, or single keys are learned into
 * slots. Keys can then be tried on the controller itself, and a sub-device is saved with its key
 * list. From then on commands name that sub-device and change its function values. Most checks
 * come before the first write, so a refused request leaves the state as it was.
 */
import type { Id } from '../../src/types/records'
import { functionNumberOf } from '../../src/utils/infrared/airConditioner'
import { applianceTypes, isLearnedModel, learnedModelOf } from '../../src/utils/infrared/applianceTypes'
import { controllerOf, listen, savedCodeOf } from '../core/infraredController'
import { functionsOf } from '../devices/infrared'
import {
  addDevice,
  checkCopies,
  defineOperations,
  device,
  isReachable,
  MALFORMED,
  refuse,
  type Call,
  type Device,
} from '../kit'

/**
 * A slot is 00 or 0C, then 0 or 1, then a lower-case hex digit: 001f fits, 001F does not. Standard
 * keys begin with 01, 02 or 05, so no number fits both patterns.
 */
const SLOT = /^(00|0C)[01][0-9a-f]$/
const STANDARD_KEY = /^0[125][0-9A-F]{2}$/

const wrong = (field: string) => refuse(`参数错误: ${field}`, MALFORMED)

/**
 * Checks that the addressed device is a controller and that the sent copies of its fields agree
 * with it.
 */
function hubOf(call: Call, sent: Partial<Device> & { equipment_id: Id }) {
  const hub = call.device(sent.equipment_id)
  if (hub.category_id !== 63) wrong('equipment_id 不是红外控制器')
  checkCopies(hub, sent, 'ref_num', 'gateway_id')
  return hub
}

const reachable = (hub: Device) => (isReachable(hub) ? hub : refuse('设备离线'))

/**
 * Counts slots held by saved sub-devices with a learned model. A slot that was learned but is not
 * yet part of such a device is not in this list.
 */
const usedSlots = ({ home }: Call, hub: Device) =>
  home.devices
    .filter(({ traits, model }) => traits.parentId === hub.equipment_id && isLearnedModel(model))
    .flatMap(({ equipment_act }) => equipment_act.map(({ num }) => String(num)))

/** Only the keys of an air conditioner carry a value. */
function checkKey(num: string, value: string) {
  if (!SLOT.test(num) && !STANDARD_KEY.test(num)) wrong('num')
  // A slot goes with an empty value, an 01 key with 00 to 10 in lower-case hex, and other standard
  // keys with 00.
  const form = SLOT.test(num) ? /^$/ : num.startsWith('01') ? /^(0[0-9a-f]|10)$/ : /^00$/
  if (!form.test(value)) wrong('value')
}

export default defineOperations({
  matchingInfraredRemote({ ir_types, brand_num, ...sent }, call) {
    if (!applianceTypes.some((type) => type.ir_types === ir_types)) wrong('ir_types')
    if (!/^([0-9a-f]{4})?$/.test(brand_num)) wrong('brand_num')
    const hub = reachable(hubOf(call, sent))
    // Without a brand number the hub starts listening for this appliance type; with one, the code
    // is stored at once and replaces the earlier code of the type.
    if (brand_num === '') listen(call.world, call.home, hub, { ir_types })
    else controllerOf(hub).codes[ir_types] = brand_num
  },

  infraredCustomButtonGet: (sent, call) => ({ list: usedSlots(call, hubOf(call, sent)) }),

  addInfraredSingleButton({ num, ...sent }, call) {
    const hub = reachable(hubOf(call, sent))
    if (!SLOT.test(num)) wrong('num')
    if (usedSlots(call, hub).includes(num)) wrong('num 已被占用')
    listen(call.world, call.home, hub, { slot: num })
  },

  controlInfrared({ equipment_id, ref_num, value, ...sent }, call) {
    const num = String(sent.num)
    checkKey(num, value)
    // Sub-devices are planned with the ref_num of their hub, so this lookup relies on the hub
    // standing before them in home.devices.
    const hub = reachable(call.home.devices.find((each) => each.ref_num === ref_num) ?? refuse('设备不存在'))
    // Equipment id 0 means a key is tried before any appliance is saved: a slot must have been
    // learned, a standard key needs at least one matched code, and no value changes.
    if (equipment_id === 0) {
      const { codes, learned } = controllerOf(hub)
      if (SLOT.test(num) && !learned.has(num)) refuse('该按键尚未学习')
      if (!SLOT.test(num) && Object.keys(codes).length === 0) refuse('请先匹配码库')
      return
    }
    const appliance = call.device(equipment_id)
    if (appliance.traits.parentId !== hub.equipment_id) wrong('equipment_id 不属于此控制器')
    // The keys of the direction pad have no function.
    const fn = appliance.equipment_act.find((each) => each.num === functionNumberOf(num))
    if (fn) fn.value = value
  },

  addInfraredSubDevice({ equipment_name, model, act_list, room_id, ...sent }, call) {
    // Saving works while the hub is offline, since nothing is sent through it here.
    const hub = hubOf(call, sent)
    const type =
      applianceTypes.find((each) => [each.model, learnedModelOf(each)].includes(model)) ?? wrong('model')
    const isLearned = isLearnedModel(model)
    if (equipment_name === '') wrong('equipment_name')
    if (room_id !== hub.room_id) wrong('room_id')
    // The model decides which kind of key the whole list must hold; learned and standard keys
    // can't be mixed.
    if (act_list.some(({ num }) => !(isLearned ? SLOT : STANDARD_KEY).test(num))) wrong('act_list')
    // A learned remote has no brand number. Another one takes the code matched for its type, so
    // matching has to come first.
    const brand_num = isLearned
      ? undefined
      : (controllerOf(hub).codes[type.ir_types] ?? refuse('请先匹配码库'))

    const plan = device(equipment_name, hub.room_name, type.category, functionsOf(act_list), {
      parentId: hub.equipment_id,
      ref_num: hub.ref_num,
      model,
    })
    savedCodeOf(addDevice(call.world, call.home, plan)).brand_num = brand_num
  },
})
