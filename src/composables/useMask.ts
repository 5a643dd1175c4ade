import { onScopeDispose } from 'vue'
import { usePage } from '@/platform/pageStack'

/** A screen's loading mask: one at a time, on its own page alone, and none outlives the screen. */
export function useMask() {
  const { showLoading } = usePage()
  let hideCurrent: (() => void) | undefined
  const hide = () => hideCurrent?.()
  onScopeDispose(hide)

  /** Gives the way to end this very mask, which leaves a newer one standing. */
  function show(text = 'loading...') {
    hide()
    return (hideCurrent = showLoading(text))
  }

  return { show, hide }
}
