import { showModal, toast } from '@/platform/feedback'
import { checkPermission, NOT_ASKED_YET, openAppSettings, requestPermission } from '@/platform/permissions'
import { scanCode } from '@/platform/scanner'
import { system } from '@/platform/system'
import { readJoinCode } from '@/utils/accounts/joinCode'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { log } from '@/utils/log'
import { sayDone } from '@/utils/sayDone'
import { session } from '@/utils/session'

function cameraNotice(result: number) {
  if (!system.isPad) return '需要您授权相机权限，以便扫一扫二维码功能使用。'
  return result === NOT_ASKED_YET
    ? '需要您授权相机权限以便扫一扫二维码功能使用。'
    : '需要您开启相机权限以便扫一扫二维码功能使用。'
}

/** Android wants the user told why, before the system asks. After granting, the user taps again. */
async function mayUseCamera() {
  const result = system.platform === 'android' ? await checkPermission('CAMERA') : 0
  if (result >= 0) return true
  if (await showModal({ title: '提示', content: cameraNotice(result), confirmText: '设置' })) {
    if (result === NOT_ASKED_YET) await requestPermission('CAMERA')
    else openAppSettings()
  }
  return false
}

/** Scans a home's code, joins that home and makes it the current one. True when all that happened. */
export async function sweepCode({ album }: { album: boolean }) {
  if (!(await mayUseCamera())) return
  const scanned = await scanCode({ album })
  // Whoever holds the code can enter the home, so it stays out of the log.
  log('[扫码]: ', { length: scanned?.length ?? 0 })
  if (scanned === undefined) return

  const code = readJoinCode(scanned)
  if (code === 'empty') return
  if (code === 'invalid') return toast('扫码失败!', { icon: 'error' })
  log('[解密]: ', { page: code.page })

  const askedWith = session.token
  const context = await ask(
    cloudApi.qrcodeAPI,
    { url: code.page, data: { home_id: code.home } },
    { tag: '[二维码扫码]' },
  )
  if (!context) return
  const hasJoined = session.applyHomeContext('join', context, askedWith)
  if (hasJoined) sayDone('扫码成功!')
  else if (session.token === askedWith) toast('扫码失败!', { icon: 'error' })
  return hasJoined
}
