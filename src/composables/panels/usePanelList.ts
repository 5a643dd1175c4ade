/*
 * Reads the rooms and panels of a home and derives from them the lists per room and the loading,
 * failure and empty states. `load` reads both, `loadPanels` the panels alone. Upgrade frames that
 * come in during a read are applied to its answer before that is shown. A read that fails leaves
 * the former list in place.
 */
import { computed, ref, shallowRef } from 'vue'
import { useOvertakingFrames } from '@/composables/useOvertakingFrames'
import { useRooms, type RoomsOptions } from '@/composables/useRooms'
import type { Equipment } from '@/types/records'
import { askDevice, askDevices } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isEmptyDevice } from '@/utils/deviceRecord'
import { sortDevices } from '@/utils/displayOrders'
import { takeUpgradeFrame } from '@/utils/firmware/progress'

/** The fresh record of a tapped panel. */
export async function askPanel({ equipment_id }: Equipment) {
  const asking = { tag: '[面板详情]', loading: 'loading...' }
  const panel = await askDevice(cloudApi.getDeviceDetail, { equipment_id }, asking)
  // A failed request and an empty record both come out as undefined, so callers need a single
  // check.
  return panel && !isEmptyDevice(panel) ? panel : undefined
}

/** The home's wall panels room by room, in the user's order. Nothing is asked before `load`. */
export function usePanelList(roomOptions: Pick<RoomsOptions, 'withoutUser' | 'asking'>) {
  const { rooms, roomIndex, haveArrived, loadRooms, loadWith, byRoom } = useRooms({
    floors: 'never',
    ...roomOptions,
  })
  const arrived = shallowRef<Equipment[]>()
  // A count rather than a flag, since loads may overlap: when the first of two ends, 1 remains and
  // loading isn't over yet.
  const runningLoads = ref(0)
  const begin = useOvertakingFrames()

  // Each room is sorted under the room id of its first panel; an empty room has none and passes 0.
  const panelList = computed(() =>
    byRoom(arrived.value ?? []).map((own) => sortDevices('PanelSort', own, own[0]?.room_id ?? 0)),
  )

  const hasNoRooms = computed(() => haveArrived.value && rooms.value.length === 0)
  // A home without rooms isn't a failure, nor is a failed reload while an earlier list is still
  // there.
  const hasFailed = computed(() => runningLoads.value === 0 && !arrived.value && !hasNoRooms.value)

  async function loadPanels() {
    // Must come before the request, or frames arriving during it would be missed.
    const end = begin()
    const list = await askDevices(cloudApi.getPanelList, {}, { tag: '[面板列表]' })
    const frames = end()
    if (!list || !frames) return
    // Done before the assignment: `arrived` is shallow, so changes made inside the records
    // afterwards wouldn't trigger it.
    for (const frame of frames) takeUpgradeFrame(list, frame)
    arrived.value = list
  }

  async function load() {
    runningLoads.value++
    await loadWith(loadPanels, loadRooms)
    runningLoads.value--
  }

  return {
    rooms,
    roomIndex,
    /** One list per room. */
    panelList,
    panels: computed(() => panelList.value.flat()),
    shownPanels: computed(() => panelList.value[roomIndex.value] ?? []),
    isLoading: computed(() => runningLoads.value > 0 && !arrived.value),
    hasFailed,
    emptyText: computed(() => {
      if (hasNoRooms.value) return '还没有房间'
      return hasFailed.value ? '未能加载面板' : '这个房间还没有面板'
    }),
    load,
    loadPanels,
  }
}
