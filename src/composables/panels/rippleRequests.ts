import { showModal, toast } from '@/platform/feedback'
import type { Equipment, EquipmentAct, Id } from '@/types/records'
import { ask, askDevices, NO_REPLY, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { namesRecord } from '@/utils/ids'
import { readKeyList, rippleKindOf, roomsKeyOf, type KeyList } from '@/utils/panels/rippleKeys'

export interface StoredKey extends KeyList {
  equipment_act_id: Id
  /** The devices that it holds. The home's own list lacks the hidden ones. */
  devices: Equipment[]
}

/** The record's copy of the rooms key decides what the other two keys offer. */
export function noteRooms(panel: Equipment, ids: readonly Id[]) {
  const key = roomsKeyOf(panel)
  if (key) key.value_range = JSON.stringify(ids)
}

interface KeyAsking extends AskOptions {
  /** What to say when the cloud has no record of the key. */
  missing?: string
}

/** What the cloud holds on a key; nothing when it can't be read. */
export async function askRippleKey(
  panel: Equipment,
  key: EquipmentAct,
  { missing = '', ...options }: KeyAsking = {},
) {
  const fields = { equipment_id: panel.equipment_id, num: key.num }
  const content = await ask(cloudApi.getValueRangeDetail, fields, { tag: '[value_range]', ...options })
  if (!content) return undefined
  const { equipment_act_id } = content
  if (!namesRecord(equipment_act_id)) return void toast(missing)
  const list = readKeyList(content.value_range)
  if (!list) return void toast(NO_REPLY, { mask: true })
  if (rippleKindOf(key) === 'rooms') noteRooms(panel, list.ids)
  const str = rippleKindOf(key) === 'devices' ? list.ids.join(',') : ''
  const devices = str === '' ? [] : await askDevices(cloudApi.getSomeDeviceState, { str }, options)
  return devices && ({ ...list, equipment_act_id, devices } satisfies StoredKey)
}

/** Whether the panel has rooms, without which it takes no devices or scenes. Another phone may have assigned some. */
export async function hasRooms(panel: Equipment, refusal: string) {
  const key = roomsKeyOf(panel)
  const options = { loading: 'loading...', missing: refusal }
  const rooms = key ? await askRippleKey(panel, key, options) : { ids: [] }
  if (rooms?.ids.length === 0) toast(refusal)
  return !!rooms?.ids.length
}

/** Saving a key changes only the cloud's record; this has it sent on to the panel. */
export async function syncRipplePanel({ equipment_id, gateway_id, ref_num }: Equipment) {
  if (!(await showModal({ title: '提示', content: '是否确定同步数据?' }))) return
  const fields = { equipment_id, gateway_id, ref_num, ui_types: '0' }
  if (await ask(cloudApi.configDataSync, fields, { tag: '[功能同步]' })) toast('同步指令发送成功!')
}
