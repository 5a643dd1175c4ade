import { computed, reactive, ref, shallowRef } from 'vue'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import { saveDeviceOrder, type DeviceOrder } from '@/utils/displayOrders'

/** A list of devices that is either sorted or selected from. It takes the list once and changes no record. */
export function useDeviceSorting(given: readonly Equipment[], order: DeviceOrder, roomId?: number) {
  const list = shallowRef([...given])
  const isSelecting = ref(false)
  const isChoosingRoom = ref(false)
  const marked = reactive(new Set<number>())

  const isMarked = (device: Equipment) => marked.has(device.equipment_id)
  const selection = computed(() => list.value.filter(isMarked))
  const isAll = computed(() => list.value.length > 0 && selection.value.length === list.value.length)

  function reorder(sorted: Equipment[]) {
    list.value = sorted
    saveDeviceOrder(order, sorted, roomId ?? sorted[0]?.room_id ?? 0)
  }

  function switchMode() {
    isSelecting.value = !isSelecting.value
    marked.clear()
  }

  function toggle({ equipment_id }: Equipment) {
    if (!marked.delete(equipment_id)) marked.add(equipment_id)
  }

  function toggleAll() {
    if (isAll.value) marked.clear()
    else for (const device of list.value) marked.add(device.equipment_id)
  }

  function chooseRoom() {
    if (selection.value.length === 0) toast('您还未选择设备，请先选择设备！')
    else isChoosingRoom.value = true
  }

  function dropMoved() {
    isChoosingRoom.value = false
    list.value = list.value.filter((device) => !isMarked(device))
    marked.clear()
  }

  return {
    list,
    reorder,
    isSelecting,
    switchMode,
    selection,
    isMarked,
    isAll,
    toggle,
    toggleAll,
    isChoosingRoom,
    chooseRoom,
    dropMoved,
  }
}
