// Which controls the phone card offers for a device, and how each reads its function's value.
import type { Equipment, EquipmentAct } from '@/types/records'
import { isArmingUnit, isInfrared } from '@/utils/cardState'
import { SIREN } from '@/utils/categories'
import {
  ALARM_PUSH,
  boundOf,
  CONTROL,
  findFunction,
  optionLabel,
  optionNamed,
  optionsOf,
} from '@/utils/deviceFunctions'
import { entryFor } from '@/utils/deviceTypeCatalog'
import { NO_READING, withDecimals } from '@/utils/readings'
import { ScreenType, type ByScreenType } from '@/utils/screenTypes'
import { asNumber, asText, asWholeNumber, clamp, sameValue } from '@/utils/values'

/**
 * A key without `fn` keeps its place and label although the device lacks that function.
 */
export type CardStrip =
  | { kind: 'slider' | 'temperature' | 'wind'; fn: EquipmentAct }
  | { kind: 'music'; play: EquipmentAct; track?: EquipmentAct }
  | { kind: 'readings'; readings: EquipmentAct[] }
  | { kind: 'keys'; keys: { label: string; fn?: EquipmentAct }[] }

interface CardControls {
  hasSwitch: boolean
  /** The switch is the card's whole control. */
  isOnlySwitch: boolean
  /**
   * Can be undefined while `hasSwitch` is true, because a siren's rule sets that flag without
   * looking for a function.
   */
  switchFunction?: EquipmentAct
  strip?: CardStrip
}

type Find = (name: string) => EquipmentAct | undefined
/**
 * Returns only what differs from the defaults that `cardControls` works out.
 */
type Rule = (find: Find, device: Equipment) => Partial<CardControls>

const strip =
  (kind: 'slider' | 'temperature' | 'wind', name: string): Rule =>
  (find) => {
    const fn = find(name)
    return { strip: fn && { kind, fn } }
  }

/**
 * The first function decides: without it there is no strip, while a missing second one is just
 * left out. A thermometer with 室温 but no 湿度 shows one reading.
 */
const readings =
  (first: string, second: string): Rule =>
  (find) => ({
    strip: find(first) && { kind: 'readings', readings: [first, second].flatMap((name) => find(name) ?? []) },
  })

/**
 * Each label is looked up with 开关 appended, so 驻留 finds 驻留开关. One function found is enough to show
 * all the keys.
 */
const keys =
  (...labels: string[]): Rule =>
  (find) => {
    const keys = labels.map((label) => ({ label, fn: find(`${label}开关`) }))
    return { strip: keys.some(({ fn }) => fn) ? { kind: 'keys', keys } : undefined }
  }

/**
 * 开关 becomes the strip's play control here, so the separate switch is turned off.
 */
const music: Rule = (find) => {
  const play = find('开关')
  return { hasSwitch: false, strip: play && { kind: 'music', play, track: find('切换') } }
}

/**
 * A master switch takes over the whole card. Without one, the three parts get a key each and the
 * switch defaults stay as they were.
 */
const threeInOne: Rule = (find, device) => {
  const master = find('总开关')
  if (!master) return keys('空调', '地暖', '新风')(find, device)
  return { hasSwitch: true, isOnlySwitch: true, switchFunction: master }
}

const securitySensor: Rule = (_, device) =>
  device.category_id === SIREN ? { hasSwitch: true, isOnlySwitch: true } : {}

const temperature = strip('temperature', '温度')
const brightness = strip('slider', '亮度')
const position = strip('slider', '位置')

const RULES: ByScreenType<Rule> = {
  [ScreenType.airConditioner]: temperature,
  [ScreenType.floorHeating]: temperature,
  [ScreenType.freshAir]: strip('wind', '风速'),
  [ScreenType.lamp]: brightness,
  [ScreenType.rgbwLamp]: brightness,
  [ScreenType.curtain]: position,
  [ScreenType.pushWindow]: position,
  [ScreenType.rollerShutter]: position,
  [ScreenType.slatCurtain]: position,
  [ScreenType.dreamsCurtain]: position,
  [ScreenType.securitySensor]: securitySensor,
  [ScreenType.thermometer]: readings('室温', '湿度'),
  [ScreenType.airBox]: readings('甲醛', 'CO2'),
  [ScreenType.musicPlayer]: music,
  [ScreenType.fallRadar]: keys('驻留', '跌倒'),
  [ScreenType.threeInOneController]: threeInOne,
  // Hides the switch even when the device has a 开关 function.
  [ScreenType.presenceRadar]: () => ({ hasSwitch: false }),
  [ScreenType.freshAirController]: () => ({ isOnlySwitch: true }),
}

export function cardControls(device: Equipment): CardControls {
  const count = device.equipment_act.length
  // Tested before any lookup, so no rule can give such a device a switch or a strip.
  if (count === 0 || isInfrared(device)) return { hasSwitch: false, isOnlySwitch: false }

  const find: Find = (name) => findFunction(device, name, CONTROL)
  const power = find('开关')
  // A device whose single function is 开关 returns here, and the rule of its screen type is not
  // applied.
  if (power && count === 1) return { hasSwitch: true, isOnlySwitch: true, switchFunction: power }

  // 开关 wins if present; only an arming unit without it falls back to `ALARM_PUSH`.
  const switchFunction = power ?? (isArmingUnit(device) ? find(ALARM_PUSH) : undefined)
  const rule = entryFor(RULES, device.category_id)
  // The rule is spread last, so any property it returns replaces the default above, even with
  // undefined.
  return {
    hasSwitch: switchFunction !== undefined,
    isOnlySwitch: isArmingUnit(device),
    switchFunction,
    ...rule?.(find, device),
  }
}

/**
 * Keyed by `act_name`. A function that isn't listed, such as CO2, shows its value unrounded and
 * without a unit.
 */
const READINGS: Record<string, { decimals?: number; unit?: string }> = {
  室温: { decimals: 1, unit: '℃' },
  湿度: { decimals: 1, unit: '%' },
  甲醛: { decimals: 2 },
}

/** A measured value with its unit, by default as exact as the card shows it. */
export function readingText(fn: EquipmentAct, decimals = READINGS[fn.act_name]?.decimals) {
  const text = decimals === undefined ? fn.value || NO_READING : withDecimals(fn.value, decimals)
  return text + (READINGS[fn.act_name]?.unit ?? '')
}

const limitsOf = (fn: EquipmentAct) => ({ min: boundOf(fn, 'min') ?? 0, max: boundOf(fn, 'max') ?? 100 })

/** The value and bounds of a brightness or position slider. */
export function levelOf(fn: EquipmentAct, value: string) {
  // The function's own bounds count only for value type 1; any other type runs from 0 to 100.
  const { min, max } = fn.value_type === 1 ? limitsOf(fn) : { min: 0, max: 100 }
  // For other types, a value equal to the stored one isn't read as a level, and the slider rests
  // at its minimum. With 3 stored, 3 gives level 0 but 40 gives 40.
  const isReadable = fn.value_type === 1 || value !== fn.value
  return { min, max, level: clamp((isReadable ? asWholeNumber(value) : undefined) ?? min, min, max) }
}

/** What a stepper shows, and what its two keys send; a key at the end of the range sends nothing. */
export interface Steps {
  text: string
  down?: string
  up?: string
}

/**
 * In a range of 16 to 30, a value of 26.5 is shown as it is, and the keys send 25 and 27. A value
 * of 35 is shown as 30, with 29 below and no key up.
 */
export function temperatureSteps(fn: EquipmentAct, value: string): Steps {
  const { min, max } = limitsOf(fn)
  const degrees = asNumber(value)
  if (degrees === undefined) return { text: '℃' }
  const shown = clamp(degrees, min, max)
  const whole = Math.trunc(shown)
  return {
    text: `${shown}℃`,
    down: whole > min ? String(whole - 1) : undefined,
    up: whole < max ? String(whole + 1) : undefined,
  }
}

export function windSteps(fn: EquipmentAct, value: string): Steps {
  const speeds = optionsOf(fn)
  const found = speeds.findIndex((speed) => sameValue(speed.value, value))
  // A value that matches no speed counts as the first one, so the text shows that speed and the
  // upper key sends the second.
  const index = Math.max(found, 0)
  const valueAt = (place: number) => asText(speeds[place]?.value) || undefined
  return { text: optionLabel(speeds[index]), down: valueAt(index - 1), up: valueAt(index + 1) }
}

/** Players name their entries in two ways. */
const MUSIC_KEYS = { 播放: '开', 暂停: '关', 上一首: '上一曲', 下一首: '下一曲' }

/** The name under which this player's function knows a key. */
export const musicOption = (fn: EquipmentAct | undefined, key: keyof typeof MUSIC_KEYS) =>
  optionNamed(fn, key) ? key : MUSIC_KEYS[key]
