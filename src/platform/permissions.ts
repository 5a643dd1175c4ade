import { toast } from './feedback'

/** Android's names, without "android.permission.". */
type Permission = 'CAMERA' | 'RECORD_AUDIO'

const BROWSER_NAMES: Record<Permission, string> = {
  CAMERA: 'camera',
  RECORD_AUDIO: 'microphone',
}

/** What `checkPermission` gives while the user can still be asked. */
export const NOT_ASKED_YET = -1

/** 0 when it is held, -1 when the user can be asked for it, -2 when only the settings can grant it. */
export async function checkPermission(permission: Permission) {
  try {
    const { state } = await navigator.permissions.query({ name: BROWSER_NAMES[permission] as PermissionName })
    return { granted: 0, prompt: NOT_ASKED_YET, denied: -2 }[state]
  } catch {
    return NOT_ASKED_YET
  }
}

/** Asks the user, unless it is decided already, and returns whether it is held now. */
export async function requestPermission(permission: Permission) {
  if ((await checkPermission(permission)) === 0) return true
  // A browser asks only when the facility is used.
  try {
    const wanted = permission === 'CAMERA' ? { video: true } : { audio: true }
    const stream = await navigator.mediaDevices.getUserMedia(wanted)
    stream.getTracks().forEach((track) => track.stop())
    return true
  } catch {
    return false
  }
}

/** Leads to where a refused permission is granted. A page can't open the browser's settings, so it says the way. */
export function openAppSettings() {
  toast('请在浏览器的网站设置中开启权限', { duration: 3000 })
}
