import { shallowRef, watch } from 'vue'
import { useFreshDevice } from '@/composables/useFreshDevice'
import { useAcceptedValues } from '@/composables/useLiveFrames'
import type { Equipment } from '@/types/records'
import { sameValue } from '@/utils/values'

/** The record that the host handed in last, or a newer one that the screen has read itself. */
export function useHeldPanel(handedIn: () => Equipment) {
  const panel = shallowRef(handedIn())
  const read = useFreshDevice('[面板详情]')
  watch(handedIn, (record) => (panel.value = record))
  useAcceptedValues(() => [panel.value])

  async function reload() {
    const held = panel.value
    const fresh = await read(held.equipment_id)
    if (fresh && panel.value === held && sameValue(fresh.equipment_id, held.equipment_id)) panel.value = fresh
  }

  return { panel, reload }
}
