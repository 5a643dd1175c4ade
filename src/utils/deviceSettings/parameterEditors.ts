// What a tap on a parameter row opens, and by which request the chosen value is written.
import type { Equipment, EquipmentAct } from '@/types/records'
import { hasMasterSwitch } from '@/utils/controllerParts'
import { ALARM_PUSH, boundOf, optionLabel, rangeOf, type Bounds } from '@/utils/deviceFunctions'
import { asText, asWholeNumber, clamp } from '@/utils/values'
import {
  isLimitState,
  isLockKey,
  isPanelKey,
  isPanelKind,
  isPhoneReadOnly,
  VALUE_TYPE,
} from './parameterRows'

/** A command to the device, or a stored setting: plain, of the master controller, or of the alarm push. */
export type Write = 'direct' | 'setting' | 'controllerOption' | 'alarmPush'

export interface NumberEntry extends Bounds {
  kind: 'number'
  start: number
  /** The numbers to choose from in a list, in place of a stepper. */
  options?: number[]
}

export type ParameterEditor =
  | NumberEntry
  | { kind: 'sheet'; title?: string; choices: { label: string; value: string }[]; write: Write }
  | { kind: 'single'; value: string }
  | { kind: 'lockKey' | 'keyType' }

const PHONE_SHEET_NUMBERS = 20
const PAD_LIST_NUMBERS = 10

/**
 * An `is_show` entry marks a control as hideable and is no value of it. Left in, it would be
 * offered as a choice and counted where one entry means there is nothing to choose.
 */
const entriesOf = (fn: EquipmentAct) => rangeOf(fn).filter((entry) => entry.name !== 'is_show')

function optionSheet(fn: EquipmentAct, write: Write): ParameterEditor | undefined {
  const choices = entriesOf(fn).map((entry) => ({ label: optionLabel(entry), value: asText(entry.value) }))
  const title = write === 'alarmPush' ? fn.act_name : undefined
  return choices.length > 0 ? { kind: 'sheet', title, choices, write } : undefined
}

const optionWrite = (device: Equipment, fn: EquipmentAct): Write =>
  hasMasterSwitch(device) && fn.act_name !== '显示模式' ? 'controllerOption' : 'direct'

/** With one entry or none there is nothing to choose. */
function withoutChoice(device: Equipment, fn: EquipmentAct): ParameterEditor | undefined {
  // The lock key comes before any look at the entries, so it keeps its own editor even with an
  // empty range.
  if (isLockKey(device, fn)) return { kind: 'lockKey' }
  const [only] = entriesOf(fn)
  return only && { kind: 'single', value: asText(only.value) }
}

/**
 * Needs both bounds in the right order. A value that is no whole number starts at the minimum, and
 * one outside the range at the nearer end: with 0 to 50, a stored 70 starts at 50.
 */
function stepper(fn: EquipmentAct): NumberEntry | undefined {
  const [min, max] = [boundOf(fn, 'min'), boundOf(fn, 'max')]
  if (min === undefined || max === undefined || min > max) return undefined
  return { kind: 'number', min, max, start: clamp(asWholeNumber(fn.value) ?? min, min, max) }
}

/**
 * The factor applies after counting: first 1, count 3 and factor 10 give 10, 20, 30.
 */
const numbersFrom = (first: number, count: number, factor = 1) =>
  Array.from({ length: count }, (_, at) => (first + at) * factor)

function numberSheet(numbers: number[], isStored: boolean): ParameterEditor {
  const choices = numbers.map(String).map((value) => ({ label: value, value }))
  return { kind: 'sheet', choices, write: isStored ? 'setting' : 'direct' }
}

function phoneNumbers(fn: EquipmentAct) {
  const entry = stepper(fn)
  if (!entry) return undefined
  // Both ends count, so 1 to 20 is 20 numbers and still a sheet, while 0 to 20 is 21 and gets the
  // stepper.
  const count = entry.max - entry.min + 1
  if (count > PHONE_SHEET_NUMBERS) return entry
  return numberSheet(numbersFrom(entry.min, count), ['最佳位置', '信道'].includes(fn.act_name))
}

function padNumbers(fn: EquipmentAct) {
  const entry = stepper(fn)
  if (!entry) return undefined
  const factor = fn.act_name === '报警时长' ? 10 : 1
  // With the factor 10, the minimum counts in tens and the maximum in units: 1 and 60 make
  // floor(60 / 10) - 1 + 1 = 6 choices, 10 to 60.
  const count = Math.floor(entry.max / factor) - entry.min + 1
  // A count below 1 can come from the division and would leave an empty list, so the plain stepper
  // takes over.
  if (count > PAD_LIST_NUMBERS || count < 1) return entry
  const options = numbersFrom(entry.min, count, factor)
  if (count < PAD_LIST_NUMBERS) return numberSheet(options, fn.act_name === '最佳位置')
  // Exactly ten numbers end here. The start must be one of the options, so a value between two
  // steps falls back to the first.
  return { ...entry, options, start: options.includes(entry.start) ? entry.start : entry.min * factor }
}

export function phoneEditor(device: Equipment, fn: EquipmentAct): ParameterEditor | undefined {
  if (isPhoneReadOnly(device, fn)) return undefined
  if (isPanelKey(device, fn)) return { kind: 'keyType' }
  // Precedes the test for a single entry, so an alarm push with one option still opens a sheet.
  if (!isPanelKind(device) && fn.act_name === ALARM_PUSH) return optionSheet(fn, 'alarmPush')
  if (entriesOf(fn).length <= 1) return withoutChoice(device, fn)
  switch (fn.value_type) {
    case VALUE_TYPE.option:
      return optionSheet(fn, optionWrite(device, fn))
    case VALUE_TYPE.number:
      return phoneNumbers(fn)
    case VALUE_TYPE.storedOption:
      return optionSheet(fn, 'setting')
    case VALUE_TYPE.alarmPush:
      return optionSheet(fn, 'alarmPush')
    default:
      return undefined
  }
}

export function padEditor(device: Equipment, fn: EquipmentAct): ParameterEditor | undefined {
  if (isLimitState(device, fn)) return undefined
  if (entriesOf(fn).length <= 1) return withoutChoice(device, fn)
  if (fn.value_type === VALUE_TYPE.option) return optionSheet(fn, optionWrite(device, fn))
  if (fn.value_type === VALUE_TYPE.number) return padNumbers(fn)
  // Unlike the phone, the pad treats every remaining value type as a stored setting.
  return fn.act_name === '有无限位' ? undefined : optionSheet(fn, 'setting')
}
