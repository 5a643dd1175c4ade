// Which function records of a wall panel are its keys, and what can be made of them.
import type { Equipment, EquipmentAct } from '@/types/records'
import { TEMPERATURE_CONTROLLER, THREE_IN_ONE_PANEL, WIFI_TEMPERATURE_PANEL } from '@/utils/categories'
import { SETTING } from '@/utils/deviceFunctions'
import { isKeySetting, PLAIN_KEY, SCENE_KEY } from '@/utils/deviceSettings/parameterRows'
import { asWholeNumber, sameValue } from '@/utils/values'
import { isAndroidPanel } from './panelKinds'

const AIR_KEY = 1
const HEATING_KEY = 7
const FRESH_AIR_KEY = 9
const ANDROID_MUSIC_KEY = 7
const TYPE_WITHOUT_VIRTUAL_DEVICES = 10

/** On a Wi-Fi temperature panel, the number of the setting that shows or hides each key. */
const SHOWN_BY: Record<number, number> = { [AIR_KEY]: 1, [HEATING_KEY]: 2, [FRESH_AIR_KEY]: 3 }
const FRESH_AIR_KIND_SETTING = 4

export const FRESH_AIR_TYPES = ['标准', 'QV-520N']
const FRESH_AIR_MODELS = ['cloudnewfloodmp', 'rurizuvaravoziv']

export const numberOf = (fn: Pick<EquipmentAct, 'num'>) => asWholeNumber(fn.num) ?? NaN

export const isPlainKey = (key: EquipmentAct) => sameValue(key.now_type, PLAIN_KEY)

const isKey = (fn: EquipmentAct) =>
  (isPlainKey(fn) || sameValue(fn.now_type, SCENE_KEY)) && /开关|场景/.test(fn.act_name)

export const settingNumbered = (panel: Equipment, number: number | undefined) =>
  panel.equipment_act.find((fn) => fn.is_set === SETTING && numberOf(fn) === number)

const isSetToZero = (panel: Equipment, number: number | undefined) =>
  asWholeNumber(settingNumbered(panel, number)?.value) === 0

const isTurnedAway = (panel: Equipment, key: EquipmentAct) =>
  panel.category_id === WIFI_TEMPERATURE_PANEL && isSetToZero(panel, SHOWN_BY[numberOf(key)])

/** The keys that get a row, in the record's order. */
export const shownKeys = (panel: Equipment, among: readonly EquipmentAct[] = panel.equipment_act) =>
  among.filter((fn) => isKey(fn) && !isTurnedAway(panel, fn))

export function offersVirtualDevice(panel: Equipment, key: EquipmentAct) {
  if (!sameValue(key.act_type, 1) && !isKeySetting(key)) return false
  if (sameValue(panel.types, TYPE_WITHOUT_VIRTUAL_DEVICES)) return false
  if (!sameValue(key.subid, 0) || !isPlainKey(key)) return false
  return isAndroidPanel(panel) ? numberOf(key) < 8 : key.act_name.includes('开关') || isKeySetting(key)
}

export const asksFreshAirType = (panel: Equipment, key: EquipmentAct) =>
  panel.category_id === TEMPERATURE_CONTROLLER && numberOf(key) === FRESH_AIR_KEY

interface ModelChoices {
  /** An index of `FRESH_AIR_TYPES`. */
  freshTypeIndex: number
  /** A Wi-Fi temperature panel's own setting chooses between its two fresh-air models. */
  heedsFreshAirSetting: boolean
}

/** The model of the device that the server makes of a key; empty for a key that has none. */
export function virtualModel(panel: Equipment, key: EquipmentAct, choices: ModelChoices) {
  const number = numberOf(key)
  const byKey = (...models: (string | undefined)[]) =>
    models[[AIR_KEY, HEATING_KEY, FRESH_AIR_KEY].indexOf(number)] ?? ''

  if (isAndroidPanel(panel)) {
    if (number < 4) return 'androidlight'
    return number === ANDROID_MUSIC_KEY ? 'android4music' : ''
  }
  switch (panel.category_id) {
    case WIFI_TEMPERATURE_PANEL: {
      const isOtherKind = choices.heedsFreshAirSetting && isSetToZero(panel, FRESH_AIR_KIND_SETTING)
      return byKey('cloudaircondition', 'cloudfloorheating', isOtherKind ? 'cloudnewflood1' : 'cloudnewflood')
    }
    case THREE_IN_ONE_PANEL:
      return byKey('cloudairconditionmp', 'cloudfloorheatingmp', 'cloudnewfloodmp')
    case TEMPERATURE_CONTROLLER:
      return byKey('cloudairconditionxn', 'cloudfloorheatingmp', FRESH_AIR_MODELS[choices.freshTypeIndex])
    default:
      return 'cloudlight'
  }
}

/** Panels store names without any white space. */
export const withoutBlanks = (name: string) => name.replace(/\s/g, '')
