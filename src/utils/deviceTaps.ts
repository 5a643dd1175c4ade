// What a tap on a device's card, or on its switch, means. The phone and the pad agree on these rules.
import type { Equipment, EquipmentAct } from '@/types/records'
import { ask, type AskOptions } from './ask'
import { cardState, isArmingUnit, switchName } from './cardState'
import { cloudApi } from './cloudApi'
import { chooseOption, type CommandOptions } from './deviceCommand'
import { ALARM_PUSH, CONTROL, controlsOf, findFunction, optionNamed } from './deviceFunctions'
import { deviceTypeCatalog } from './deviceTypeCatalog'
import { ScreenType } from './screenTypes'

export const OFF_GRID = '设备已离网，请重新入网该设备!'

/** The card's switch is all there is to such a device, so it needs no control screen. */
export function isMereSwitch(device: Equipment) {
  const controls = controlsOf(device)
  const isSensor = deviceTypeCatalog.deviceType(device.category_id) === ScreenType.securitySensor
  return controls.length === 1 && controls[0]?.act_name === '开关' && !isSensor
}

/** What a card says in place of on or off when the device can't be reached; empty when it can. */
export function troubleOf(device: Equipment) {
  const { offGrid, isOnline } = cardState(device)
  if (!offGrid) return '设备离网'
  return isOnline ? '' : '设备离线'
}

/** Asks whether a device is back in the network. The answer comes as a frame. */
export function askGridState(device: Equipment, options?: AskOptions) {
  void ask(cloudApi.getOffGridState, { ref_num: device.ref_num }, { tag: '[设备离网状态]', ...options })
}

/** A command as the cards and tiles send it. */
export function cardCommand(device: Equipment, tag = '[设备控制]'): CommandOptions {
  const operation = device.model.includes('android') ? 'androidControl' : 'controlDevice'
  return { operation, isSet: CONTROL, withTypes: true, tag }
}

/** The option that turns a switch function the other way. */
export function oppositeOption(fn: EquipmentAct | undefined, isOn: boolean) {
  if (optionNamed(fn, '布防')) return isOn ? '撤防' : '布防'
  return isOn ? '关' : '开'
}

/** Turns a device the other way. With `arms`, an arming unit is armed or disarmed instead. */
export function switchDevice(device: Equipment, { arms, ...options }: { arms: boolean } & AskOptions) {
  const name = arms && isArmingUnit(device) ? ALARM_PUSH : switchName(device)
  const fn = findFunction(device, name, CONTROL) ?? findFunction(device, name)
  return chooseOption(device, fn, oppositeOption(fn, cardState(device).status), {
    ...cardCommand(device),
    ...options,
  })
}
