// The builders with which the files of `devices/` describe their devices.
import type { Equipment, EquipmentAct, Id, ValueRangeEntry } from '../../src/types/records'
import type { HomeKind } from '../homes'
import type { Device, Home } from './state'
import type { World } from './world'

export interface Command {
  world: World
  home: Home
  device: Device
  fn: EquipmentAct
  value: string
  /** What a device without behaviour does: takes the value and reports it. */
  accept(): void
  /** Gives a function of this device a value, or the option of that name, and sends its frame. */
  report(fn: string | EquipmentAct, value: string | number): void
}

export interface Traits {
  online: boolean
  /** The `equipment_id` of the hub or host that this device is attached to. */
  parentId?: Id
  /** Made from a panel's key or from other devices; has no hardware of its own. */
  virtual?: boolean
  /** Listed with the wall panels. */
  panel?: boolean
  /** Left out of the home's device list, as most panels and gateways are. */
  unlisted?: boolean
  /** Takes the place of `accept`, and may `refuse`. */
  onCommand?(command: Command): void
}

export type FunctionPlan = Partial<EquipmentAct> & Pick<EquipmentAct, 'act_name' | 'value'>

export interface DevicePlan extends Partial<Omit<Equipment, 'equipment_act'>>, Partial<Traits> {
  equipment_name: string
  room_name: string
  category_id: number
  functions: FunctionPlan[]
  /** The name of the hub or host; it must come earlier in the list. */
  parent?: string
  /** The names of a group's members; they must come earlier in the list. */
  members?: string[]
}

export interface Family extends Partial<Record<HomeKind, DevicePlan[]>> {
  /** Runs for each of the two homes once all devices exist. */
  setUp?(home: Home, world: World): void
}

export const defineFamily = (family: Family) => family

export const device = (
  equipment_name: string,
  room_name: string,
  category_id: number,
  functions: FunctionPlan[],
  more: Partial<DevicePlan> = {},
): DevicePlan => ({ equipment_name, room_name, category_id, functions, ...more })

type More = Partial<EquipmentAct>

const rangeText = (values: Record<string, string | number>) =>
  JSON.stringify(
    Object.entries(values).map(([name, value]): ValueRangeEntry => ({
      name,
      value: String(value),
      show_name: name,
    })),
  )

/** One of several options: names counted from 0, or names with their values. `current` is a name. */
export function choice(
  act_name: string,
  options: string[] | Record<string, string | number>,
  current?: string,
  more?: More,
): FunctionPlan {
  const values = Array.isArray(options) ? Object.fromEntries(options.map((name, at) => [name, at])) : options
  const value = current === undefined ? Object.values(values)[0] : values[current]
  if (value === undefined) throw new Error(`${act_name} has no option ${current}`)
  return { act_name, value: String(value), value_type: 0, value_range: rangeText(values), ...more }
}

export const toggle = (act_name: string, isOn = false, more?: More) =>
  choice(act_name, { 开: 1, 关: 0 }, isOn ? '开' : '关', more)

export const power = (isOn = false, more?: More) => toggle('开关', isOn, more)

export const level = (
  act_name: string,
  min: number,
  max: number,
  value: number,
  more?: More,
): FunctionPlan => ({
  act_name,
  value: String(value),
  value_type: 1,
  value_range: rangeText({ min, max }),
  ...more,
})

export const raw = (act_name: string, value = '', more?: More): FunctionPlan => ({ act_name, value, ...more })

/** The same function as a setting (`is_set` 2). */
export const setting = (fn: FunctionPlan): FunctionPlan => ({ ...fn, is_set: 2 })
