/*
 * Keeps the members of door locks and the unlock ids enrolled for them. Members live in a list per
 * lock, and each carries its own lock_list. Requests that name just a member or an unlock id are
 * resolved by searching the locks among the caller's devices, and the search hands back the owning
 * lock along with the record. Names and numbers are checked before anything is stored.
 */
import type { Id } from '../../src/types/records'
import { lockMembersOf, REMOTE_ID } from '../core/doorLock'
import { checkCopies, defineOperations, MALFORMED, refuse, removeWhere, type Call, type Device } from '../kit'

/**
 * Its types value 8 lies outside the 1 to 6 that addLockID accepts, so records enrolled there
 * can't be confused with it.
 */
const REMOTE_OPENING = { info: REMOTE_ID, types: 8, user_info: '' }

/**
 * Pairs each member with its lock, because a member record does not say which lock holds it.
 */
const allMembers = ({ devices }: Call) =>
  devices.flatMap((lock) => lockMembersOf(lock).map((member) => ({ lock, member })))

const findMember = (call: Call, id: Id) =>
  allMembers(call).find(({ member }) => member.equipment_user_id === id) ?? refuse('成员不存在')

/**
 * Lock and member stay attached to the record: editing needs the lock for the number check,
 * deleting needs the member's list.
 */
const findUnlockId = (call: Call, id: Id) =>
  allMembers(call)
    .flatMap((owner) => owner.member.lock_list.map((record) => ({ ...owner, record })))
    .find(({ record }) => record.id === id) ?? refuse('解锁ID不存在')

const checkedName = (name: string) => (name.trim() === '' ? refuse('成员名称不能为空') : name)

/**
 * A number must be unique per types value across all members of the lock. The comparison is
 * numeric, so 007 clashes with 7 of the same types, while the text is stored as sent. When
 * editing, ownId exempts the record itself, so it can keep its number.
 */
function checkedNumber(lock: Device, info: string, types: number, ownId?: Id) {
  if (!/^\d+$/.test(info) || Number(info) > 999) refuse('编号应在0-999之间')
  const isTaken = lockMembersOf(lock)
    .flatMap(({ lock_list }) => lock_list)
    .some((other) => other.id !== ownId && other.types === types && Number(other.info) === Number(info))
  return isTaken ? refuse('该编号已被使用') : info
}

export default defineOperations({
  getMemberList: ({ equipment_id }, { device }) => ({
    list: lockMembersOf(device(equipment_id)).map(({ equipment_user_id, user_info }) => ({
      equipment_user_id,
      user_info,
    })),
  }),

  getAllMemberData({ equipment_id }, { device }) {
    const enrolled = lockMembersOf(device(equipment_id)).flatMap(({ user_info, lock_list }) =>
      lock_list.map(({ info, types }) => ({ info, types, user_info })),
    )
    // The remote opening is appended to the reply and is not stored with a member.
    return { list: [...enrolled, REMOTE_OPENING] }
  },

  getMemberInfo: ({ equipment_user_id }, call) => findMember(call, equipment_user_id).member,

  addNewMember({ equipment_id, user_info }, { world, device }) {
    const equipment_user_id = world.nextId()
    // The name is checked while the argument is built, before push runs, so an empty name adds no
    // member.
    lockMembersOf(device(equipment_id)).push({
      equipment_user_id,
      user_info: checkedName(user_info),
      lock_list: [],
    })
    return { equipment_user_id }
  },

  editorMember({ equipment_user_id, user_info }, call) {
    findMember(call, equipment_user_id).member.user_info = checkedName(user_info)
  },

  deleteMember({ equipment_user_id }, call) {
    const { lock, member } = findMember(call, equipment_user_id)
    removeWhere(lockMembersOf(lock), (each) => each === member)
  },

  addLockID({ equipment_id, equipment_user_id, info, types, is_notice }, call) {
    const { lock, member } = findMember(call, equipment_user_id)
    // The member alone determines the lock; the sent equipment_id just has to agree with it.
    checkCopies(lock, { equipment_id }, 'equipment_id')
    if (types < 1 || types > 6) refuse('参数错误: types', MALFORMED)
    // The number check runs before push and thus compares with the records that were there before.
    member.lock_list.push({
      id: call.world.nextId(),
      types,
      info: checkedNumber(lock, info, types),
      is_notice,
    })
  },

  editorLockID({ id, equipment_id, info, is_notice }, call) {
    const { lock, record } = findUnlockId(call, id)
    checkCopies(lock, { equipment_id }, 'equipment_id')
    // The types of a record can't be edited, so the new number is checked against the types it
    // already has.
    Object.assign(record, { info: checkedNumber(lock, info, record.types, id), is_notice })
  },

  deleteLockID({ id }, call) {
    removeWhere(findUnlockId(call, id).member.lock_list, (each) => each.id === id)
  },
})
