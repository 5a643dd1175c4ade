// Guards before an action. Each tells the user when it says no.
import { toast } from '@/platform/feedback'
import { session } from './session'

/** True for the home's administrator. */
export function checkAdmin() {
  if (!session.isAdmin) toast('您没有此权限!')
  return session.isAdmin
}

/** True in cloud mode. */
export function checkOnline(refusal = '当前为离线模式!') {
  if (!session.user.online) toast(refusal)
  return session.user.online
}
