/*
 * Lists floors and rooms and lets rooms be added, renamed and deleted. Devices, scenes and
 * memberships refer to a room by id, and devices and scenes also hold its name, so a change to a
 * room has to be carried over to them. Listing works without a home and then gives empty lists.
 */
import type { Id } from '../../src/types/records'
import { addRoom, defineOperations, MALFORMED, membershipOf, refuse, removeWhere, type Home } from '../kit'

/**
 * Names are unique within a home; ownId exempts the room being renamed, so saving it under its
 * present name passes.
 */
function checkName(home: Home, name: string, ownId?: Id) {
  if (name.trim() === '') refuse('房间名称不能为空')
  if (home.rooms.some((room) => room.room_name === name && room.room_id !== ownId)) refuse('房间名称已存在')
}

export default defineOperations({
  getFloorList: (_, { homeIfAny }) => ({ list: homeIfAny?.floors ?? [] }),

  // The token decides which rooms are shown, whatever role the request claims.
  getRoomList({ user_id }, call) {
    if (user_id !== undefined && user_id !== call.account.user_id)
      refuse('参数错误: user_id 与登录账号不符', MALFORMED)
    return { list: call.homeIfAny?.rooms.filter(call.mayUse) ?? [] }
  },

  addRoom({ room_name }, { world, managedHome: home, account }) {
    checkName(home, room_name)
    // New rooms go to the first floor in the list, or to floor 0 if the home has none.
    const { room_id } = addRoom(world, home, room_name, home.floors[0]?.floor_id ?? 0)
    // A caller with a membership entry is granted the new room; without an entry there is nothing
    // to update.
    membershipOf(home, account.user_id)?.roomIds.push(room_id)
  },

  editorRoom({ room_id, room_name }, { managedHome: home, room }) {
    checkName(home, room_name, room_id)
    room(room_id).room_name = room_name
    // Devices and scenes hold a copy of the room name that would otherwise go stale.
    for (const record of [...home.devices, ...home.scenes]) {
      if (record.room_id === room_id) record.room_name = room_name
    }
  },

  deleteRoom({ room_id }, { managedHome: home, room }) {
    const gone = room(room_id)
    // Both checks come before the removal, so no device or scene is left pointing at a room that
    // is gone.
    if (home.devices.some((device) => device.room_id === room_id)) refuse('房间内还有设备，请先移走设备')
    if (home.scenes.some((scene) => scene.room_id === room_id)) refuse('房间内还有场景，请先移走场景')
    removeWhere(home.rooms, (other) => other === gone)
    // Takes the id out of every member's grants as well.
    for (const { roomIds } of home.members) removeWhere(roomIds, (id) => id === room_id)
  },
})
