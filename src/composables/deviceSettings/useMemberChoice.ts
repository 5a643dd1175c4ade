import { computed, reactive, ref, toValue, type MaybeRefOrGetter } from 'vue'
import { useMarks } from '@/composables/useMarks'
import type { Equipment, Id } from '@/types/records'
import type { RoomDevices } from '@/utils/byRoom'
import { idsOf } from '@/utils/deviceRecord'
import { createMerge } from '@/utils/ids'

/** Lamps being ticked room by room. A lamp stays ticked whichever room is shown. */
export function useMemberChoice(
  candidates: MaybeRefOrGetter<readonly Equipment[]>,
  rooms: MaybeRefOrGetter<readonly RoomDevices[]>,
) {
  const marks = useMarks()
  let merge = createMerge()
  const roomIndex = ref(0)

  const tabs = computed(() => toValue(rooms).map((room, value) => ({ value, label: room.room_name })))
  const shown = computed(() => toValue(rooms)[roomIndex.value]?.devices ?? [])
  const isChosen = (lamp: Equipment) => marks.has(lamp.equipment_id)
  /** Of all rooms, in the candidates' order. */
  const chosen = computed(() => toValue(candidates).filter(isChosen))
  const isAll = computed(() => marks.hasAll(idsOf(shown.value)))

  return reactive({
    tabs,
    roomIndex,
    shown,
    chosen,
    isAll,
    isChosen,
    mark: marks.mark,
    /** Another phone may have changed the stored members since `before` was read. What was ticked here stays. */
    takeChanges: (before: readonly Id[], now: readonly Id[]) =>
      marks.reset(merge(idsOf(chosen.value), before, now)),
    showRoom: (index: number) => void (roomIndex.value = index),
    toggle: (lamp: Equipment) => marks.toggle([lamp.equipment_id]),
    toggleAll: () => marks.toggle(idsOf(shown.value)),
    /** Begins anew, in the first room. */
    startWith(ids: readonly Id[]) {
      merge = createMerge()
      marks.reset(ids)
      roomIndex.value = 0
    },
  })
}

export type MemberChoice = ReturnType<typeof useMemberChoice>
