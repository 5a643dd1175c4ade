// Making devices, and what they do with commands.
import type { Equipment, EquipmentAct, Id, ValueRangeEntry } from '../../src/types/records'
import { categoryName } from './categories'
import type { DevicePlan } from './devicePlan'
import { recordValue } from './histories'
import { MALFORMED, refuse } from './refusal'
import { removeWhere, type Device, type Home } from './state'
import type { World } from './world'

export const LEFT_NETWORK = 2
/** The `classif` of the home's own gateway. */
export const GATEWAY_CLASS = 1

export const groupAddress = (id: Id) => `${(+id >> 11) & 31}/${(+id >> 8) & 7}/${+id & 255}`

export function deviceNamed(home: Home, name: string) {
  const device = home.devices.find(({ equipment_name }) => equipment_name === name)
  if (!device) throw new Error(`${home.home_name} has no device ${name}`)
  return device
}

export function roomNamed(home: Home, name: string) {
  const room = home.rooms.find(({ room_name }) => room_name === name)
  if (!room) throw new Error(`${home.home_name} has no room ${name}`)
  return room
}

/** By its `act_name`, or else by its label, which tells a device's several "开关" apart. */
export function functionNamed(device: Equipment, name: string) {
  const fn =
    device.equipment_act.find(({ act_name }) => act_name === name) ??
    device.equipment_act.find(({ show_name }) => show_name === name)
  if (!fn) throw new Error(`${device.equipment_name} has no function ${name}`)
  return fn
}

export function rangeOf({ value_range }: Pick<EquipmentAct, 'value_range'>): ValueRangeEntry[] {
  try {
    const range: unknown = typeof value_range === 'string' ? JSON.parse(value_range) : value_range
    return Array.isArray(range) ? range : []
  } catch {
    return []
  }
}

/** The name of the option that the function's value, or the given one, stands for. */
export const optionName = (fn: EquipmentAct, value = fn.value) =>
  rangeOf(fn).find((entry) => entry.name !== 'is_show' && String(entry.value) === value)?.name

/** Builds a device from its plan and puts it into the home. An empty room name leaves it without a room. */
export function addDevice(world: World, home: Home, plan: DevicePlan) {
  const {
    functions,
    parent,
    members = [],
    online = true,
    virtual,
    panel,
    unlisted,
    onCommand,
    ...rest
  } = plan
  const { parentId = parent === undefined ? undefined : deviceNamed(home, parent).equipment_id, ...fields } =
    rest
  const equipment_id = world.nextId()
  const device: Device = {
    equipment_id,
    category_name: categoryName(plan.category_id),
    classif: panel ? 2 : 3,
    ref_num: `00124B${equipment_id.toString(16).toUpperCase().padStart(10, '0')}`,
    gateway_id: home.gateway.gateway_id,
    room_id: plan.room_name === '' ? 0 : roomNamed(home, plan.room_name).room_id,
    vendor: 'simulator',
    model: `sim${plan.category_id}`,
    types: 1,
    status: 1,
    equipment_show: 1,
    equipment_groups: members.map((name) => deviceNamed(home, name).equipment_id),
    upgrade: 100,
    equipment_act: functions.map((fn, at) => {
      const equipment_act_id = world.nextId()
      return {
        equipment_act_id,
        num: String(at + 1),
        state_num: home.kind === 'knx' ? groupAddress(equipment_act_id) : '',
        show_name: fn.act_name,
        is_set: 1,
        value_type: 2,
        value_range: '[]',
        act_type: 0,
        now_type: 0,
        subid: 0,
        ...structuredClone(fn),
      }
    }),
    ...fields,
    traits: { online, parentId, virtual: virtual ?? members.length > 0, panel, unlisted, onCommand },
  }
  home.devices.push(device)
  return device
}

/** The plan of another device of the same make. */
export function planOf(world: World, device: Device): DevicePlan {
  const { equipment_name, room_name, category_id, category_name, classif, vendor, model, types } = device
  const { panel, unlisted, onCommand } = device.traits
  const functions = device.equipment_act.map((fn) => ({ ...fn, equipment_act_id: world.nextId() }))
  const make = { category_id, category_name, classif, vendor, model, types, panel, unlisted, onCommand }
  return { equipment_name, room_name, functions, ...make }
}

/** Takes a device out of the home, with its sub-devices and its place in groups. */
export function removeDevice(home: Home, { equipment_id }: Device) {
  for (const child of home.devices.filter(({ traits }) => traits.parentId === equipment_id)) {
    removeDevice(home, child)
  }
  removeWhere(home.devices, (device) => device.equipment_id === equipment_id)
  for (const group of home.devices) removeWhere(group.equipment_groups, (id) => id === equipment_id)
}

export const onWire = (device: Device) => ({ ...device, traits: undefined }) as Equipment

/** Gives a function a value, or the option of that name, and sends the frame that reports it. */
export function report(
  world: World,
  home: Home,
  device: Device,
  which: string | EquipmentAct,
  value: string | number,
) {
  const fn = typeof which === 'string' ? functionNamed(device, which) : which
  const before = fn.value
  fn.value = String(rangeOf(fn).find(({ name }) => name === value)?.value ?? value)
  recordValue(fn)

  const topic = { number: device.ref_num, num: fn.num }
  const payload = { value: fn.value }
  if (fn.is_set === 2 && !isEngineerData(fn))
    world.push(home, 'push_value', { ...topic, info_id: device.equipment_id }, payload)
  else if (home.kind === 'knx' || fn.state_num !== '')
    world.push(home, 'push_knx_value', { ...topic, num: fn.state_num }, payload)
  else world.push(home, 'push_equipment', topic, payload)
  if (fn.value !== before) world.onChange?.(home, fn, before)
}

/** The five-constant system's parameters, which are set and reported like controls. */
export const isEngineerData = (fn: EquipmentAct) => fn.act_type === 4

export const isReachable = (device: Device) =>
  device.traits.online && device.status !== LEFT_NETWORK && device.ref_num !== ''

export function checkValue(fn: Pick<EquipmentAct, 'act_name' | 'value_type' | 'value_range'>, value: string) {
  const range = rangeOf(fn).filter(({ name }) => name !== 'is_show')
  if (fn.value_type === 2 || range.length === 0 || range.some((entry) => String(entry.value) === value))
    return

  const bound = (name: string) => Number(range.find((entry) => entry.name === name)?.value)
  const isNumber = /^-?\d+(\.\d+)?$/.test(value)
  if (isNumber && Number(value) >= bound('min') && Number(value) <= bound('max')) return
  refuse(`${fn.act_name}不接受值 "${value}"`, MALFORMED)
}

/** Lets a device act on a command; a group hands it on to its members. */
export function carryOut(world: World, home: Home, device: Device, fn: EquipmentAct, value: string) {
  const accept = () => report(world, home, device, fn, value)
  const { onCommand = accept } = device.traits
  onCommand({
    world,
    home,
    device,
    fn,
    value,
    accept,
    report: (...what) => report(world, home, device, ...what),
  })

  for (const member of home.devices.filter(({ equipment_id }) =>
    device.equipment_groups.includes(equipment_id),
  )) {
    const same = member.equipment_act.find(({ act_name }) => act_name === fn.act_name)
    if (same && isReachable(member) && member.equipment_groups.length === 0) {
      carryOut(world, home, member, same, value)
    }
  }
}
