import { onScopeDispose } from 'vue'
import { usePage } from '@/platform/pageStack'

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

  return { show, hide }
}
