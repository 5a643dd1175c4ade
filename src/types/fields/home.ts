import * as v from 'valibot'
import { asReceived, fields, integer, noFields, text } from './common'

export const homeFields = {
  homeListPage: fields({ search: text, page: integer }),
  creatHome: fields({ home_name: text, project_id: integer }),
  changeHome: fields({ home_id: integer }),
  updateHome: fields({ home_id: integer, home_name: text, project_id: integer }),
  deleteHome: fields({ home_id: integer }),
  homeCopy: fields({ home_id: integer }),

  handOverHome: fields({ phone: text, home_id: integer }),
  getDefaultHome: noFields,
  moveHomer: fields({ user_id: integer }),
  addSubAccount: fields({ phone: text }),
  deleteSubAccount: fields({ id: integer }),
  getSubAccountList: noFields,
  getSubAccountRoom: fields({ user_id: integer }),
  /** `room_id` is the whole set of rooms that the member may use. */
  updateSubAccountRoomOwner: fields({ user_id: integer, room_id: v.array(integer) }),

  getProjectList: noFields,

  qrcodeAPI: fields({ home_id: asReceived }),
}
