// Readers of a device's functions and their ranges. What can't be read is no value, never a crash.
import { toRaw } from 'vue'
import type { Equipment, EquipmentAct, ValueRangeEntry } from '@/types/records'
import { asRecords, asText, asWholeNumber, parseJson, sameValue } from './values'

/** The values of `is_set`. */
export const CONTROL = 1
export const SETTING = 2

/** The function by which a device is told to push its alarms. */
export const ALARM_PUSH = '告警推送'

export interface Bounds {
  min: number
  max: number
}

/** Functions, scene items and alarms all carry a range and a value. */
type Ranged = { value_range?: unknown; value?: unknown } | undefined

const NO_OPTIONS = ['min', 'max', 'is_show']

const isNamed = (name: string, isSet?: number) => (fn: EquipmentAct) =>
  fn.act_name === name && (isSet === undefined || fn.is_set === isSet)

/** The first function of that name; with `isSet`, only among the controls or the settings. */
export function findFunction(device: Equipment, name: string, isSet?: number) {
  const functions = device.equipment_act
  // Searched in the bare list: names never change, and watching them all makes every card slow to draw.
  const index = toRaw(functions).findIndex(isNamed(name, isSet))
  return index < 0 ? undefined : functions[index]
}

export function findFunctions(device: Equipment, name: string, isSet?: number) {
  return device.equipment_act.filter(isNamed(name, isSet))
}

/** The last function that bears one of these names, for screens where a later record replaces an earlier one. */
export function lastFunction(device: Equipment, names: string | readonly string[], isSet?: number) {
  return device.equipment_act.filter((fn) => [names].flat().some((name) => isNamed(name, isSet)(fn))).pop()
}

/** Whether two records of one device mean the same function. */
export const isSameFunction = (one: EquipmentAct, other: EquipmentAct) =>
  one.act_name === other.act_name && one.is_set === other.is_set && sameValue(one.num, other.num)

export const controlsOf = (device: Equipment) => device.equipment_act.filter((fn) => fn.is_set === CONTROL)

/** A home has few different ranges, and one frame may ask about them for hundreds of devices. */
const rangesByText = new Map<string, readonly ValueRangeEntry[]>()

/**
 * All entries of a range, from its JSON text or from the list itself. They are the same objects each time, so that
 * the current option is one of the options.
 */
export function rangeOf(fn: Ranged): readonly ValueRangeEntry[] {
  const range = fn?.value_range
  if (typeof range !== 'string') return asRecords(range) as ValueRangeEntry[]
  const known = rangesByText.get(range)
  if (known) return known
  const entries = (asRecords(parseJson(range)) as ValueRangeEntry[]).map((entry) => Object.freeze(entry))
  rangesByText.set(range, entries)
  return entries
}

/** The entries that a person can choose: the range without its bounds and marks. */
export const optionsOf = (fn: Ranged) => rangeOf(fn).filter((entry) => !NO_OPTIONS.includes(entry.name))

export const optionNamed = (fn: Ranged, name: string) => rangeOf(fn).find((entry) => entry.name === name)

/** The option that the function's value, or the given one, stands for. */
export function currentOption(fn: Ranged, value = fn?.value) {
  return optionsOf(fn).find((entry) => sameValue(entry.value, value))
}

/** For screens on which a value that is no option counts as the first one. */
export const optionOrFirst = (fn: Ranged) => currentOption(fn) ?? optionsOf(fn)[0]

export const optionLabel = (entry: ValueRangeEntry | undefined) =>
  asText(entry?.show_name) || asText(entry?.name)

export const isSwitchedOn = (fn: Ranged) => currentOption(fn)?.name === '开'

/** Whether the user has hidden the function in the device's settings. */
export const isHidden = (fn: Ranged) => asWholeNumber(optionNamed(fn, 'is_show')?.value) === 1

/** One bound as a whole number, whatever the other is. */
export const boundOf = (fn: Ranged, which: keyof Bounds) => asWholeNumber(optionNamed(fn, which)?.value)

/** Both bounds, or nothing when they are missing, equal or reversed: what it gives can be divided by. */
export function boundsOf(fn: Ranged): Bounds | undefined {
  const min = boundOf(fn, 'min')
  const max = boundOf(fn, 'max')
  return min !== undefined && max !== undefined && min < max ? { min, max } : undefined
}
