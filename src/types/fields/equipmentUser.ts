import * as v from 'valibot'
import { fields, flag, id, integer, text } from './common'

const lock = { equipment_id: id }
const member = { equipment_user_id: id }

export const equipmentUserFields = {
  getMemberList: fields(lock),
  getAllMemberData: fields(lock),
  getMemberInfo: fields(member),
  addNewMember: fields({ ...lock, user_info: text }),
  editorMember: fields({ ...member, user_info: text }),
  deleteMember: fields(member),
  addLockID: fields({ ...lock, ...member, types: integer, info: text, is_notice: flag }),
  editorLockID: fields({ id, info: text, is_notice: flag, equipment_id: v.optional(id) }),
  deleteLockID: fields({ id }),
}
