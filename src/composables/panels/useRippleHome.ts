import { ref, shallowReactive } from 'vue'
import { askDevices, askNamed } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { sortRooms } from '@/utils/displayOrders'
import type { RippleHome } from '@/utils/panels/rippleKeys'
import { session } from '@/utils/session'

const SCENES_OF_ALL_ROOMS = { types: 1, room_id: 0 }

/** What a ripple panel's keys choose from. A list is missing until it has been read. */
export function useRippleHome() {
  const home = shallowReactive<RippleHome>({})
  const isLoading = ref(false)

  async function loadRooms() {
    const { user_id, home_role } = session.user
    const asking = { tag: '[new_Home]', failureTag: '[房间Error]' }
    const rooms = await askNamed('room', cloudApi.getRoomList, { user_id, home_role }, asking)
    home.rooms = rooms && sortRooms('roomSort', rooms)
  }

  async function loadDevices() {
    const asking = { tag: '[new_Home设备列表]', failureTag: '[设备列表Error]' }
    home.devices = await askDevices(cloudApi.getDeviceList, {}, asking)
  }

  async function loadScenes() {
    const asking = { tag: '[场景列表]', failureTag: '[new_SceneError]' }
    home.scenes = await askNamed('groups_func', cloudApi.getSceneList, SCENES_OF_ALL_ROOMS, asking)
  }

  /** Each opening of a key needs them anew: what another phone has added to the home may be on the panel already. */
  async function load() {
    if (isLoading.value) return
    isLoading.value = true
    home.rooms = home.devices = home.scenes = undefined
    await loadRooms()
    if (home.rooms) await Promise.all([loadDevices(), loadScenes()])
    isLoading.value = false
  }

  return { home, isLoading, load }
}
