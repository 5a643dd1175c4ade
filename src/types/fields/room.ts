import * as v from 'valibot'
import { fields, id, integer, noFields, text } from './common'

export const roomFields = {
  getFloorList: noFields,
  getRoomList: fields({ user_id: v.optional(id), home_role: v.optional(integer) }),
  addRoom: fields({ room_name: text }),
  editorRoom: fields({ room_id: id, room_name: text }),
  deleteRoom: fields({ room_id: id }),
}
