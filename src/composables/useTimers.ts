import { onScopeDispose } from 'vue'

/** Timers that end with their screen; none starts once the screen is gone. Each returns its cancel function. */
export function useTimers() {
  const running = new Set<() => void>()
  let isGone = false

  function start(delay: number, action: () => void, repeats: boolean) {
    if (isGone) return () => undefined
    const cancel = () => {
      clearInterval(timer)
      running.delete(cancel)
    }
    const timer = setInterval(() => {
      if (!repeats) cancel()
      action()
    }, delay)
    running.add(cancel)
    return cancel
  }

  const cancelAll = () => running.forEach((cancel) => cancel())
  onScopeDispose(() => {
    isGone = true
    cancelAll()
  })

  return {
    after: (delay: number, action: () => void) => start(delay, action, false),
    every: (period: number, action: () => void) => start(period, action, true),
    cancelAll,
  }
}
