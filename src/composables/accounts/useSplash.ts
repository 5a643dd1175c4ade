import { ref } from 'vue'
import { preloadPage, usePage } from '@/platform/pageStack'
import { session } from '@/utils/session'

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
    // Also when the main frame failed to load: the form is then the way on.
    isShown.value = false
  }

  return { isShown, end }
}
