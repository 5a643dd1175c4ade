// Which of a device's functions its settings list, and what each row says.
import type { Equipment, EquipmentAct } from '@/types/records'
import { alarmFilter } from '@/utils/alarms'
import {
  DOOR_LOCK,
  FALL_RADAR,
  PRESENCE_RADAR,
  PUSH_WINDOW,
  RIPPLE_PANEL,
  ROLLER_SHUTTER,
  THREE_IN_ONE_PANEL,
  WIFI_TEMPERATURE_PANEL,
} from '@/utils/categories'
import {
  ALARM_PUSH,
  controlsOf,
  currentOption,
  optionLabel,
  optionNamed,
  optionsOf,
  SETTING,
} from '@/utils/deviceFunctions'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { isLockKeyOn, LOCK_KEY_FUNCTION } from '@/utils/lockKey'
import { asText, asWholeNumber, sameValue } from '@/utils/values'

export const VALUE_TYPE = { option: 0, number: 1, text: 2, storedOption: 3, unlisted: 6, alarmPush: 7 }
export const PLAIN_KEY = 1
export const SCENE_KEY = 2
export const KEY_TYPES = [
  { value: PLAIN_KEY, label: '普通开关' },
  { value: SCENE_KEY, label: '场景开关' },
]

/** The radars and the temperature controller have screens of their own for their settings. */
const WITH_OWN_SETTINGS = [FALL_RADAR, THREE_IN_ONE_PANEL, PRESENCE_RADAR]

export const padListsFunctions = (device: Equipment) => !WITH_OWN_SETTINGS.includes(device.category_id)

export const phoneListsFunctions = (device: Equipment) =>
  padListsFunctions(device) && device.category_id !== RIPPLE_PANEL

export const isKeySetting = (fn: EquipmentAct) => asWholeNumber(fn.act_type) === 3

export const hasSettings = (device: Equipment) =>
  device.equipment_act.some((fn) => fn.is_set === SETTING || isKeySetting(fn))

/** The controls that can be hidden from the scene editors. */
export const hideableFunctions = (device: Equipment) =>
  controlsOf(device).filter((fn) => optionNamed(fn, 'is_show'))

export const isLockKey = (device: Equipment, fn: EquipmentAct) =>
  device.category_id === DOOR_LOCK && fn.act_name === LOCK_KEY_FUNCTION

/** The motor finds out by itself whether it has limits. */
export const isLimitState = (device: Equipment, fn: EquipmentAct) =>
  device.category_id === ROLLER_SHUTTER && fn.act_name === '有无限位'

export const isPanelKind = (device: Equipment) => deviceTypeCatalog.equipmentType(device.category_id) === 1

/** A row of a panel that stands for a key's type, not for a value. The radio channel never does. */
export const isPanelKey = (device: Equipment, fn: EquipmentAct) =>
  isPanelKind(device) &&
  isKeySetting(fn) &&
  device.category_id !== WIFI_TEMPERATURE_PANEL &&
  fn.act_name !== '信道'

export const keyTypeText = (fn: EquipmentAct) => (sameValue(fn.now_type, PLAIN_KEY) ? '普通开关' : '场景开关')

function withoutUnusedTravel(device: Equipment, rows: EquipmentAct[]) {
  const travel = rows.find((fn) => fn.act_name === '有无行程')
  const hasNoTravel = device.category_id === PUSH_WINDOW && asWholeNumber(travel?.value) === 0
  return hasNoTravel ? rows.filter((fn) => fn.act_name !== '行程长度') : rows
}

export function phoneParameters(device: Equipment) {
  const isListed = (fn: EquipmentAct) =>
    (fn.is_set === SETTING && fn.value_type !== VALUE_TYPE.unlisted) || isKeySetting(fn)
  return phoneListsFunctions(device) ? withoutUnusedTravel(device, device.equipment_act.filter(isListed)) : []
}

export function padParameters(device: Equipment) {
  const settings = device.equipment_act.filter((fn) => fn.is_set === SETTING)
  return padListsFunctions(device) ? withoutUnusedTravel(device, settings) : []
}

export function padParameterText(device: Equipment, fn: EquipmentAct) {
  if (isLockKey(device, fn)) return isLockKeyOn(fn.value) ? '开' : '关'
  if (fn.value_type === VALUE_TYPE.number) return fn.value || asText(optionNamed(fn, 'min')?.value)
  return optionLabel(currentOption(fn))
}

export function phoneParameterText(device: Equipment, fn: EquipmentAct) {
  if (isPanelKey(device, fn)) return keyTypeText(fn)
  if (device.category_id === WIFI_TEMPERATURE_PANEL && fn.act_name !== '信道') {
    return fn.value === '' || asWholeNumber(fn.value) === 0 ? '隐藏' : '显示'
  }
  // The device may push its alarms, but this phone doesn't show them. Every option but 1 silences them.
  if (fn.act_name === ALARM_PUSH && !alarmFilter.allows(device.equipment_id)) {
    return optionLabel(optionsOf(fn).find(({ value }) => asWholeNumber(value) !== 1)) || '关'
  }
  return fn.value_type === VALUE_TYPE.text && !isLockKey(device, fn) ? fn.value : padParameterText(device, fn)
}

export const isPhoneReadOnly = (device: Equipment, fn: EquipmentAct) =>
  fn.value_type === VALUE_TYPE.text || isLimitState(device, fn)
