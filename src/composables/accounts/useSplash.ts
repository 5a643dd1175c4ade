import { ref } from 'vue'
import { frontRoute, preloadPage, usePage } from '@/platform/pageStack'
import { session } from '@/utils/session'

const ENTRY_PAGE = '/pages/login/login'

/** The splash of the entry page. Whoever is signed in goes on from it to the main frame. */
export function useSplash({ isSkipped }: { isSkipped: boolean }) {
  const page = usePage()
  const isShown = ref(!isSkipped)
  let hasEnded = false

  if (isShown.value && session.isLogin) void preloadPage(session.mainFrame)

  async function end() {
    if (hasEnded) return
    hasEnded = true
    if (session.isLogin) await page.replace(session.mainFrame, {}, { animation: 'fade-in' })
    // The main frame fades in over the splash. Only if it failed to load is there still a form to uncover.
    if (!session.isLogin || frontRoute() === ENTRY_PAGE) isShown.value = false
  }

  return { isShown, end }
}
