import { onScopeDispose } from 'vue'
import { usePage } from '@/platform/pageStack'

/** A tablet on the wall may have no back key, which alone leads out of a mask. */
const LONGEST_CHANGE = 5000

/** A screen's loading mask: one at a time, on its own page alone, and none outlives the screen. */
export function useMask() {
  const { showLoading } = usePage()
  let hideCurrent: (() => void) | undefined
  const hide = () => hideCurrent?.()
  onScopeDispose(hide)

  /** Returns a function that hides this mask, and never a newer one. */
  function show(text = 'loading...') {
    hide()
    return (hideCurrent = showLoading(text))
  }

  /** For a change that no second one should overtake, but that may stay unanswered. */
  function showBriefly() {
    const hideThis = show()
    setTimeout(hideThis, LONGEST_CHANGE)
    return hideThis
  }

  return { show, showBriefly, hide }
}
