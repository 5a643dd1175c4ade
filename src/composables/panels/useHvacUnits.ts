import { ref, shallowRef, watch } from 'vue'
import { useLatest } from '@/composables/useLatest'
import type { Equipment } from '@/types/records'
import { askDevices } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { setShown } from '@/utils/deviceSettings/setShown'
import { byAddress } from '@/utils/panels/busAddress'
import { isPanelEngineer } from '@/utils/panels/panelKinds'
import { sameValue } from '@/utils/values'

const isShown = (unit: Equipment) => sameValue(unit.equipment_show, 1)
const toggleShown = (unit: Equipment) => setShown(unit, !isShown(unit))

/** The units behind an HVAC gateway, read for each record of it. Engineers may hide them from the home. */
export function useHvacUnits(gateway: () => Equipment) {
  const units = shallowRef<Equipment[]>()
  const isLoading = ref(false)
  const begin = useLatest()

  async function load({ equipment_id }: Equipment) {
    const isCurrent = begin()
    isLoading.value = true
    const list = await askDevices(cloudApi.getZhGatewaySubDevice, { equipment_id }, { tag: '[网关子设备]' })
    if (!isCurrent()) return
    isLoading.value = false
    if (list) units.value = byAddress(list)
  }

  watch(gateway, load, { immediate: true })
  return { units, isLoading, isDebug: isPanelEngineer(), isShown, toggleShown }
}
