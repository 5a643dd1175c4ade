import { onScopeDispose } from 'vue'

/** Gives the test, for whatever has waited, of whether its screen has gone meanwhile. */
export function useIsGone() {
  let isGone = false
  onScopeDispose(() => (isGone = true))
  return () => isGone
}
