/*
 * Each change of the parent record starts a request, and only the newest request may write the
 * list and its state.
 */
import { ref, shallowRef, watch } from 'vue'
import { useLatest } from '@/composables/useLatest'
import type { Equipment } from '@/types/records'
import { askDevices } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isEmptyDevice } from '@/utils/deviceRecord'
import type { LoadState } from './useLoadState'

/** The devices behind a gateway or an infrared controller, read whenever a record of it is handed in. */
export function useSubDevices(parent: () => Equipment, tag = '[子设备列表]') {
  const subDevices = shallowRef<Equipment[]>([])
  const state = ref<LoadState>('loading')
  const begin = useLatest()

  async function reload() {
    // An empty record asks nothing and leaves the state as it was, at first 'loading'.
    if (isEmptyDevice(parent())) return
    const isCurrent = begin()
    const { equipment_id } = parent()
    // A reload after a success stays 'loaded', so the list remains shown meanwhile.
    if (state.value === 'failed') state.value = 'loading'
    const list = await askDevices(cloudApi.getZhGatewaySubDevice, { equipment_id }, { tag })
    if (!isCurrent()) return
    state.value = list ? 'loaded' : 'failed'
    // A failed read keeps the earlier list.
    if (list) subDevices.value = list
  }

  watch(parent, reload, { immediate: true })
  return { subDevices, state, reload }
}
