import { computed, reactive, ref, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'
import type { RoomDevices } from '@/utils/byRoom'
import { idsOf } from '@/utils/deviceSettings/groupMembers'

/** Lamps being ticked room by room. A lamp stays ticked whichever room is shown. */
export function useMemberChoice(
  candidates: MaybeRefOrGetter<readonly Equipment[]>,
  rooms: MaybeRefOrGetter<readonly RoomDevices[]>,
) {
  const chosenIds = shallowRef(new Set<number>())
  const roomIndex = ref(0)

  const tabs = computed(() => toValue(rooms).map((room, value) => ({ value, label: room.room_name })))
  const shown = computed(() => toValue(rooms)[roomIndex.value]?.devices ?? [])
  const isChosen = (lamp: Equipment) => chosenIds.value.has(lamp.equipment_id)
  /** Of all rooms, in the candidates' order. */
  const chosen = computed(() => toValue(candidates).filter(isChosen))
  const isAll = computed(() => shown.value.length > 0 && shown.value.every(isChosen))

  function mark(ids: readonly number[], isOn: boolean) {
    const next = new Set(chosenIds.value)
    for (const id of ids) next[isOn ? 'add' : 'delete'](id)
    chosenIds.value = next
  }

  return reactive({
    tabs,
    roomIndex,
    shown,
    chosen,
    isAll,
    isChosen,
    mark,
    showRoom: (index: number) => void (roomIndex.value = index),
    toggle: (lamp: Equipment) => mark([lamp.equipment_id], !isChosen(lamp)),
    toggleAll: () => mark(idsOf(shown.value), !isAll.value),
    /** Begins anew, in the first room. */
    startWith(ids: readonly number[]) {
      chosenIds.value = new Set(ids)
      roomIndex.value = 0
    },
  })
}

export type MemberChoice = ReturnType<typeof useMemberChoice>
