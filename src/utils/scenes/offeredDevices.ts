// Which devices the pickers list, and under which tab.
import type { Equipment } from '@/types/records'
import * as kind from '@/utils/categories'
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

/**
 * Kept apart from basicGroups because the phone's option page takes this list alone. There a
 * master switch controller falls under "其它" and so is no choice for actions.
 */
const plainPanels = [
  ...kind.ANDROID_PANELS,
  kind.WALL_PANEL,
  kind.WIFI_TEMPERATURE_PANEL,
  kind.ON_OFF_DEVICE,
  kind.THREE_IN_ONE_PANEL,
]

const basicGroups = {
  面板: [...plainPanels, kind.MASTER_SWITCH_CONTROLLER],
  空调: kind.AIR_CONDITIONERS,
  地暖: [kind.FLOOR_HEATING],
  新风: [kind.FRESH_AIR_UNIT],
  灯光: [
    kind.PLAIN_LAMP,
    kind.SOCKET,
    kind.TUNABLE_WHITE_LAMP,
    kind.COLOUR_LAMP,
    kind.DIMMABLE_LAMP,
    kind.RAIL_BREAKER,
    kind.SPOTLIGHT,
  ],
  窗帘: [kind.CURTAIN, kind.PUSH_WINDOW, kind.ROLLER_SHUTTER, kind.DOUBLE_CURTAIN],
}

/**
 * A key that is overridden keeps its place from basicGroups, so the tab order stays the same and
 * "红外" comes last.
 */
const pickerGroups = {
  ...basicGroups,
  新风: [...basicGroups.新风, kind.FRESH_AIR_CONTROLLER],
  灯光: [...basicGroups.灯光, kind.RGBW_LAMP],
  窗帘: [...basicGroups.窗帘, kind.DAY_NIGHT_CURTAIN, kind.SLAT_CURTAIN, kind.DREAMS_CURTAIN],
  [INFRARED]: kind.INFRARED_APPLIANCES,
}

const NEVER_PICKED = [kind.HVAC_GATEWAY, kind.KNOB_PANEL, kind.MIXING_CENTRE]
const MEASURING_ONLY = [kind.THERMOMETER, kind.AIR_BOX]

/**
 * Filters only the two collecting tabs; a named group shows all its categories. Under "全部",
 * conditions lose the infrared appliances and actions lose the devices that only measure. The "红外"
 * tab itself is withheld from conditions by tabsOfRoom.
 */
function pickerLeavesOut(category: number, tab: string, isAction: boolean) {
  if (tab !== ALL && tab !== OTHERS) return false
  if (category === kind.INFRARED_CONTROLLER) return true
  return isAction ? MEASURING_ONLY.includes(category) : deviceTypeCatalog.filterInfraredType(category)
}

/**
 * The first group that names the category wins, so a category listed twice would show under the
 * earlier tab only.
 */
const groupIn = (groups: DeviceOffer['groups'], category: number) =>
  Object.keys(groups).find((name) => groups[name]?.includes(category)) ?? OTHERS

const optionOffer = (groups: DeviceOffer['groups']): DeviceOffer => ({
  groups,
  never: [kind.HVAC_GATEWAY, kind.KNOB_PANEL],
  // The tab plays no part: for actions, an ungrouped category is dropped from "全部" as well, unless
  // it is a valve or a siren.
  leavesOut: (category, _, isAction) =>
    isAction && groupIn(groups, category) === OTHERS && ![kind.VALVE, kind.SIREN].includes(category),
})

export const deviceOffers = {
  phone: {
    groups: { ...pickerGroups, 智能五恒: [kind.HVAC_HOST, kind.ROOM_TERMINAL] },
    never: NEVER_PICKED,
    leavesOut: pickerLeavesOut,
  },
  pad: {
    groups: pickerGroups,
    never: NEVER_PICKED,
    // The extra test concerns "全部" alone; on other tabs the ripple panel is judged like any other
    // category.
    leavesOut: (category, tab, isAction) =>
      (tab === ALL && category === kind.RIPPLE_PANEL) || pickerLeavesOut(category, tab, isAction),
  },
  phoneOptions: optionOffer({ ...basicGroups, 面板: plainPanels }),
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
  // Filtering the full list keeps the offer's tab order, whatever the order of the devices. "全部"
  // stays even for a room without devices.
  return allTabs(offer).filter(
    (tab) => tab === ALL || (present.includes(tab) && (isAction || tab !== INFRARED)),
  )
}

/** The groups as they first appear among the devices, with "其它" last. */
export function tabsByAppearance(devices: readonly Kinded[], offer: DeviceOffer) {
  const tabs = new Set(devices.map((device) => showDeviceType(device, offer)))
  // A set keeps insertion order, so deleting "其它" and adding it again moves it to the end: 其它, 灯光,
  // 空调 becomes 灯光, 空调, 其它. When it was absent, delete gives false and nothing is added.
  return [...(tabs.delete(OTHERS) ? tabs.add(OTHERS) : tabs)]
}
