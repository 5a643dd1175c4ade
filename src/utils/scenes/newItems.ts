// How a chosen function, scene or automation becomes an item of the edited record.
import type { Equipment } from '@/types/records'
import type { GroupsFunc, SceneFuncItem } from '@/types/scenes'
import { ANDROID_GATEWAY, WALL_PANEL } from '@/utils/categories'
import { ALARM_PUSH } from '@/utils/deviceFunctions'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { asNumber, asText, sameValue } from '@/utils/values'
import { AUTOMATION, autoSceneStore } from './autoSceneStore'
import { isOnlyTimed } from './entries'
import { withValue } from './itemEdits'
import { gleOf, SYNC, type Comparison } from './itemValues'
import type { Adding, OfferedFunction } from './offeredFunctions'

export type ChosenFunction = OfferedFunction & { inequality: Comparison | '' }

export const addingNow = (): Adding => ({
  isAction: autoSceneStore.is_condition === 1,
  inAutomation: autoSceneStore.types === AUTOMATION,
  isOnlyTimed: isOnlyTimed(autoSceneStore.conditions),
})

/**
 * Gives a picker its way to append items to the scene store, where the editor below shows them at once.
 * It works one time: a second tap can come before the picker has closed.
 */
export function appendOnce(onAdded: () => void) {
  let isDone = false
  return (items: SceneFuncItem[]) => {
    if (isDone) return
    isDone = true
    for (const item of items) autoSceneStore[item.is_condition === 0 ? 'conditions' : 'executes'].push(item)
    onAdded()
  }
}

/** A panel's scene key that has no states: any press of it counts. */
const isBareSceneKey = (fn: OfferedFunction, device: Equipment) =>
  device.category_id === WALL_PANEL &&
  device.vendor !== 'Corvanel' &&
  sameValue(fn.now_type, 2) &&
  fn.value_range.length <= 1

const funcTypeByDeviceTypes: Record<number, number> = { 4: 4, 5: 2, 10: 8 }

function funcTypeOf(fn: OfferedFunction, device: Equipment) {
  if (device.category_id === ANDROID_GATEWAY) return 4
  if (deviceTypeCatalog.filterInfraredType(device.category_id)) return 7
  if (fn.act_name === ALARM_PUSH) return 6
  return funcTypeByDeviceTypes[asNumber(device.types) ?? 0] ?? 1
}

function functionItem(fn: ChosenFunction, device: Equipment, isAction: boolean, alwaysSyncs: boolean) {
  const { act_name, show_name, num, value_type } = fn
  const {
    gateway_id,
    category_id,
    category_name,
    equipment_id,
    equipment_name,
    ref_num,
    room_id,
    room_name,
  } = device
  return {
    ...autoSceneStore.deviceData,
    ...{ gateway_id, category_id, category_name, equipment_id, equipment_name, ref_num, room_id, room_name },
    ...{ act_name, show_name, num, value_type },
    ...withValue(alwaysSyncs ? SYNC : gleOf(fn.inequality || '同步'), fn.value),
    is_condition: isAction ? 1 : 0,
  }
}

export function deviceItem(fn: ChosenFunction, device: Equipment, isAction: boolean): SceneFuncItem {
  return {
    ...functionItem(fn, device, isAction, isBareSceneKey(fn, device) && !sameValue(fn.act_type, 3)),
    now_type: fn.now_type,
    func_type: funcTypeOf(fn, device),
    value_range: fn.value_range.map((entry) => ({ ...entry })),
  }
}

/** The item of the option pages: two kinds of `func_type`, and the range as text. */
export function optionItem(
  fn: ChosenFunction,
  device: Equipment,
  isAction: boolean,
  size: 'phone' | 'pad',
): SceneFuncItem {
  return {
    ...functionItem(fn, device, isAction, isBareSceneKey(fn, device)),
    ...(size === 'phone' && { now_type: fn.now_type, value: fn.value }),
    func_type: sameValue(device.types, 5) ? 2 : 1,
    value_range: JSON.stringify(fn.value_range),
  }
}

/** The action that runs a scene or switches an automation. The option pages leave its value empty. */
export function sceneItem(
  scene: GroupsFunc,
  kind: 'scenes' | 'automations',
  value = asText(scene.value),
): SceneFuncItem {
  return {
    ...autoSceneStore.deviceData,
    is_condition: 1,
    func_type: kind === 'scenes' ? 3 : 5,
    num: '0',
    value,
    value_type: 2,
    gateway_id: scene.gateway_id,
    equipment_id: scene.groups_func_id,
    equipment_name: asText(scene.groups_func_name),
    ref_num: asText(scene.ref_num),
    room_id: scene.room_id,
    room_name: asText(scene.room_name),
  }
}
