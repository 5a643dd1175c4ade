import { shallowRef, watch } from 'vue'
import { useLatest } from '@/composables/useLatest'
import type { Equipment } from '@/types/records'
import { askDevice } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { sameValue } from '@/utils/values'

/** The record that the host handed in last, or a newer one that the screen has read itself. */
export function useHeldPanel(handedIn: () => Equipment) {
  const panel = shallowRef(handedIn())
  const begin = useLatest()

  watch(handedIn, (record) => {
    begin()
    panel.value = record
  })

  async function reload() {
    const isCurrent = begin()
    const { equipment_id } = panel.value
    const fresh = await askDevice(cloudApi.getDeviceDetail, { equipment_id }, { tag: '[面板详情]' })
    if (fresh && sameValue(fresh.equipment_id, equipment_id) && isCurrent()) panel.value = fresh
  }

  return { panel, reload }
}
