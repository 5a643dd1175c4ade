import { ref, shallowRef, watch } from 'vue'
import { useLatest } from '@/composables/useLatest'
import type { Equipment } from '@/types/records'
import { ask, askDevices } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { byAddress } from '@/utils/panels/busAddress'
import { isPanelEngineer } from '@/utils/panels/panelKinds'
import { sameValue } from '@/utils/values'

const isShown = (unit: Equipment) => sameValue(unit.equipment_show, 1)

async function toggleShown(unit: Equipment) {
  const { equipment_id, ref_num, gateway_id } = unit
  const fields = { equipment_id, ref_num, gateway_id, equipment_show: isShown(unit) ? 0 : 1 } as const
  if (await ask(cloudApi.showZhGatewaySubDevice, fields)) unit.equipment_show = fields.equipment_show
}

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
