import { reactive } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { showModal, toast } from '@/platform/feedback'
import { onPageShow, relaunch } from '@/platform/pageStack'
import { formRules } from '@/utils/accounts/formRules'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { prepareToBeAway, sendNotifyUserCID, storedClientId } from '@/utils/notifications'
import { sayDone } from '@/utils/sayDone'
import { session } from '@/utils/session'
import { checkForm } from './checkForm'

/** The login form, filled in with whoever signed in last. */
export function useLogin() {
  const lastUser = session.user.user
  const fields = reactive({ phone: lastUser, password: '', code: '' })

  let offered = ''
  /** Also on the return from a page that has set a new password; what the user has typed stays. */
  async function offerPassword() {
    const password = await session.rememberedPassword()
    if (fields.phone === lastUser && fields.password === offered) fields.password = offered = password
  }
  if (lastUser !== '') onPageShow(offerPassword)
  // The bridge may have been away when the user signed out, and still sends the home's alarms.
  if (lastUser !== '') prepareToBeAway()

  const { run: submit } = useSingleFlight(async () => {
    if (!checkForm(formRules.login, fields)) return
    const { phone, password } = fields
    const reply = await ask(
      cloudApi.login,
      { phone, password, cid: storedClientId() },
      { tag: '[登录]', loading: '正在登录中...' },
    )
    if (!reply) return
    if (!session.signIn(phone, password, reply)) return toast('登录失败', { mask: true })

    const hasHome = session.user.home !== ''
    sayDone('登录成功!', 1500)
    await relaunch(session.mainFrame)
    sendNotifyUserCID()
    session.connect()
    if (!hasHome) void showModal({ title: '提示', content: '请先创建或绑定一个家庭!', showCancel: false })
  })

  return { fields, submit }
}
