import { onScopeDispose, ref } from 'vue'
import { preloadPage, usePage } from '@/platform/pageStack'
import { resumed } from '@/platform/update'
import { askDevicesAhead, socketSettled } from '@/utils/headStart'
import { session } from '@/utils/session'

/** The splash of the entry page. Whoever is signed in goes on from it to the main frame. */
export function useSplash({ isSkipped }: { isSkipped: boolean }) {
  const page = usePage()
  const isShown = ref(!isSkipped)
  let hasEnded = false

  const leadsHome = isShown.value && session.isLogin
  if (leadsHome) void preloadPage(session.mainFrame)
  const dropHeadStart = leadsHome ? askDevicesAhead() : undefined
  const readiness = leadsHome ? socketSettled() : undefined
  // This page unmounts before the home screen mounts, so after `end` the prefetch has to outlive it.
  onScopeDispose(() => hasEnded || dropHeadStart?.())

  async function end() {
    if (hasEnded) return
    hasEnded = true
    await readiness
    if (session.isLogin) await page.replace(session.mainFrame, {}, { animation: 'fade-in' })
    dropHeadStart?.()
    // Also when the main frame failed to load: the user then gets the login form.
    isShown.value = false
  }

  // No splash after a restart for an update: the user didn't start the app.
  if (leadsHome && resumed.place !== undefined) void end()

  return { isShown, leadsHome, end }
}
