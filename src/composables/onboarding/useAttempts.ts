import { effectScope, onScopeDispose } from 'vue'
import { useLatest } from '@/composables/useLatest'
import { useMask } from '@/composables/useMask'
import { useTimers } from '@/composables/useTimers'
import { toast, type ToastOptions } from '@/platform/feedback'

export const HANDOVER_FAILED = '配网失败，请检查后重试!'
export const HANDOVER_DONE = '配网成功!'

export type Attempt = ReturnType<typeof createAttempt>

function createAttempt(isLatest: () => boolean, showMask: (text: string) => () => void) {
  const scope = effectScope(true)
  const timers = scope.run(useTimers) as ReturnType<typeof useTimers>
  let hideMask: (() => void) | undefined

  function end() {
    hideMask?.()
    scope.stop()
  }

  return {
    /** True, also after the end, until a newer attempt begins or the screen is unmounted. */
    isLatest,
    after: timers.after,
    every: timers.every,
    /** Like `step`, for a delay. */
    pause: (delay: number) => new Promise<void>((resolve) => timers.after(delay, resolve)),
    /** Never settles once the attempt has ended, so that whatever awaits it goes no further. */
    step: <Result>(work: Promise<Result>) =>
      new Promise<Result>((resolve, reject) =>
        work.then(
          (result) => scope.active && resolve(result),
          (failure) => scope.active && reject(failure),
        ),
      ),
    /** Blocks the screen with this text, in place of the attempt's last one. */
    mask: (text: string) => void (hideMask = showMask(text)),
    unmask: () => hideMask?.(),
    onEnd: (release: () => void) => scope.run(() => onScopeDispose(release)),
    end,
    endWith(text: string, look?: ToastOptions) {
      end()
      toast(text, look)
    },
  }
}

/**
 * One try at a time at handing a gateway the Wi-Fi. An attempt owns its timers, its mask and what it
 * has opened; its own end, a newer attempt and the end of the screen release them all.
 */
export function useAttempts() {
  const beginLatest = useLatest()
  const mask = useMask()
  let current: Attempt | undefined
  onScopeDispose(() => current?.end())

  return function begin() {
    current?.end()
    return (current = createAttempt(beginLatest(), mask.show))
  }
}
