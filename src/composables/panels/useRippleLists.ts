import { ref, shallowRef } from 'vue'
import type { Equipment } from '@/types/records'
import type { GroupsFunc } from '@/types/scenes'
import { askDevices, askNamed } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'

const SCENES_OF_ALL_ROOMS = { types: 1, room_id: 0 }

/** The devices and scenes that a ripple panel's keys choose from. Each is missing until it has been read. */
export function useRippleLists(loadRooms?: () => Promise<boolean>) {
  const devices = shallowRef<Equipment[]>()
  const scenes = shallowRef<GroupsFunc[]>()
  const isLoading = ref(false)

  async function loadDevices() {
    const asking = { tag: '[new_Home设备列表]', failureTag: '[设备列表Error]' }
    devices.value ??= await askDevices(cloudApi.getDeviceList, {}, asking)
  }

  async function loadScenes() {
    const asking = { tag: '[场景列表]', failureTag: '[new_SceneError]' }
    scenes.value ??= await askNamed('groups_func', cloudApi.getSceneList, SCENES_OF_ALL_ROOMS, asking)
  }

  /** Asks for whatever is still missing. */
  async function complete() {
    if (isLoading.value) return
    isLoading.value = true
    if (!loadRooms || (await loadRooms())) await Promise.all([loadDevices(), loadScenes()])
    isLoading.value = false
  }

  void complete()
  return { devices, scenes, isLoading, complete }
}
