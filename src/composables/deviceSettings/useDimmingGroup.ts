import { computed, ref, shallowRef, toRaw, toValue, type MaybeRefOrGetter } from 'vue'
import { useLatest } from '@/composables/useLatest'
import { useSingleFlight } from '@/composables/useSingleFlight'
import type { Equipment, EquipmentAct, Id } from '@/types/records'
import { ask, askDevice, askDevices } from '@/utils/ask'
import { roomsHolding } from '@/utils/byRoom'
import { cloudApi } from '@/utils/cloudApi'
import { idsOf } from '@/utils/deviceRecord'
import { isDimmingCandidate, membersOutside } from '@/utils/deviceSettings/groupMembers'
import { namesRecord } from '@/utils/ids'
import { sayDone } from '@/utils/sayDone'
import { sameValue } from '@/utils/values'
import { useMemberChoice } from './useMemberChoice'

type Key = Pick<EquipmentAct, 'num' | 'is_set' | 'subid'>

/** Keys that got their group after their record was read. Saving by such a key would make a second group. */
const outdatedKeys = new WeakSet<Key>()

/** The key as the server has it now; nothing when that can't be read. */
async function askCurrentKey({ equipment_id }: Equipment, key: Key) {
  if (!outdatedKeys.has(toRaw(key))) return key
  const panel = await askDevice(cloudApi.getDeviceDetail, { equipment_id }, { tag: '[设备详情]' })
  return panel?.equipment_act.find((fn) => fn.is_set === key.is_set && sameValue(fn.num, key.num))
}

/** The lamps that a knob panel's key dims; nothing when they can't be read. */
export async function askDimmingMembers(panel: Equipment, key: Key) {
  const { subid } = key
  if (!namesRecord(subid)) return []
  const listed = await askDevices(cloudApi.getGroupsByDimming, { subid }, { tag: '[群组设备列表]' })
  return listed?.filter((device) => !sameValue(device.equipment_id, panel.equipment_id))
}

interface DimmingOptions {
  toastTime: number
  /** The members are sent in the order of the room tabs, not of the home's list. */
  roomByRoom?: boolean
}

/** The editor of one key's dimming group. `open` starts it from the group as it is stored. */
export function useDimmingGroup(
  panel: MaybeRefOrGetter<Equipment>,
  key: MaybeRefOrGetter<Key | undefined>,
  { toastTime, roomByRoom }: DimmingOptions,
) {
  const candidates = shallowRef<Equipment[]>([])
  const choice = useMemberChoice(
    candidates,
    computed(() => roomsHolding(candidates.value)),
  )
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const begin = useLatest()
  let state: 'unread' | 'read' | 'saved' = 'unread'
  let edited: Key | undefined
  /** Hidden lamps are not in the home's list, and stay members. */
  let unlistedIds: Id[] = []

  async function read() {
    const isCurrent = begin()
    const opened = toValue(key)
    isLoading.value = true
    hasFailed.value = false
    const devices = await askDevices(cloudApi.getDeviceList, {}, { tag: '[设备列表]' })
    if (!isCurrent()) return
    if (devices) candidates.value = devices.filter(isDimmingCandidate)
    const current = devices && opened && (await askCurrentKey(toValue(panel), opened))
    const members = current && (await askDimmingMembers(toValue(panel), current))
    if (!isCurrent()) return
    isLoading.value = false
    hasFailed.value = !members
    if (!members) return
    choice.mark(idsOf(members), true)
    unlistedIds = membersOutside(devices, idsOf(members))
    edited = current
    state = 'read'
  }

  function open() {
    state = 'unread'
    choice.startWith([])
    return read()
  }

  /** True when the group was stored. */
  async function save() {
    // What hasn't been read would be saved as gone.
    if (state === 'unread') await read()
    else if (state === 'read' && edited && (await send(edited))) {
      state = 'saved'
      if (!namesRecord(edited.subid)) outdatedKeys.add(toRaw(edited))
      sayDone('保存成功!', toastTime)
      return true
    }
    return false
  }

  function send(saved: Key) {
    const { subid } = saved
    const { equipment_id } = toValue(panel)
    const members = roomByRoom
      ? roomsHolding(candidates.value).flatMap((room) => room.devices.filter(choice.isChosen))
      : choice.chosen
    const fields = {
      num: saved.num,
      equipment_id,
      equipment_groups: [...idsOf(members), ...unlistedIds].join(','),
    }
    const isNew = !namesRecord(subid)
    const asking = {
      tag: isNew ? '[创建需要绑定的群组]' : '[编辑更新需要绑定的群组]',
      loading: 'loading...',
    }
    return isNew
      ? ask(cloudApi.creatGroupsByDimming, fields, asking)
      : ask(cloudApi.editorGroupsByDimming, { ...fields, subid }, asking)
  }

  return { choice, isLoading, hasFailed, open, save: useSingleFlight(save).run }
}
