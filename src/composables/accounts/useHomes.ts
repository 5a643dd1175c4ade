import { ref, watch } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { useIsGone } from '@/composables/useIsGone'
import { showActionSheet, showInput, toast } from '@/platform/feedback'
import { failureText } from '@/platform/http'
import { relaunchBelow } from '@/platform/pageStack'
import type { HomeItem } from '@/types/homes'
import type { HomeContextReply } from '@/types/records'
import type { Offer } from '@/utils/accounts/homeOffers'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { asPhoneNumber } from '@/utils/phoneNumber'
import { session } from '@/utils/session'
import type { HomeChange } from '@/utils/sessionRules'
import { sameValue } from '@/utils/values'
import { useHomeList } from './useHomeList'
import { useHomeProjects } from './useHomeProjects'

type Context = Partial<HomeContextReply>

interface HomesOptions {
  remembersCurrent: boolean
  /** When the reply to a delete becomes the app's home context. */
  followsDelete: 'whenReplyNamesHome' | 'whenCurrent'
  handOverPlaceholder: string
  onHomeChanged(change: HomeChange): void
}

const LONGEST_NAME = 30
const sayMaking = () => toast('正在创建家庭...')

/** Whoever leaves the screen and comes back must not make the home again while its reply is under way. */
const isMaking = ref(false)

const askName = (title: string, value = '') =>
  showInput({ title, value, placeholder: '请输入家庭名称', maxLength: LONGEST_NAME })

/** Shows the offers as a sheet and returns the chosen one's action. */
export async function chooseOffer<Action>(title: string, offers: Offer<Action>[]) {
  const labels = offers.map(({ label }) => label)
  return offers[(await showActionSheet(labels, title)) ?? -1]?.action
}

/** Home management: the list, and everything that can be done to a home on it. */
export function useHomes(options: HomesOptions) {
  const list = useHomeList(options)
  const projects = useHomeProjects(list.reload)
  const isGone = useIsGone()
  let switches = 0

  function apply(change: HomeChange, context: Context, askedWith: string) {
    const leftHome = session.user.home
    if (!session.applyHomeContext(change, context, askedWith)) return
    if (!isGone()) options.onHomeChanged(change)
    // Whatever the user has opened in the meantime still shows the home that was left.
    else if (session.user.home !== leftHome) void relaunchBelow(session.mainFrame)
  }

  function finish(success?: string, duration = 2000) {
    if (success) toast(success, { icon: 'success', duration })
    if (!isGone()) void list.reload()
  }

  /** A request that went unanswered may have been carried out, and a refused one may name a home that is gone. */
  const change: typeof ask = async (...request) => {
    const content = await ask(...request)
    if (!content && !isGone()) void list.reload()
    return content
  }

  /** Makes one home at a time. No mask: a lost reply would hold up the whole app. */
  async function make(request: () => Promise<unknown>) {
    sayMaking()
    isMaking.value = true
    await request().finally(() => (isMaking.value = false))
  }
  watch(isMaking, (isBusy) => void (isBusy || list.reload()))

  async function create() {
    if (isMaking.value) return sayMaking()
    const home_name = await askName('创建家庭')
    if (home_name === undefined) return
    await make(async () => {
      const askedWith = session.token
      const context = await ask(cloudApi.creatHome, { home_name, project_id: 0 })
      if (!context) return
      if (session.user.home === '') apply('create', context, askedWith)
      toast('创建成功!', { icon: 'success' })
    })
  }

  async function rename({ home_id, project_id, home_name: oldName }: HomeItem) {
    const home_name = await askName('修改家庭', oldName)
    if (home_name === undefined) return
    if (await change(cloudApi.updateHome, { home_id, home_name, project_id })) finish('修改成功!')
  }

  async function switchTo({ home_id, home_name }: HomeItem) {
    if (sameValue(home_id, list.currentId) || !(await askConfirm(`是否确定切换到"${home_name}"？`))) return
    const askedWith = session.token
    const own = ++switches
    const context = await ask(cloudApi.changeHome, { home_id })
    // The user has chosen another home while the server took its time.
    if (!context || own !== switches) return
    if (!context.token) return toast('切换失败')
    apply('switch', context, askedWith)
    finish()
  }

  async function remove({ home_id, home_name, home }: HomeItem) {
    if (!(await askConfirm(`是否确定删除 "${home_name}" ？`))) return
    const askedWith = session.token
    const context = await change(cloudApi.deleteHome, { home_id })
    if (!context) return
    const applies = options.followsDelete === 'whenCurrent' ? home === session.user.home : 'home' in context
    if (applies) apply('delete', context, askedWith)
    finish('删除成功!', 1500)
  }

  async function handOver({ home_id }: Pick<HomeItem, 'home_id'>) {
    const placeholder = options.handOverPlaceholder
    const typed = await showInput({ title: '移交家庭', placeholder, maxLength: LONGEST_NAME })
    if (typed === undefined) return
    const askedWith = session.token
    const context = await change(cloudApi.handOverHome, { phone: asPhoneNumber(typed), home_id })
    if (!context) return
    if ('home' in context) apply('handOver', context, askedWith)
    finish('移交成功!', 1500)
  }

  async function copy({ home_id }: HomeItem) {
    if (isMaking.value) return sayMaking()
    await make(async () => {
      const isCopied = await ask(cloudApi.homeCopy, { home_id }, { unanswered: failureText })
      if (isCopied) toast('复制成功!', { icon: 'success', duration: 1500 })
    })
  }

  const actions = { joinProject: projects.open, switchTo, rename, copy, handOver, remove }
  return { list, projects, create, actions }
}
