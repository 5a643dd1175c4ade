import { useRooms } from '@/composables/useRooms'

/** Where a device can be put: the rooms of all floors, in the server's order. */
export const useHomeRooms = () =>
  useRooms({ floors: 'never', order: false, asking: { tag: '[房间数据]', failureTag: '[AreaManageError]' } })
