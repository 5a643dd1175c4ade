import { toast } from '@/platform/feedback'
import { ask } from './ask'
import { cloudApi } from './cloudApi'
import { session } from './session'

/** Lets an engineer's account switch engineer mode on for whoever is signed in. Returns whether it did. */
export async function verifyEngineer(phone: string, password: string) {
  if (!(await isEngineerAccount(phone, password))) return false
  session.patch({ debugging: true })
  toast('已开启调试权限!')
  return true
}

/** Only asks the cloud: the login record stays as it is. */
export async function isEngineerAccount(phone: string, password: string) {
  const isSameSignIn = session.watchSignIn()
  return !!(await ask(cloudApi.debugPermissionValidation, { phone, password })) && isSameSignIn()
}
