import { useIsGone } from './useIsGone'

/**
 * Tells a reply whether it is still wanted. `begin` starts a load and gives its `isCurrent`, which
 * turns false when a newer load begins or the screen is gone.
 */
export function useLatest() {
  let latest = 0
  const isGone = useIsGone()

  return function begin() {
    const own = ++latest
    return () => own === latest && !isGone()
  }
}
