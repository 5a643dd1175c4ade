/*
 * Fetches the rooms and then the records of one kind, and keeps one load state for both steps. A
 * full load resets that state and asks for records only when some floor has rooms. The records can
 * also be asked for alone, which leaves the rooms and an already loaded state as they are.
 */
import { ref, shallowRef, type Ref } from 'vue'
import { useLatest } from '@/composables/useLatest'
import type { LoadState } from '@/composables/useLoadState'
import { useRooms, type RoomsOptions } from '@/composables/useRooms'
import type { Equipment } from '@/types/records'
import type { GroupsFunc } from '@/types/scenes'
import { askDevices, askNamed } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { AUTOMATION, SCENE } from '@/utils/scenes/autoSceneStore'
import type { PickKind } from '@/utils/scenes/pickerCards'

/** Loads the rooms and then the home's devices, scenes or automations, as soon as it is created. */
export function usePickerLists(kind: PickKind, rooms: RoomsOptions, deviceTag = '[sceneSelection设备列表]') {
  const place = useRooms({ ...rooms, asking: { tag: '[房间列表]' } })
  const devices = shallowRef<Equipment[]>([])
  const scenes = shallowRef<GroupsFunc[]>([])
  const state = ref<LoadState>('loading')
  // Shared by all record requests, so a slow earlier reply changes neither the list nor the state
  // once a newer request has begun.
  const begin = useLatest()

  /** Records that were read before stay when a reload fails. */
  function take<Item>(records: Ref<Item[]>, list: Item[] | undefined) {
    if (list) records.value = list
    // After a reload through `loadRecords` alone, 'loaded' survives a failure. After `load` the
    // state is 'loading', so a failure shows as 'failed' although the old records are still held.
    if (state.value !== 'loaded') state.value = list ? 'loaded' : 'failed'
  }

  async function loadRecords(loading?: string) {
    const isLatest = begin()
    if (kind === 'devices') {
      const list = await askDevices(cloudApi.getAllDevicesData, {}, { tag: deviceTag, loading })
      if (isLatest()) take(devices, list)
    } else {
      const [types, tag] =
        kind === 'scenes' ? ([SCENE, '[场景列表]'] as const) : ([AUTOMATION, '[自动化列表]'] as const)
      const list = await askNamed(
        'groups_func',
        cloudApi.getSceneList,
        { types, room_id: 0 },
        { tag, loading },
      )
      if (isLatest()) take(scenes, list)
    }
  }

  async function load() {
    state.value = 'loading'
    await place.load()
    // The first floor may be without rooms while another has some.
    if (place.allRooms.value.length > 0) await loadRecords()
    else state.value = place.haveArrived.value ? 'loaded' : 'failed'
  }

  void load()
  return { place, devices, scenes, state, load, loadRecords }
}
