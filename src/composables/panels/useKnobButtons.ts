import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { askDimmingMembers } from '@/composables/deviceSettings/useDimmingGroup'
import { useLatest } from '@/composables/useLatest'
import type { Equipment } from '@/types/records'
import { clamp } from '@/utils/values'

/** A knob panel's buttons and the lamps of the chosen one. The choice outlasts a new record. */
export function useKnobButtons(panel: () => Equipment, { namedOnly = false } = {}) {
  const keys = computed(() => panel().equipment_act.filter((fn) => !namedOnly || fn.act_name !== ''))
  const chosen = ref(0)
  const dimmingIndex = computed(() => clamp(chosen.value, 0, Math.max(keys.value.length - 1, 0)))
  const key = computed(() => keys.value[dimmingIndex.value])
  const members = shallowRef<Equipment[]>([])
  const state = ref<'loading' | 'read' | 'failed'>('read')
  const begin = useLatest()

  async function loadMembers() {
    const isCurrent = begin()
    members.value = []
    state.value = 'loading'
    const listed = key.value ? await askDimmingMembers(panel(), key.value) : []
    if (!isCurrent()) return
    members.value = listed ?? []
    state.value = listed ? 'read' : 'failed'
  }

  function choose(index: number) {
    chosen.value = index
    void loadMembers()
  }

  watch(panel, loadMembers, { immediate: true })
  return reactive({ keys, dimmingIndex, key, members, state, choose })
}

export type KnobButtons = ReturnType<typeof useKnobButtons>
