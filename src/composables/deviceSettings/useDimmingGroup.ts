import { computed, ref, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { useLatest } from '@/composables/useLatest'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { showLoading } from '@/platform/feedback'
import type { Equipment, EquipmentAct, Id } from '@/types/records'
import { ask, askDevices } from '@/utils/ask'
import { roomsHolding } from '@/utils/byRoom'
import { cloudApi } from '@/utils/cloudApi'
import { idsOf } from '@/utils/deviceRecord'
import { isDimmingCandidate, membersOutside } from '@/utils/deviceSettings/groupMembers'
import { namesRecord } from '@/utils/ids'
import { sayDone } from '@/utils/sayDone'
import { sameValue } from '@/utils/values'
import { askFunctionAnew } from './askFunctionAnew'
import { useMemberChoice } from './useMemberChoice'

type Key = Pick<EquipmentAct, 'num' | 'is_set' | 'subid'>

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
  let devices: Equipment[] = []
  /** As last read. */
  let memberIds: Id[] = []

  /** Reads the group, takes over what another phone has changed in it, and returns its key. */
  async function catchUp(isCurrent = () => true) {
    const edited = toValue(key)
    const current = edited && (await askFunctionAnew(toValue(panel), edited))
    const members = current && (await askDimmingMembers(toValue(panel), current))
    if (!members || !isCurrent()) return undefined
    choice.takeChanges(memberIds, idsOf(members))
    memberIds = idsOf(members)
    return current
  }

  async function read() {
    const isCurrent = begin()
    isLoading.value = true
    hasFailed.value = false
    const listed = await askDevices(cloudApi.getDeviceList, {}, { tag: '[设备列表]' })
    if (!isCurrent()) return
    if (listed) {
      devices = listed
      candidates.value = listed.filter(isDimmingCandidate)
    }
    const current = listed && (await catchUp(isCurrent))
    if (!isCurrent()) return
    isLoading.value = false
    hasFailed.value = !current
    if (current) state = 'read'
  }

  function open() {
    state = 'unread'
    memberIds = []
    choice.startWith([])
    return read()
  }

  /** True when the group was stored. */
  async function save() {
    // What hasn't been read would be saved as gone.
    if (state === 'unread') await read()
    else if (state === 'read' && (await store())) {
      state = 'saved'
      sayDone('保存成功!', toastTime)
      return true
    }
    return false
  }

  async function store() {
    // What is ticked while this runs would be lost.
    const hideMask = showLoading('loading...')
    const current = await catchUp()
    const isStored = !!current && !!(await send(current))
    hideMask()
    return isStored
  }

  function send({ num, subid }: Key) {
    const members = roomByRoom
      ? roomsHolding(candidates.value).flatMap((room) => room.devices.filter(choice.isChosen))
      : choice.chosen
    // Hidden lamps are not in the home's list, and stay members.
    const ids = [...idsOf(members), ...membersOutside(devices, memberIds)]
    const fields = { num, equipment_id: toValue(panel).equipment_id, equipment_groups: ids.join(',') }
    return namesRecord(subid)
      ? ask(cloudApi.editorGroupsByDimming, { ...fields, subid }, { tag: '[编辑更新需要绑定的群组]' })
      : ask(cloudApi.creatGroupsByDimming, fields, { tag: '[创建需要绑定的群组]' })
  }

  return { choice, isLoading, hasFailed, open, save: useSingleFlight(save).run }
}
