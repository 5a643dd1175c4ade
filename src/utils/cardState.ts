import { reactive, shallowRef, toRaw, type ShallowRef } from 'vue'
import { system } from '@/platform/system'
import type { Equipment, EquipmentAct } from '@/types/records'
import {
  ARMING_UNIT,
  CURTAIN,
  DOUBLE_CURTAIN,
  FRESH_AIR_CONTROLLER,
  FRESH_AIR_UNIT,
  LAMP_WITHOUT_PICTURES,
  MUSIC_PLAYER,
  PLAIN_LAMP,
  PUSH_WINDOW,
} from './categories'
import { hasMasterSwitch } from './controllerParts'
import { ALARM_PUSH, CONTROL, currentOption, findFunction, isSwitchedOn } from './deviceFunctions'
import { deviceTypeCatalog } from './deviceTypeCatalog'
import { onlineMap } from './onlineMap'
import { showsOnlineStates } from './onlineStates'
import { asWholeNumber, sameValue } from './values'

const POSITIONED_CURTAINS = [CURTAIN, DOUBLE_CURTAIN]
const LEFT_THE_NETWORK = 2
/** In percent. A motor may come to rest a little before or after the end. */
const HALF_WAY_BEGINS = 3

// One ref per record: a reactive WeakMap would hold on to every record that was ever looked up in it.
const tellers = new WeakMap<Equipment, ShallowRef<EquipmentAct | undefined>>()

/** The function that last told whether a device is on: of a curtain, its switch or its position. */
function tellerOf(device: Equipment) {
  const teller = tellers.get(toRaw(device)) ?? shallowRef<EquipmentAct>()
  tellers.set(toRaw(device), teller)
  return teller
}

/** The last one that did so by a report, not by a command. */
const reporters = new WeakMap<Equipment, EquipmentAct>()

// A reported value that can't be read changes nothing.
const lastTold = new WeakMap<EquipmentAct, boolean>()
const lastSwitched = new WeakMap<EquipmentAct, boolean>()

/** Whether one switch of a device is on. */
export function switchState(fn: EquipmentAct | undefined) {
  return fn && !currentOption(fn) ? (lastSwitched.get(toRaw(fn)) ?? false) : isSwitchedOn(fn)
}

/** The name of the function that switches the whole device. */
export const switchName = (device: Equipment) => (hasMasterSwitch(device) ? '总开关' : '开关')
const isCurtain = (device: Equipment) => POSITIONED_CURTAINS.includes(device.category_id)
export const isArmingUnit = (device: Equipment) => device.category_id === ARMING_UNIT
export const isInfrared = (device: Equipment) => deviceTypeCatalog.filterInfraredType(device.category_id)
const hasNoSwitch = (device: Equipment) => device.category_id === MUSIC_PLAYER || isInfrared(device)
/** Only the pad says whether a player is on. */
const hasNoState = (device: Equipment) => (system.isPad ? isInfrared(device) : hasNoSwitch(device))

/** The function whose value says on or off when a list is loaded. */
function stateFunction(device: Equipment) {
  if (hasNoState(device)) return undefined
  if (system.isPad) {
    const power = findFunction(device, switchName(device), CONTROL)
    return (isCurtain(device) && currentOption(power) && findFunction(device, '位置')) || power
  }
  if (isArmingUnit(device)) return findFunction(device, ALARM_PUSH, CONTROL)
  return findFunction(device, isCurtain(device) ? '位置' : switchName(device), CONTROL)
}

/** A push window's position is how far it is open; any other cover's, how far it is closed. */
function isOpenAt(device: Equipment, position: number) {
  return device.category_id === PUSH_WINDOW ? position > 0 : position < 100
}

/** Of a device's channels, which share a name, the first decides: the card's key works that one. */
const isFirstOfItsName = (device: Equipment, fn: EquipmentAct) =>
  toRaw(findFunction(device, fn.act_name, fn.is_set)) === toRaw(fn)

/** On or off by one function's value, or nothing when that function doesn't tell. */
function stateToldBy(device: Equipment, fn: EquipmentAct | undefined) {
  if (!fn || hasNoState(device) || !isFirstOfItsName(device, fn)) return undefined
  if (fn.act_name === '位置') {
    const position = asWholeNumber(fn.value)
    return position === undefined ? undefined : isOpenAt(device, position)
  }
  const option = currentOption(fn)
  if (!option) return undefined
  if (device.category_id === MUSIC_PLAYER && fn.act_name === '开关' && option.name === '播放') return true
  if (fn.act_name === switchName(device)) return isSwitchedOn(fn)
  if (fn.act_name === ALARM_PUSH && isArmingUnit(device)) return option.name === '布防'
  return undefined
}

/**
 * The position of a cover that has stopped half-way. Its switch only says which way it was sent. Until a shutter's
 * limits are set, its position says nothing.
 */
function halfWay(device: Equipment) {
  const limits = findFunction(device, '有无限位')
  if (limits && asWholeNumber(limits.value) !== 1) return undefined
  const fn = findFunction(device, '位置', CONTROL)
  const position = asWholeNumber(fn?.value) ?? 0
  return position >= HALF_WAY_BEGINS && position <= 100 - HALF_WAY_BEGINS ? fn : undefined
}

const lastToldBy = (device: Equipment, fn: EquipmentAct | undefined) =>
  stateToldBy(device, fn) ?? (fn && lastTold.get(toRaw(fn)))

function knownState(device: Equipment) {
  // A card without a key still shows whether its unit is armed or its cover open.
  const fn =
    tellerOf(device).value ??
    halfWay(device) ??
    stateFunction(device) ??
    findFunction(device, isArmingUnit(device) ? ALARM_PUSH : '位置', CONTROL)
  const told = lastToldBy(device, fn)
  // Of a curtain whose position isn't known, the switch still tells which way it was sent.
  return (
    told ?? (fn && isCurtain(device) ? stateToldBy(device, findFunction(device, '开关', CONTROL)) : undefined)
  )
}

/** The category whose pictures a device shows: one lamp has none, and one controller is really a fresh-air unit. */
export function pictureCategory(device: Equipment) {
  if (device.category_id === LAMP_WITHOUT_PICTURES) return PLAIN_LAMP
  const isUnit = device.category_id === FRESH_AIR_CONTROLLER && device.model === 'rurizuvaravoziv'
  return isUnit ? FRESH_AIR_UNIT : device.category_id
}

/** A device's picture that shows no state. A kind that has none gets a general one, so that no card is blank. */
export const restingPicture = (device: Equipment) =>
  deviceTypeCatalog.setDeviceNewImg(pictureCategory(device)) || '/static/newDeviceImgs/anyDevice-img.png'

/** What a card, a tile and the pop-up above it show of a device. Every field is reactive. */
export function cardState(device: Equipment) {
  return {
    /** On, armed or open. */
    get status(): boolean {
      return knownState(device) ?? false
    },
    /** False for what is neither on nor off, such as a lock or a door contact: its card must show neither. */
    get hasState() {
      return (stateFunction(device) ?? knownState(device)) !== undefined
    },
    get haveSwitch() {
      return !hasNoSwitch(device) && stateFunction(device) !== undefined
    },
    /** True while the device is in the network. */
    get offGrid() {
      return !sameValue(device.status, LEFT_THE_NETWORK)
    },
    get isOnline() {
      return !showsOnlineStates() || onlineMap.isOnline(device.ref_num)
    },
    /** The phone's picture, or the prefix of the pad's; empty when there is none. */
    get img() {
      const category = pictureCategory(device)
      return system.isPad
        ? deviceTypeCatalog.setPadDeviceImg(category)
        : deviceTypeCatalog.setHomeDeviceImg(category)
    },
  }
}

/**
 * The one way a value gets into a record: its device has reported or accepted it, or it was read. Returns whether it
 * tells if the device is on. What is read doesn't, and a command that gives way to it no longer does.
 */
export function takeValue(
  device: Equipment,
  fn: EquipmentAct,
  value: string,
  source: 'report' | 'command' | 'reading' = 'report',
) {
  const [bare, bareFn] = [toRaw(device), toRaw(fn)]
  const before = lastToldBy(bare, bareFn)
  if (before !== undefined) lastTold.set(bareFn, before)
  lastSwitched.set(bareFn, switchState(bareFn))
  fn.value = value

  const teller = tellerOf(bare)
  if (source === 'reading') {
    if (toRaw(teller.value) === bareFn) teller.value = reporters.get(bare)
    return false
  }
  const tells = bareFn.is_set === CONTROL && stateToldBy(bare, bareFn) !== undefined
  if (tells) teller.value = reactive(bareFn)
  if (tells && source === 'report') reporters.set(bare, teller.value!)
  return tells
}
