/*
 * Reads a panel's buttons out of its current record and loads the lamps of the chosen one. A new
 * record or a call of `choose` starts a load, and its answer goes through `follow` into `members`.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { askDimmingMembers } from '@/composables/deviceSettings/useDimmingGroup'
import { useLoadState } from '@/composables/useLoadState'
import type { Equipment } from '@/types/records'
import { clamp } from '@/utils/values'

/** A knob panel's buttons and the lamps of the chosen one. The choice outlasts a new record. */
export function useKnobButtons(panel: () => Equipment, { namedOnly = false } = {}) {
  const keys = computed(() => panel().equipment_act.filter((fn) => !namedOnly || fn.act_name !== ''))
  const chosen = ref(0)
  // The raw choice is kept and clamped only here: with `chosen` at 3, two buttons give index 1,
  // four give 3 again. With none it is 0, and `key` is undefined.
  const dimmingIndex = computed(() => clamp(chosen.value, 0, Math.max(keys.value.length - 1, 0)))
  const key = computed(() => keys.value[dimmingIndex.value])
  const members = shallowRef<Equipment[]>([])
  const { state, follow } = useLoadState()

  function loadMembers() {
    // Emptied first, so the former button's lamps don't stand under the new one meanwhile.
    members.value = []
    const answer = key.value ? askDimmingMembers(panel(), key.value) : Promise.resolve<Equipment[]>([])
    return follow(answer, (listed) => (members.value = listed))
  }

  function choose(index: number) {
    chosen.value = index
    void loadMembers()
  }

  watch(panel, loadMembers, { immediate: true })
  return reactive({ keys, dimmingIndex, key, members, state, choose })
}

export type KnobButtons = ReturnType<typeof useKnobButtons>
