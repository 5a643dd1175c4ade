import { computed, shallowRef } from 'vue'
import { useRooms } from '@/composables/useRooms'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { toast } from '@/platform/feedback'
import type { Equipment, EquipmentAct } from '@/types/records'
import { assignedRoomIds, rippleKindOf } from '@/utils/panels/rippleKeys'
import { askRippleKey, type StoredKey } from './rippleRequests'
import { useRippleLists } from './useRippleLists'

/** The phone's ripple panel: what its keys choose from, and the key whose editor is open. */
export function usePhoneRipplePanel(panel: () => Equipment) {
  const { rooms, haveArrived, loadRooms } = useRooms({
    floors: 'never',
    asking: { tag: '[new_Home]', failureTag: '[房间Error]' },
  })
  const { devices, scenes, isLoading, complete } = useRippleLists(async () => {
    if (!haveArrived.value) await loadRooms()
    return haveArrived.value
  })
  const home = computed(() => ({
    rooms: haveArrived.value ? rooms.value : undefined,
    devices: devices.value,
    scenes: scenes.value,
  }))
  const opened = shallowRef<{ key: EquipmentAct; stored: StoredKey }>()

  const { run: openKey } = useSingleFlight(async (key: EquipmentAct) => {
    if (rippleKindOf(key) !== 'rooms' && assignedRoomIds(panel()).length === 0) return toast('请先配置房间!')
    void complete()
    const stored = await askRippleKey(panel(), key, { loading: 'loading...' })
    opened.value = stored && { key, stored }
  })

  return { home, opened, openKey, isLoading }
}
