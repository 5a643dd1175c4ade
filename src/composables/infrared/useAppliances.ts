/*
 * Keeps a controller's appliance list and its load state in step with the record that `controller`
 * returns. Only the newest read may write to them, so a slow answer for an earlier record can't
 * replace a later one.
 */
import { ref, shallowRef, watch } from 'vue'
import { useLatest } from '@/composables/useLatest'
import type { Equipment } from '@/types/records'
import { askDevices } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isEmptyDevice } from '@/utils/deviceRecord'

/** The appliances that are saved on a controller, read whenever a record of it is handed in. */
export function useAppliances(controller: () => Equipment) {
  const appliances = shallowRef<Equipment[]>([])
  const state = ref<'loading' | 'loaded' | 'failed'>('loading')
  const begin = useLatest()

  async function reload() {
    if (isEmptyDevice(controller())) return
    const isCurrent = begin()
    const { equipment_id } = controller()
    // Only a retry after a failure shows loading again; reloading a list that is already there
    // leaves `loaded` standing meanwhile.
    if (state.value === 'failed') state.value = 'loading'
    const list = await askDevices(cloudApi.getZhGatewaySubDevice, { equipment_id }, { tag: '[子设备列表]' })
    if (!isCurrent()) return
    state.value = list ? 'loaded' : 'failed'
    // A failed read keeps the previous list, so `failed` may stand beside appliances from an
    // earlier read.
    if (list) appliances.value = list
  }

  watch(controller, reload, { immediate: true })
  return { appliances, state, reload }
}
