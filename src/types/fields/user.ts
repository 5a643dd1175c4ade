import { fields, flag, noFields, text } from './common'

export const userFields = {
  login: fields({ phone: text, password: text, cid: text }),
  register: fields({ phone: text, user_name: text, code: text, password: text }),
  getVerCode: fields({ phone: text }),
  getResetCode: fields({ phone: text }),
  resetPassword: fields({ phone: text, code: text, password: text }),
  /** 1 moves the account to the test cloud, 0 back to production. */
  userTestOs: fields({ types: flag }),
  usergwIp: noFields,
  knxSyncInfo: noFields,
  debugPermissionValidation: fields({ phone: text, password: text }),
  debugOpen: fields({ types: flag }),
  cancelAccount: noFields,
  cUserHome: noFields,

  sendUserCID: fields({ cid: text }),
  enablePushNotifications: fields({ status: flag, cid: text }),
}
