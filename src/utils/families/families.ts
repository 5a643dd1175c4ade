// The families into which the devices tab sorts a home, and the one command that switches many devices.
import { toRaw } from 'vue'
import type { Equipment } from '@/types/records'
import { ask } from '@/utils/ask'
import { cardState } from '@/utils/cardState'
import { cloudApi } from '@/utils/cloudApi'
import { CONTROL, currentOption, findFunction } from '@/utils/deviceFunctions'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { sameValue } from '@/utils/values'

export const FAMILIES = {
  light: { name: '照明', word: '灯光', holds: deviceTypeCatalog.filterLampType },
  curtain: { name: '窗帘', word: '窗帘', holds: deviceTypeCatalog.filterCurtainType },
  heating: { name: '地暖', word: '地暖', holds: deviceTypeCatalog.filterFloorType },
  air: { name: '空调', word: '空调', holds: deviceTypeCatalog.filterAirType },
  music: { name: '音乐', word: '音乐', holds: deviceTypeCatalog.filterMusicType },
}

export type FamilyType = keyof typeof FAMILIES

const TYPES_WITHOUT_FAMILY = 5

const powerOf = (device: Equipment) => findFunction(device, '开关', CONTROL)

/** Read from the bare record: a device's kind never changes, and watching a thousand of them takes time. */
export function isMember(type: FamilyType, device: Equipment) {
  const { category_id, types } = toRaw(device)
  return FAMILIES[type].holds(category_id) && !sameValue(types, TYPES_WITHOUT_FAMILY)
}

/** A player has no switch on its card, and is on while it plays. */
const isOn = (device: Equipment) =>
  FAMILIES.music.holds(toRaw(device).category_id)
    ? ['播放', '开'].includes(currentOption(powerOf(device))?.name ?? '')
    : cardState(device).status

export const countOn = (devices: readonly Equipment[]) => devices.filter(isOn).length

/** The reply changes no record: each device's frame tells whether it obeyed. */
export async function switchFamily(type: FamilyType, devices: readonly Equipment[], on: boolean) {
  const [first] = devices
  if (!first) return
  const equipment_list = devices.map(toRaw).flatMap((device) => {
    const power = powerOf(device)
    return power ? [{ ref_num: device.ref_num, num: power.num }] : []
  })
  const fields = { gateway_id: first.gateway_id, value: on ? '1' : '0', types: type, equipment_list }
  await ask(cloudApi.controlCluster, fields, { tag: '[设备控制]' })
}
