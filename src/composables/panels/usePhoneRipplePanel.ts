/*
 * Opens a ripple key by reading the home's lists and the key's stored choice side by side.
 */
import { shallowRef } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import type { Equipment, EquipmentAct } from '@/types/records'
import { rippleKindOf } from '@/utils/panels/rippleKeys'
import { askRippleKey, hasRooms, type StoredKey } from './rippleRequests'
import { useRippleHome } from './useRippleHome'

/** The phone's ripple panel: what its keys choose from, and the key whose editor is open. */
export function usePhoneRipplePanel(panel: () => Equipment) {
  const { home, isLoading, load } = useRippleHome()
  const opened = shallowRef<{ key: EquipmentAct; stored: StoredKey }>()

  const { run: openKey } = useSingleFlight(async (key: EquipmentAct) => {
    // Only a 'rooms' key opens without this check, as it is where the rooms are set.
    if (rippleKindOf(key) !== 'rooms' && !(await hasRooms(panel(), '请先配置房间!'))) return
    // Not awaited, so the stored choice needn't wait for the lists.
    void load()
    const stored = await askRippleKey(panel(), key, { loading: 'loading...' })
    // Without an answer `opened` becomes undefined, which also drops the key opened before.
    opened.value = stored && { key, stored }
  })

  return { home, opened, openKey, isLoading }
}
