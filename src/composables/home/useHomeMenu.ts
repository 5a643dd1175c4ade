import { computed } from 'vue'
import type { MenuEntry } from '@/composables/useRooms'
import { toast } from '@/platform/feedback'
import { openOverHome } from '@/utils/openOverHome'
import { checkAdmin, checkOnline, isInEngineerMode } from '@/utils/rights'
import { session } from '@/utils/session'
import type { Home } from './useHome'

function refuse(reason: string) {
  toast(reason)
  return false
}

function openPanels(route: string) {
  if (!checkAdmin()) return true
  if (session.user.gwType === '') toast('您还未绑定网关!')
  else openOverHome(route)
  return true
}

function withRoomsDevices(home: Home, route: string, parametersFor: (devices: unknown[]) => object) {
  const devices = home.lists.value[home.roomIndex.value] ?? []
  return devices.length > 0 ? openOverHome(route, parametersFor([...devices])) : refuse('设备数据为空!')
}

/** The phone leaves out what can't be done, and its menu always closes. */
export function usePhoneHomeMenu(home: Home) {
  const MANAGER = '/pages/home/manageDetail'
  return computed((): MenuEntry[] => {
    const floor = { type: 0, floor_id: home.floorId.value }
    const hasPanels = session.user.online && !session.isKnx
    const entries = {
      房间管理: () => openOverHome(MANAGER, { pageType: 0, ...floor }),
      设备管理: () =>
        withRoomsDevices(home, MANAGER, (deviceList) => ({
          pageType: 1,
          ...floor,
          deviceList,
          room_id: home.room.value?.room_id,
        })),
      ...(hasPanels && { 面板管理: () => openPanels('/pages/home/panelManage') }),
      ...(hasPanels && isInEngineerMode() && { 设备隐藏: () => openOverHome('/pages/home/deviceHidePage') }),
    }
    return Object.entries(entries).map(([name, open]) => ({
      name,
      choose: () => void open(),
    }))
  })
}

/** The pad keeps its entries in offline mode, and refuses them. */
export function usePadHomeMenu(home: Home) {
  const MANAGER = '/pages/home/areaDeviceManage'
  return computed((): MenuEntry[] => {
    const entries = {
      房间管理: () =>
        openOverHome(MANAGER, {
          pageType: 0,
          deviceData: [...home.rooms.value],
          floor_id: home.floorId.value,
        }),
      // The room's id names the order to keep: that of the whole house is stored under 0.
      设备管理: () =>
        withRoomsDevices(home, MANAGER, (deviceData) => ({
          pageType: 1,
          deviceData,
          room_id: home.room.value?.room_id,
        })),
      ...(!session.isKnx && { 面板管理: () => openPanels('/pages/home/pad_panelManage') }),
    }
    return Object.entries(entries).map(([name, open]) => ({
      name,
      choose: () => checkOnline() && open(),
    }))
  })
}
