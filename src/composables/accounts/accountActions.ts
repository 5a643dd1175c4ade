// What the user pages do with one tap and keep no state for.
import { askConfirm } from '@/composables/askConfirm'
import { toast } from '@/platform/feedback'
import { ask, QUIETLY } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { storedClientId } from '@/utils/notifications'
import { session } from '@/utils/session'

export async function logOut({ stopsPush }: { stopsPush: boolean }) {
  if (!(await askConfirm('是否确定退出登录?'))) return
  // Sent while the token is still there, and not awaited: a dead network must not hold the user.
  if (stopsPush) void ask(cloudApi.enablePushNotifications, { status: 0, cid: storedClientId() }, QUIETLY)
  await session.end('logout')
}

export async function cancelAccount() {
  if (!(await askConfirm('是否确定注销账户?'))) return
  const { user } = session.user
  const isCancelled = await ask(cloudApi.cancelAccount, {})
  if (isCancelled && session.user.user === user) await session.end('cancellation')
}

export async function syncGatewayData() {
  const accepted = await ask(cloudApi.knxSyncInfo, {}, { refused: '请求失败', unanswered: false })
  if (accepted) toast('请求成功,请等待完成同步')
}
