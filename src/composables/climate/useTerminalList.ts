import { computed, ref, watch } from 'vue'
import type { FiveConstant } from './useFiveConstant'

/** The terminals of the chosen floor. Another host begins at its first floor. */
export function useTerminalList(system: FiveConstant) {
  const floorIndex = ref(0)
  watch([() => system.host, () => system.floors.length], () => (floorIndex.value = 0))
  return { floorIndex, shown: computed(() => system.floors[floorIndex.value]?.terminals ?? []) }
}
