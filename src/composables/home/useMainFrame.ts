import { computed, ref, watchEffect } from 'vue'
import { useAppEvent } from '@/composables/useAppEvent'
import { useTimers } from '@/composables/useTimers'
import { onPageShow, usePage } from '@/platform/pageStack'
import { isAppInFront } from '@/platform/system'
import { resumed } from '@/platform/update'
import { ask, QUIETLY, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { checkCurrentHome } from '@/utils/currentHome'
import { shownTab } from '@/utils/selfUpdate'
import { session } from '@/utils/session'
import { asText } from '@/utils/values'

/** Debounce: quick taps on the tabs send one request, this long after the last. */
const RETRY_DELAY = 500
/** For a tablet on the wall that nobody touches. */
const CHECK_PERIOD = 60_000
const USER_TAB = 3
const NO_HOME_LEFT = { title: '提示', content: '请先创建或绑定一个家庭!', showCancel: false }

async function fetchMissingHome(options?: AskOptions) {
  if (session.user.home !== '') return
  const askedWith = session.token
  const reply = await ask(cloudApi.getDefaultHome, {}, { tag: '[获取默认家庭信息:]', ...options })
  // A home that the user has made or joined in the meantime is not taken away again.
  if (reply && asText(reply.home) !== '' && session.user.home === '')
    session.applyHomeContext('default', reply, askedWith)
}

/**
 * The chosen tab, and whose home it shows. While the account has no current home, its default home is looked for;
 * a home that it has is checked whenever the user or the live socket comes back, and now and then between.
 */
export function useMainFrame() {
  const tabIndex = ref(resumed.place ?? 0)
  resumed.place = undefined
  watchEffect(() => (shownTab.index = tabIndex.value))
  const { isFront, showModal } = usePage()
  const taps = useTimers()

  async function check() {
    if (!isFront.value || !isAppInFront.value) return
    // Somebody may have let the user into a home.
    if (session.user.home === '') return fetchMissingHome(QUIETLY)
    const isLeft = await checkCurrentHome()
    if (isLeft && session.user.home === '') void showModal(NO_HOME_LEFT)
  }

  const lookForHome = () => (session.user.home === '' ? fetchMissingHome() : check())

  function chooseTab(index: number) {
    tabIndex.value = index
    taps.cancelAll()
    taps.after(RETRY_DELAY, lookForHome)
  }

  onPageShow(lookForHome)
  useAppEvent('socketConnect', check)
  useTimers().every(CHECK_PERIOD, check)

  /** Another home or role means other lists. "我的" follows by itself, and may hold a form. */
  const tabKey = computed(() => {
    const { home, home_role } = session.user
    return tabIndex.value === USER_TAB ? '' : `${home} ${home_role}`
  })

  return { tabIndex, tabKey, chooseTab }
}
