import { ref, shallowRef } from 'vue'
import { useRooms, type RoomsOptions } from '@/composables/home/useRooms'
import { useLatest } from '@/composables/useLatest'
import type { Equipment, GroupsFunc } from '@/types/records'
import { askDevices, askList } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { AUTOMATION, SCENE } from '@/utils/scenes/autoSceneStore'
import type { PickKind } from '@/utils/scenes/pickerCards'

/** Loads the rooms and then the home's devices, scenes or automations, as soon as it is created. */
export function usePickerLists(kind: PickKind, rooms: RoomsOptions, deviceTag = '[sceneSelection设备列表]') {
  const place = useRooms({ ...rooms, asking: { tag: '[房间列表]' } })
  const devices = shallowRef<Equipment[]>([])
  const scenes = shallowRef<GroupsFunc[]>([])
  const isLoading = ref(true)
  const begin = useLatest()

  async function loadRecords(loading?: string) {
    const isLatest = begin()
    if (kind === 'devices') {
      const list = await askDevices(cloudApi.getAllDevicesData, {}, { tag: deviceTag, loading })
      if (list && isLatest()) devices.value = list
    } else {
      const [types, tag] =
        kind === 'scenes' ? ([SCENE, '[场景列表]'] as const) : ([AUTOMATION, '[自动化列表]'] as const)
      const list = await askList(cloudApi.getSceneList, { types, room_id: 0 }, { tag, loading })
      if (list && isLatest()) scenes.value = list
    }
  }

  async function load() {
    await place.load()
    // The first floor may be without rooms while another has some.
    if (place.allRooms.value.length > 0) await loadRecords()
    isLoading.value = false
  }

  void load()
  return { place, devices, scenes, isLoading, loadRecords }
}
