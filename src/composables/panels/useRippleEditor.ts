import { computed, reactive, ref, shallowRef, watchEffect } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import type { Equipment, EquipmentAct, Id } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { createMerge, without } from '@/utils/ids'
import { sayDone } from '@/utils/sayDone'
import { asText } from '@/utils/values'
import { withMoved } from '@/utils/withMoved'
import {
  arranged,
  assignedRoomIds,
  idsIn,
  offerFor,
  pickInOrder,
  rippleKindOf,
  type RippleEntry,
  type RippleGroup,
  type RippleHome,
  withDevices,
} from '@/utils/panels/rippleKeys'
import { FIRST_LOOK, type SceneLook } from '@/utils/panels/rippleLooks'
import { askRippleKey, noteRooms, type StoredKey } from './rippleRequests'
import { useRipplePicker } from './useRipplePicker'

interface RippleSources {
  panel: () => Equipment
  key: EquipmentAct
  stored: () => StoredKey | undefined
  home: () => RippleHome
}

interface RippleOptions {
  /** Devices and scenes are offered in the user's stored order. */
  inStoredOrder: boolean
  picksFromFirstRoom?: boolean
}

/** One opening of a ripple key's editor. It is built when the last of its sources arrives, and saves nothing before. */
export function useRippleEditor({ panel, key, stored, home }: RippleSources, options: RippleOptions) {
  const kind = rippleKindOf(key)
  const offer = shallowRef<RippleGroup[]>()
  /** The key as it was last read. */
  const read = shallowRef<StoredKey>()
  const selection = shallowRef<Id[]>([])
  /** The order as read or last rearranged: an entry that is taken out and put back finds its place again. */
  let places: Id[] = []
  const merge = createMerge()
  /** Stays true when the old order is restored: the other one may have been stored without a reply. */
  let isRearranged = false
  const newLooks = reactive(new Map<string, SceneLook>())
  const roomIndex = ref(0)

  watchEffect(() => {
    const opened = stored()
    if (offer.value || !kind || !opened) return
    const choice = withDevices(home(), opened.devices)
    offer.value = offerFor(kind, choice, assignedRoomIds(panel()), options)
    if (!offer.value) return
    selection.value = places = opened.ids
    read.value = opened
  })

  const picker = useRipplePicker(kind, () => offer.value ?? [])
  const groups = computed(() =>
    (offer.value ?? [])
      .map(({ name, entries }) => ({ name, entries: pickInOrder(entries, selection.value) }))
      .filter(({ entries }) => entries.length > 0),
  )
  const lookOf = (id: Id) => newLooks.get(asText(id)) ?? read.value?.looks.get(asText(id)) ?? FIRST_LOOK

  function openPicker() {
    if (options.picksFromFirstRoom) picker.showRoom(0)
    picker.open(idsIn(groups.value))
  }

  function takeMarks() {
    selection.value = arranged(picker.markedIds, kind === 'rooms' ? [] : places, selection.value)
    roomIndex.value = 0
    picker.close()
  }

  /** Moves an entry within its room. */
  function move(entry: RippleEntry, to: number) {
    selection.value = places = groups.value.flatMap((group) => {
      const ids = idsIn([group])
      return ids.includes(entry.id) ? withMoved(ids, ids.indexOf(entry.id), to) : ids
    })
  }

  /** Takes over what another phone has changed since the key was read. What was changed here stays. */
  function catchUp(before: StoredKey, now: StoredKey) {
    const ids = merge(selection.value, before.ids, now.ids)
    isRearranged ||= String(selection.value) !== String(arranged(selection.value, before.ids))
    selection.value = arranged(ids, isRearranged ? selection.value : now.ids)
    if (!isRearranged) places = now.ids
    read.value = now
  }

  function send(equipment_act_id: Id, ids: Id[]) {
    const asking = { tag: '[value_range]', loading: 'loading...' }
    if (kind !== 'scenes')
      return ask(cloudApi.setValueRangeDetail, { equipment_act_id, data_set: ids }, asking)
    const data_set = ids.map((id): [Id, number, number] => [id, lookOf(id).colour, lookOf(id).icon])
    return ask(cloudApi.setSceneValueRangeDetail, { equipment_act_id, data_set }, asking)
  }

  /** True when the key was stored. */
  const saving = useSingleFlight(async () => {
    const before = read.value
    const now = before && (await askRippleKey(panel(), key, { loading: 'loading...' }))
    if (!now) return false
    catchUp(before, now)
    // What has come to the home and onto the panel since the editor was opened isn't offered here, but stays.
    const known = [...idsIn(offer.value ?? []), ...(stored()?.ids ?? [])]
    const ids = [...idsIn(groups.value), ...without(now.ids, known)]
    if (!(await send(now.equipment_act_id, ids))) return false
    if (kind === 'rooms') noteRooms(panel(), ids)
    sayDone('配置成功!')
    return true
  })

  return reactive({
    kind,
    title: key.show_name,
    isBuilt: computed(() => offer.value !== undefined),
    offer: computed(() => offer.value ?? []),
    groups,
    roomIndex,
    showRoom: (index: number) => void (roomIndex.value = index),
    lookOf,
    setLook: (id: Id, look: SceneLook) => void newLooks.set(asText(id), look),
    move,
    picker,
    openPicker,
    takeMarks,
    save: saving.run,
    isSaving: saving.isBusy,
  })
}

export type RippleEditor = ReturnType<typeof useRippleEditor>
