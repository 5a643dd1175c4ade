import * as v from 'valibot'
import { asReceived, fields, id, integer, noFields, text } from './common'

export const homeFields = {
  homeListPage: fields({ search: text, page: integer }),
  creatHome: fields({ home_name: text, project_id: id }),
  changeHome: fields({ home_id: id }),
  updateHome: fields({ home_id: id, home_name: text, project_id: id }),
  deleteHome: fields({ home_id: id }),
  homeCopy: fields({ home_id: id }),

  handOverHome: fields({ phone: text, home_id: id }),
  getDefaultHome: noFields,
  moveHomer: fields({ user_id: id }),
  addSubAccount: fields({ phone: text }),
  deleteSubAccount: fields({ id }),
  getSubAccountList: noFields,
  getSubAccountRoom: fields({ user_id: id }),
  /** `room_id` is the whole set of rooms that the member may use. */
  updateSubAccountRoomOwner: fields({ user_id: id, room_id: v.array(id) }),

  getProjectList: noFields,

  qrcodeAPI: fields({ home_id: asReceived }),
}
