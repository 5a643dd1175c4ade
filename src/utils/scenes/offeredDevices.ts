// Which devices the pickers list, and under which tab.
import type { Equipment } from '@/types/records'
import {
  AIR_BOX,
  HVAC_GATEWAY,
  INFRARED_CONTROLLER,
  KNOB_PANEL,
  MIXING_CENTRE,
  RIPPLE_PANEL,
  SIREN,
  THERMOMETER,
  VALVE,
} from '@/utils/categories'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'

export const ALL = '全部'
const OTHERS = '其它'
const INFRARED = '红外'

export interface DeviceOffer {
  /** The categories of each group, in the order of the tabs. What no group names is "其它". */
  groups: Record<string, number[]>
  /** Categories that no tab lists. */
  never: number[]
  /** Whether a tab leaves out a category that would belong to it. */
  leavesOut(category: number, tab: string, isAction: boolean): boolean
}

const basicGroups = {
  面板: [3, 20, 27, 30, 36, 43, 44],
  空调: [1, 2, 4],
  地暖: [5],
  新风: [6],
  灯光: [8, 19, 28, 29, 31, 37, 41],
  窗帘: [7, 32, 34, 40],
}

const pickerGroups = {
  ...basicGroups,
  新风: [...basicGroups.新风, 51],
  灯光: [...basicGroups.灯光, 53],
  窗帘: [...basicGroups.窗帘, 48, 49, 50],
  [INFRARED]: [21, 22, 23, 24, 25],
}

const NEVER_PICKED = [HVAC_GATEWAY, KNOB_PANEL, MIXING_CENTRE]
const MEASURING_ONLY = [THERMOMETER, AIR_BOX]

function pickerLeavesOut(category: number, tab: string, isAction: boolean) {
  if (tab !== ALL && tab !== OTHERS) return false
  if (category === INFRARED_CONTROLLER) return true
  return isAction ? MEASURING_ONLY.includes(category) : deviceTypeCatalog.filterInfraredType(category)
}

const groupIn = (groups: DeviceOffer['groups'], category: number) =>
  Object.keys(groups).find((name) => groups[name]?.includes(category)) ?? OTHERS

const optionOffer = (groups: DeviceOffer['groups']): DeviceOffer => ({
  groups,
  never: [HVAC_GATEWAY, KNOB_PANEL],
  leavesOut: (category, _, isAction) =>
    isAction && groupIn(groups, category) === OTHERS && ![VALVE, SIREN].includes(category),
})

export const deviceOffers = {
  phone: { groups: { ...pickerGroups, 智能五恒: [58, 75] }, never: NEVER_PICKED, leavesOut: pickerLeavesOut },
  pad: {
    groups: pickerGroups,
    never: NEVER_PICKED,
    leavesOut: (category, tab, isAction) =>
      (tab === ALL && category === RIPPLE_PANEL) || pickerLeavesOut(category, tab, isAction),
  },
  phoneOptions: optionOffer({ ...basicGroups, 面板: [3, 20, 27, 30, 36, 43] }),
  padOptions: optionOffer(basicGroups),
} satisfies Record<string, DeviceOffer>

type Kinded = Pick<Equipment, 'category_id'>

export const showDeviceType = (device: Kinded, offer: DeviceOffer) =>
  groupIn(offer.groups, device.category_id)

export function devicesOnTab<Device extends Kinded>(
  devices: readonly Device[],
  tab: string,
  offer: DeviceOffer,
  isAction: boolean,
) {
  return devices.filter(
    (device) =>
      !offer.never.includes(device.category_id) &&
      (tab === ALL || showDeviceType(device, offer) === tab) &&
      !offer.leavesOut(device.category_id, tab, isAction),
  )
}

export const allTabs = (offer: DeviceOffer) => [ALL, ...Object.keys(offer.groups), OTHERS]

/** "全部" and the groups that a room has. Infrared appliances report nothing, so conditions get no such tab. */
export function tabsOfRoom(devices: readonly Kinded[], offer: DeviceOffer, isAction: boolean) {
  const present = devices
    .filter((device) => !offer.never.includes(device.category_id))
    .map((device) => showDeviceType(device, offer))
  return allTabs(offer).filter(
    (tab) => tab === ALL || (present.includes(tab) && (isAction || tab !== INFRARED)),
  )
}

/** The groups as they first appear among the devices, with "其它" last. */
export function tabsByAppearance(devices: readonly Kinded[], offer: DeviceOffer) {
  const tabs = new Set(devices.map((device) => showDeviceType(device, offer)))
  return [...(tabs.delete(OTHERS) ? tabs.add(OTHERS) : tabs)]
}
