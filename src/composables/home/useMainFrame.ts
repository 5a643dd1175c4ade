import { ref, watchEffect } from 'vue'
import { useTimers } from '@/composables/useTimers'
import { resumed } from '@/platform/update'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { shownTab } from '@/utils/selfUpdate'
import { session } from '@/utils/session'
import { asText } from '@/utils/values'

/** Debounce: quick taps on the tabs send one request, this long after the last. */
const RETRY_DELAY = 500

async function fetchMissingHome() {
  if (session.user.home !== '') return
  const askedWith = session.token
  const reply = await ask(cloudApi.getDefaultHome, {}, { tag: '[获取默认家庭信息:]' })
  // A home that the user has made or joined in the meantime is not taken away again.
  if (reply && asText(reply.home) !== '' && session.user.home === '')
    session.applyHomeContext('default', reply, askedWith)
}

/** The chosen tab. While the account has no current home, its default home is looked for. */
export function useMainFrame() {
  const tabIndex = ref(resumed.place ?? 0)
  resumed.place = undefined
  watchEffect(() => (shownTab.index = tabIndex.value))
  const timers = useTimers()

  function chooseTab(index: number) {
    tabIndex.value = index
    timers.cancelAll()
    timers.after(RETRY_DELAY, fetchMissingHome)
  }

  void fetchMissingHome()
  return { tabIndex, chooseTab }
}
