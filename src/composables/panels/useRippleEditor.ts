import { computed, reactive, ref, shallowRef, watchEffect } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import type { Equipment, EquipmentAct, Id } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { includesId } from '@/utils/ids'
import { sayDone } from '@/utils/sayDone'
import { asText } from '@/utils/values'
import { withMoved } from '@/utils/withMoved'
import {
  assignedRoomIds,
  idsIn,
  offerFor,
  pickInOrder,
  rippleKindOf,
  type RippleEntry,
  type RippleGroup,
  type RippleHome,
} from '@/utils/panels/rippleKeys'
import { FIRST_LOOK, type SceneLook } from '@/utils/panels/rippleLooks'
import { noteRooms, type StoredKey } from './rippleRequests'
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
  const built = shallowRef<{ offer: RippleGroup[]; equipment_act_id: Id }>()
  const selection = shallowRef<Id[]>([])
  /** The order as read or last rearranged: an entry that is taken out and put back finds its place again. */
  let places: Id[] = []
  const looks = reactive(new Map<string, SceneLook>())
  const roomIndex = ref(0)

  watchEffect(() => {
    if (built.value || !kind) return
    const read = stored()
    const offer = offerFor(kind, home(), assignedRoomIds(panel()), options)
    if (!read || !offer) return
    selection.value = places = read.ids
    read.looks.forEach((look, id) => looks.set(id, look))
    built.value = { offer, equipment_act_id: read.equipment_act_id }
  })

  const offer = computed(() => built.value?.offer ?? [])
  const picker = useRipplePicker(kind, () => offer.value)
  const groups = computed(() =>
    offer.value
      .map(({ name, entries }) => ({ name, entries: pickInOrder(entries, selection.value) }))
      .filter(({ entries }) => entries.length > 0),
  )
  const lookOf = (id: Id) => looks.get(asText(id)) ?? FIRST_LOOK

  function openPicker() {
    if (options.picksFromFirstRoom) picker.showRoom(0)
    picker.open(idsIn(groups.value))
  }

  function takeMarks() {
    const ordered = [...(kind === 'rooms' ? [] : places), ...selection.value, ...picker.markedIds]
    selection.value = [...new Set(ordered.map(asText))].filter((id) => includesId(picker.markedIds, id))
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

  function send(equipment_act_id: Id, ids: Id[]) {
    const asking = { tag: '[value_range]', loading: 'loading...' }
    if (kind !== 'scenes')
      return ask(cloudApi.setValueRangeDetail, { equipment_act_id, data_set: ids }, asking)
    const data_set = ids.map((id): [Id, number, number] => [id, lookOf(id).colour, lookOf(id).icon])
    return ask(cloudApi.setSceneValueRangeDetail, { equipment_act_id, data_set }, asking)
  }

  /** True when the key was stored. */
  const saving = useSingleFlight(async () => {
    const ids = idsIn(groups.value)
    if (!built.value || !(await send(built.value.equipment_act_id, ids))) return false
    if (kind === 'rooms') noteRooms(panel(), ids)
    sayDone('配置成功!')
    return true
  })

  return reactive({
    kind,
    title: key.show_name,
    isBuilt: computed(() => built.value !== undefined),
    offer,
    groups,
    roomIndex,
    showRoom: (index: number) => void (roomIndex.value = index),
    lookOf,
    setLook: (id: Id, look: SceneLook) => void looks.set(asText(id), look),
    move,
    picker,
    openPicker,
    takeMarks,
    save: saving.run,
    isSaving: saving.isBusy,
  })
}

export type RippleEditor = ReturnType<typeof useRippleEditor>
