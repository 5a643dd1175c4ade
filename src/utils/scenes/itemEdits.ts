import type { Equipment } from '@/types/records'
import type { SceneFuncItem } from '@/types/scenes'
import { currentOption, optionsOf, rangeOf } from '@/utils/deviceFunctions'
import { asText, clamp, sameValue } from '@/utils/values'
import type { SceneDraft } from './autoSceneStore'
import { isColourItem, isDeviceItem, isItem } from './entries'
import { decodedValue } from './infraredValues'
import { gleOf, isSyncEntry, readsAsOption, SYNC, type Comparison } from './itemValues'

/** What the phone's value editor is opened for. */
export const valueMode = { option: 0, number: 1, comparison: 2, colour: 3, automation: 100 } as const

export type ValueMode = (typeof valueMode)[keyof typeof valueMode]

/** An option, a comparison, or the edited record with its new value. */
export interface ValueResult {
  name?: string
  value?: unknown
}

export const withValue = (gle: string, value: unknown) => ({
  gle,
  value: gle === SYNC ? SYNC : asText(value),
})

/** An item's comparison and value after the phone's value editor has answered. */
export function editedValue(item: SceneFuncItem, mode: ValueMode, { name, value }: ValueResult) {
  if (mode === valueMode.automation) return withValue(item.gle, value)
  if (mode === valueMode.comparison) {
    const number = item.value === SYNC ? rangeOf(item)[0]?.value : item.value
    return withValue(gleOf(name as Comparison) ?? '<', number)
  }
  if (name === '同步') return withValue(SYNC, SYNC)
  const keepsComparison = mode === valueMode.number && (item.gle === '>' || item.gle === '<')
  return withValue(keepsComparison ? item.gle : '=', value)
}

/** A device item that an editor shows carries its range as a list. */
function unpackRange(item: SceneFuncItem) {
  if (!isDeviceItem(item) || isColourItem(item) || typeof item.value_range !== 'string') return
  const range = rangeOf(item)
  if (range.length > 0) item.value_range = [...range]
}

/** An item whose value is none of its options takes the first, so that what its row says is what is saved. */
export function settleOption(item: SceneFuncItem) {
  if (!isDeviceItem(item) || isColourItem(item) || !readsAsOption(item) || currentOption(item)) return
  const options = optionsOf(item)
  // Loading adds "同步" even to a function without options, whose value is then not stale but free.
  if (!options.every(isSyncEntry)) item.value = asText(options[0]?.value)
}

export interface SettlingOptions {
  /** A value that is none of its options stays, where it would take the first. */
  keepsStaleOptions?: boolean
}

/** What an editor does by itself to the items that it shows. */
export function settleItems(
  { conditions, executes }: Pick<SceneDraft, 'conditions' | 'executes'>,
  { keepsStaleOptions }: SettlingOptions = {},
) {
  const items = [...conditions, ...executes].filter(isItem)
  items.forEach(unpackRange)
  if (!keepsStaleOptions) items.forEach(settleOption)
}

/** The first value that an item could have in place of "同步"; nothing when it can only follow. */
export function valueWithoutSync(item: SceneFuncItem) {
  const range = rangeOf(item)
  return range.some(isSyncEntry) ? range.find((entry) => !isSyncEntry(entry))?.value : undefined
}

/** A chosen song joins the item's options; else the next editor would take it for stale and replace it. */
export function listSong(item: SceneFuncItem) {
  if (item.act_name !== '当前播放' || currentOption(item)) return
  item.value_range = [...rangeOf(item), { name: item.value, show_name: item.value, value: item.value }]
}

/** The value that an action's function has right now; nothing when the device doesn't tell. */
export function currentValue(item: SceneFuncItem, devices: Equipment[]) {
  const fn = devices
    .find((device) => sameValue(device.equipment_id, item.equipment_id))
    ?.equipment_act.find(
      (fn) => sameValue(fn.is_set, 1) && sameValue(fn.num, item.num) && fn.act_name === item.act_name,
    )
  const value = asText(fn?.value)
  return value === '' ? undefined : decodedValue({ ...item, value })
}

/** Moves an entry within its list; a place beyond either end means that end. */
export function moveEntry<Entry>(list: Entry[], from: number, to: number) {
  const moved = list.splice(from, 1)
  list.splice(clamp(to, 0, list.length), 0, ...moved)
}
