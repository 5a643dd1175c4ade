// The room bar's menu on the scene tabs, which leads to the pages that order rooms and records.
import { computed } from 'vue'
import type { MenuEntry } from '@/composables/useRooms'
import { toast } from '@/platform/feedback'
import { openOverHome } from '@/utils/openOverHome'
import { checkOnline } from '@/utils/rights'
import { scenePictures } from '@/utils/scenePictures'
import { session } from '@/utils/session'
import type { SceneList } from './useSceneList'

/** `type` is the number by which the size's manager page knows the kind of list. */
const MANAGERS = {
  phone: {
    scene: { name: '场景管理', empty: '场景数据为空!', type: 1 },
    automation: { name: '自动化管理', empty: '自动化数据为空!', type: 2 },
    timerTask: { name: '定时任务管理', empty: '定时任务数据为空!', type: 3 },
  },
  pad: {
    scene: { name: '场景管理', empty: '场景数据为空！', type: 3 },
    automation: { name: '自动化管理', empty: '自动化数据为空!', type: 4 },
    timerTask: { name: '定时管理', empty: '定时任务数据为空!', type: 5 },
  },
}

/** Each entry answers false when it was refused. */
function managerEntries(
  list: SceneList,
  size: 'phone' | 'pad',
  openRooms: () => boolean,
  openRows: (type: number, rows: object[]) => boolean,
): MenuEntry[] {
  const isScene = list.kind === 'scene'
  const { name, empty, type } = MANAGERS[size][!isScene && session.isKnx ? 'timerTask' : list.kind]

  function manageRows() {
    const rows = list.roomsRows.map((row) => ({
      ...row,
      ...(isScene && scenePictures(row.groups_func_id, size)),
    }))
    if (rows.length === 0) toast(empty)
    return rows.length > 0 && openRows(type, rows)
  }

  return [
    { name: '房间管理', choose: () => checkOnline() && openRooms() },
    { name, choose: () => checkOnline() && manageRows() },
  ]
}

/** The phone's menu closes even on a refusal. */
export function usePhoneSceneManagers(list: SceneList) {
  const open = (parameters: object) =>
    openOverHome('/pages/home/manageDetail', { ...parameters, floor_id: list.floorId })
  return computed(() =>
    managerEntries(
      list,
      'phone',
      () => open({ pageType: 0, type: 1 }),
      (type, deviceList) => open({ pageType: 1, type, deviceList, room_id: list.room?.room_id }),
    ).map(({ name, choose }) => ({ name, choose: () => void choose() })),
  )
}

export function usePadSceneManagers(list: SceneList) {
  const open = (parameters: object) => openOverHome('/pages/home/areaDeviceManage', parameters)
  return computed(() =>
    managerEntries(
      list,
      'pad',
      () => open({ pageType: 2, floor_id: list.floorId }),
      (pageType, deviceData) => open({ pageType, deviceData, room_id: list.room?.room_id }),
    ),
  )
}
