import { onScopeDispose } from 'vue'

/** Returns a check, for use after an `await`, of whether the screen has been unmounted. */
export function useIsGone() {
  let isGone = false
  onScopeDispose(() => (isGone = true))
  return () => isGone
}
