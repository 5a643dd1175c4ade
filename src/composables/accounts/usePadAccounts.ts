/*
 * Joins the member list with a room selection that is stored only on `finish`. Choosing another
 * member or leaving drops marks that weren't saved.
 */
import { shallowRef } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { onBackPress } from '@/platform/pageStack'
import type { Floor } from '@/types/records'
import { askNamed } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { sayDone } from '@/utils/sayDone'
import { asText, sameValue } from '@/utils/values'
import { useMembers } from './useMembers'
import { useRoomRights, type RoomRight } from './useRoomRights'

/** The pad's sub-accounts, and the rooms of the chosen one, which are saved when the user has finished. */
export function usePadAccounts() {
  const list = useMembers()
  const rights = useRoomRights({ savesAtOnce: false })
  const floors = shallowRef<Floor[]>([])

  void list.load()
  // A failed load leaves an empty list, so rooms then show without a floor.
  void askNamed('floor', cloudApi.getFloorList, {}).then((loaded) => (floors.value = loaded ?? []))

  function nameOf({ floor_id, room_name }: RoomRight) {
    // The floor is named only when there are several: with two floors, "Kitchen" on "Ground"
    // becomes "Ground / Kitchen".
    if (floors.value.length <= 1) return room_name
    const floor = floors.value.find((floor) => sameValue(floor.floor_id, floor_id))
    return `${asText(floor?.floor_name)} / ${room_name}`
  }

  function leaveRights() {
    // Read before `choose` clears the member; true tells the back press that it was used up here.
    const wasShown = !!rights.member
    void rights.choose(undefined)
    return wasShown
  }
  onBackPress(leaveRights)

  const { run: finish, isBusy } = useSingleFlight(async () => {
    const { member } = rights
    if (!(await rights.save())) return
    sayDone('设置成功!')
    // Another member may have been opened during the save, and must stay open.
    if (rights.member === member) leaveRights()
  })

  return { list, rights, nameOf, leaveRights, finish, isBusy }
}
