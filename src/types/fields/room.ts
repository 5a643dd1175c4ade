import * as v from 'valibot'
import { fields, integer, noFields, text } from './common'

export const roomFields = {
  getFloorList: noFields,
  getRoomList: fields({ user_id: v.optional(integer), home_role: v.optional(integer) }),
  addRoom: fields({ room_name: text }),
  editorRoom: fields({ room_id: integer, room_name: text }),
  deleteRoom: fields({ room_id: integer }),
}
