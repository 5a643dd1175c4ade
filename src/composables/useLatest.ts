import { useIsGone } from './useIsGone'

/**
 * Guards against stale replies. `begin` starts a load and returns its `isCurrent`, which turns false when a
 * newer load begins or the screen is unmounted.
 */
export function useLatest() {
  let latest = 0
  const isGone = useIsGone()

  return function begin() {
    const own = ++latest
    return () => own === latest && !isGone()
  }
}
