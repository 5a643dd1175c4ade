import { onScopeDispose } from 'vue'
import { usePage } from '@/platform/pageStack'
import { system } from '@/platform/system'
import { useTimers } from './useTimers'

/** A tablet on the wall may have no back key, which alone leads out of a mask. */
const LONGEST_ON_PAD = 5000

/** A screen's loading mask: one at a time, on its own page alone, and none outlives the screen. */
export function useMask() {
  const { showLoading } = usePage()
  const timers = useTimers()
  let hideCurrent: (() => void) | undefined
  const hide = () => hideCurrent?.()
  onScopeDispose(hide)

  /** Returns a function that hides this mask, and never a newer one. */
  function show(text = 'loading...') {
    hide()
    return (hideCurrent = showLoading(text))
  }

  /** For a request that no second one should overtake. On a pad it ends by itself, and then calls `onEnd`. */
  function showBriefly(onEnd?: () => unknown) {
    const hideThis = show()
    const cancel = timers.after(LONGEST_ON_PAD, () => {
      if (!system.isPad) return
      hideThis()
      onEnd?.()
    })
    return () => {
      cancel()
      hideThis()
    }
  }

  return { show, showBriefly, hide }
}
