import { computed } from 'vue'
import { useSubDevices } from '@/composables/useSubDevices'
import type { Equipment } from '@/types/records'
import { byAddress } from '@/utils/panels/busAddress'
import { isPanelEngineer } from '@/utils/panels/panelKinds'
import { setShown } from '@/utils/setShown'
import { sameValue } from '@/utils/values'

const isShown = (unit: Equipment) => sameValue(unit.equipment_show, 1)
const toggleShown = (unit: Equipment) => setShown(unit, !isShown(unit))

/** The units behind an HVAC gateway, read for each record of it. Engineers may hide them from the home. */
export function useHvacUnits(gateway: () => Equipment) {
  const { subDevices, state, reload } = useSubDevices(gateway, '[网关子设备]')
  const units = computed(() => byAddress(subDevices.value))
  return { units, state, reload, isDebug: isPanelEngineer(), isShown, toggleShown }
}
