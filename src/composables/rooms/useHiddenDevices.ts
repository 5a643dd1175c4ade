/*
 * Fetches the rooms and then the devices, once on creation and again whenever `load` is called.
 * The room lists, the failure flag and the empty text are all computed from what those two
 * requests left, so none of them is set by hand.
 */
import { computed, ref, shallowRef } from 'vue'
import { useRooms } from '@/composables/useRooms'
import type { Equipment } from '@/types/records'
import { askDevices } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { setShown } from '@/utils/setShown'
import { sameValue } from '@/utils/values'

const isShown = (device: Equipment) => !sameValue(device.equipment_show, 0)
const turn = (device: Equipment) => setShown(device, !isShown(device))

/** Every device that can be hidden, room by room, whether it is shown or not. */
export function useHiddenDevices() {
  const failureTag = '[房间Error]'
  const loading = 'loading...'
  const { rooms, roomIndex, haveArrived, loadRooms, byRoom } = useRooms({
    floors: 'never',
    asking: { failureTag, loading },
  })
  // Undefined means that no devices have been loaded, which `hasFailed` and `emptyText` keep apart
  // from an empty list.
  const devices = shallowRef<Equipment[]>()
  const isLoading = ref(true)

  async function load() {
    isLoading.value = true
    if (await loadRooms())
      devices.value = await askDevices(
        cloudApi.invisibleDevicesGet,
        {},
        { tag: '[invisibleDevices]', failureTag, loading },
      )
    isLoading.value = false
  }
  void load()

  const lists = computed(() => byRoom(devices.value ?? []))
  // Missing devices count as a failure, except where the rooms have arrived and there are none.
  const hasFailed = computed(() => !devices.value && !(haveArrived.value && rooms.value.length === 0))
  const emptyText = computed(() => {
    if (hasFailed.value) return '未能加载设备'
    return devices.value ? '这里还没有设备' : '还没有房间'
  })

  return { rooms, roomIndex, lists, isLoading, hasFailed, emptyText, load, isShown, turn }
}
