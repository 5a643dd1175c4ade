import { computed, shallowRef } from 'vue'
import { idOf, type Pickable } from '@/utils/scenes/pickerCards'

/** Records in the order in which they were chosen. They are compared by id, so a choice outlives a reload. */
export function useSelection() {
  const chosen = shallowRef<Pickable[]>([])
  const ids = computed(() => new Set(chosen.value.map(idOf)))
  const isChosen = (record: Pickable) => ids.value.has(idOf(record))

  function choose(records: readonly Pickable[], shouldBeChosen: boolean) {
    const named = new Set(records.map(idOf))
    chosen.value = shouldBeChosen
      ? [...chosen.value, ...records.filter((record) => !isChosen(record))]
      : chosen.value.filter((record) => !named.has(idOf(record)))
  }

  return { chosen, isChosen, choose, toggle: (record: Pickable) => choose([record], !isChosen(record)) }
}
