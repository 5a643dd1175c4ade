// Who may do what. The `check…` guards run before an action, and tell the user when they say no.
import { toast } from '@/platform/feedback'
import { session } from './session'

/** An engineer's own account, or any account for which an engineer has switched the mode on. */
export const isInEngineerMode = () => session.isEngineer || session.user.debugging

/** Devices are added and set up by the administrator, through the cloud, and never in a KNX home. */
export const maySetUpDevices = () => session.isAdmin && session.user.online && !session.isKnx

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
