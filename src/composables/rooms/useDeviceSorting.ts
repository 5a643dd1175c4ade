/*
 * Keeps its own copy of a device list for sorting and for selecting by equipment id. A new order
 * is shown and saved in one step. For a move, `chooseRoom` raises the room choice, and `dropMoved`
 * is to be called once the devices have gone.
 */
import { computed, ref, shallowRef } from 'vue'
import { useMarks } from '@/composables/useMarks'
import { toast } from '@/platform/feedback'
import type { Equipment, Id } from '@/types/records'
import { idsOf } from '@/utils/deviceRecord'
import { saveDeviceOrder, type DeviceOrder } from '@/utils/displayOrders'

/** A list of devices that is either sorted or selected from. It takes the list once and changes no record. */
export function useDeviceSorting(given: readonly Equipment[], order: DeviceOrder, roomId?: Id) {
  const list = shallowRef([...given])
  const isSelecting = ref(false)
  const isChoosingRoom = ref(false)
  const marks = useMarks()

  const isMarked = (device: Equipment) => marks.has(device.equipment_id)
  const selection = computed(() => list.value.filter(isMarked))
  const isAll = computed(() => marks.hasAll(idsOf(list.value)))

  function reorder(sorted: Equipment[]) {
    list.value = sorted
    // The room is the given one, else that of the first device, else 0 for an empty list. A given
    // id of 0 is kept.
    saveDeviceOrder(order, sorted, roomId ?? sorted[0]?.room_id ?? 0)
  }

  function switchMode() {
    isSelecting.value = !isSelecting.value
    // Marks are cleared both on entering and on leaving, so no selection outlasts its mode.
    marks.reset()
  }

  const toggle = (device: Equipment) => marks.toggle([device.equipment_id])
  const toggleAll = () => marks.toggle(idsOf(list.value))

  function chooseRoom() {
    if (selection.value.length === 0) toast('您还未选择设备，请先选择设备！')
    else isChoosingRoom.value = true
  }

  function dropMoved() {
    isChoosingRoom.value = false
    // Must come before the reset: with the marks gone, nothing would be filtered out.
    list.value = list.value.filter((device) => !isMarked(device))
    marks.reset()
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
