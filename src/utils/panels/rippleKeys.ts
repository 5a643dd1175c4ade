// A ripple panel's three keys each hold an ordered list: of rooms, of their devices and of their scenes.
import type { Equipment, EquipmentAct, Id, Room } from '@/types/records'
import type { GroupsFunc } from '@/types/scenes'
import { idsOf } from '@/utils/deviceRecord'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { sortDevices, sortScenes } from '@/utils/displayOrders'
import { asId, includesId } from '@/utils/ids'
import { asNumber, asText, asWholeNumber, clamp, parseJson, sameValue } from '@/utils/values'
import { numberOf, settingNumbered } from './panelKeys'
import type { SceneLook } from './rippleLooks'

const DISPLAY_STYLE = 1
export const ROOMS_KEY = 2

export type RippleKind = 'rooms' | 'devices' | 'scenes'
const KINDS: Record<number, RippleKind> = { [ROOMS_KEY]: 'rooms', 3: 'devices', 4: 'scenes' }

export const rippleKindOf = (key: EquipmentAct): RippleKind | undefined => KINDS[numberOf(key)]

export const rippleKeysOf = (panel: Equipment) =>
  panel.equipment_act.filter((fn) => numberOf(fn) !== DISPLAY_STYLE)

export interface KeyList {
  ids: Id[]
  /** By the text of the id. */
  looks: Map<string, SceneLook>
}

/** Entries are ids, or a scene's id with its colour and icon. Nothing when the range is no list. */
export function readKeyList(range: unknown): KeyList | undefined {
  const entries: unknown = typeof range === 'string' ? parseJson(range) : range
  if (!Array.isArray(entries)) return undefined
  const ids: Id[] = []
  const looks = new Map<string, SceneLook>()
  for (const entry of entries) {
    const [first, colour, icon]: unknown[] = [entry].flat()
    const id = asId(first)
    if (id === undefined || includesId(ids, id)) continue
    ids.push(id)
    looks.set(asText(id), { colour: asWholeNumber(colour) ?? 0, icon: asWholeNumber(icon) ?? 0 })
  }
  return { ids, looks }
}

export const roomsKeyOf = (panel: Equipment) => settingNumbered(panel, ROOMS_KEY)

export const assignedRoomIds = (panel: Equipment) => readKeyList(roomsKeyOf(panel)?.value_range)?.ids ?? []

/** A room, device or scene that a key can hold. */
export interface RippleEntry {
  id: Id
  name: string
  /** Of a device. */
  category?: number
}

/** The entries of one room; all rooms together are one group. */
export interface RippleGroup {
  name: string
  entries: RippleEntry[]
}

/** The lists of the home; one that hasn't been read is missing. */
export interface RippleHome {
  rooms?: readonly Room[]
  devices?: readonly Equipment[]
  scenes?: readonly GroupsFunc[]
}

/** The home with further devices, such as those that are hidden from its lists. */
export const withDevices = ({ devices, ...home }: RippleHome, more: readonly Equipment[]): RippleHome => ({
  ...home,
  devices: devices && [
    ...devices,
    ...more.filter(({ equipment_id }) => !includesId(idsOf(devices), equipment_id)),
  ],
})

const entryOf = (id: unknown, name: unknown): RippleEntry => ({ id: asId(id) ?? 0, name: asText(name) })

/** What a key may hold, or nothing while a list that this depends on is missing. */
export function offerFor(
  kind: RippleKind,
  { rooms, devices, scenes }: RippleHome,
  roomIds: readonly Id[],
  { inStoredOrder }: { inStoredOrder: boolean },
): RippleGroup[] | undefined {
  if (!rooms) return undefined
  const allRooms = rooms.map((room) => entryOf(room.room_id, room.room_name))
  if (kind === 'rooms') return [{ name: '', entries: allRooms }]

  const perRoom = <Item extends { room_id: Id }>(
    items: readonly Item[],
    sort: (items: Item[], roomId: Id) => Item[],
    toEntry: (item: Item) => RippleEntry,
  ) =>
    pickInOrder(allRooms, roomIds).map(({ id, name }) => {
      const own = items.filter((item) => sameValue(item.room_id, id))
      return { name, entries: (inStoredOrder ? sort(own, id) : own).map(toEntry) }
    })

  if (kind === 'scenes') {
    if (!scenes) return undefined
    return perRoom(
      scenes,
      (own, id) => sortScenes('SceneSort', own, id),
      (scene) => entryOf(scene.groups_func_id, scene.groups_func_name),
    )
  }
  if (!devices) return undefined
  return perRoom(
    devices.filter((device) => deviceTypeCatalog.filterRipplePanelType(device.category_id)),
    (own, id) => sortDevices('deviceSort', own, id),
    (device) => ({ ...entryOf(device.equipment_id, device.equipment_name), category: device.category_id }),
  )
}

export const idsIn = (groups: readonly RippleGroup[]) =>
  groups.flatMap((group) => group.entries.map((entry) => entry.id))

/** `ids` in the order in which the lists name them; what is in no list comes last. */
export const arranged = (ids: readonly Id[], ...lists: (readonly Id[])[]) =>
  [...new Set([...lists.flat(), ...ids].map(asText))].filter((id) => includesId(ids, id))

/** The entries that `ids` names, in that order. */
export const pickInOrder = (entries: readonly RippleEntry[], ids: readonly Id[]) =>
  ids.flatMap((id) => entries.find((entry) => sameValue(entry.id, id)) ?? [])

const LIMITS = {
  rooms: { most: 10, refusal: '至多只能选择10个房间！' },
  devices: { most: 20, refusal: '每个房间至多只能选择20个设备！' },
  scenes: { most: 10, refusal: '至多只能选择10个场景！' },
}

/** Why the panel can't hold these marks, the newest of which lie in `group`; nothing when it can. */
export function refusalOf(kind: RippleKind, marks: ReadonlySet<string>, group: RippleGroup) {
  const count = kind === 'devices' ? idsIn([group]).filter((id) => marks.has(asText(id))).length : marks.size
  return count > LIMITS[kind].most ? LIMITS[kind].refusal : undefined
}

/** The index that a typed position, counted from 1, stands for; nothing when it is no number. */
export function typedIndex(typed: string, count: number) {
  const position = asNumber(typed)
  return position === undefined ? undefined : clamp(Math.round(position), 1, count) - 1
}
