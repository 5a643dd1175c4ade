/*
 * Manages the sub-accounts of the current home and the rooms they may use. The admin is identified
 * by adminId and the others by entries in home.members, so an admin change has to update both.
 * Apart from the list, which is simply empty for a member, the operations refuse callers who are
 * not the admin.
 */
import type { Id } from '../../src/types/records'
import { addMember, belongsTo, defineOperations, membershipOf, refuse, removeWhere, type Call } from '../kit'
import { registered } from './accounts'

const administered = ({ home, account }: Call) =>
  home.adminId === account.user_id ? home : refuse('您没有此权限')

/**
 * The admin check comes first, so other callers learn nothing about who is a member.
 */
const member = (call: Call, userId: Id) => membershipOf(administered(call), userId) ?? refuse('子账户不存在')

export default defineOperations({
  getSubAccountList(_, { world, home, account }) {
    const phoneOf = (id: Id) => world.state.accounts.find(({ user_id }) => user_id === id)?.phone ?? ''
    // The phone asks for every role; a member has no sub-accounts.
    const members = home.adminId === account.user_id ? home.members : []
    return { list: members.map(({ id, user_id }) => ({ id, user_id, phone: phoneOf(user_id) })) }
  },

  addSubAccount({ phone }, call) {
    const home = administered(call)
    const account = registered(call.world, phone)
    if (belongsTo(home, account)) refuse('该账号已是家庭成员')
    addMember(call.world, home, account)
  },

  deleteSubAccount({ id }, call) {
    const { members } = administered(call)
    // This id is that of the membership entry, whereas the room operations and moveHomer take a
    // user_id.
    if (!members.some((entry) => entry.id === id)) refuse('子账户不存在')
    removeWhere(members, (entry) => entry.id === id)
  },

  getSubAccountRoom({ user_id }, call) {
    const { id, roomIds } = member(call, user_id)
    // Every room of the home is listed, and id tells whether it is granted. If membership 12 holds
    // room 3 but not room 4, room 3 shows 12 and room 4 shows 0.
    return {
      list: call.home.rooms.map(({ room_id, room_name, floor_id }) => ({
        room_id,
        room_name,
        floor_id,
        id: roomIds.includes(room_id) ? id : 0,
      })),
    }
  },

  updateSubAccountRoomOwner({ user_id, room_id }, call) {
    // The sent list replaces the old one, so a room left out is no longer granted.
    member(call, user_id).roomIds = room_id.map((id) => call.room(id).room_id)
  },

  moveHomer({ user_id }, call) {
    const { world, home, account } = call
    // The heir must already be a member, and has to be looked up while the caller is still the
    // admin, or the check inside would refuse.
    const heir = member(call, user_id)
    removeWhere(home.members, (entry) => entry === heir)
    home.adminId = user_id
    // The former admin stays on as a member with all rooms.
    addMember(
      world,
      home,
      account,
      home.rooms.map(({ room_id }) => room_id),
    )
  },
})
