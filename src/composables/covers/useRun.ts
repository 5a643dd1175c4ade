import { computed, reactive, ref, shallowRef } from 'vue'
import { useTimers } from '@/composables/useTimers'

export const TICK_MS = 100

/** What moves a picture. */
export interface Mover {
  readonly value: number
  /** Puts it somewhere at once. A running animation continues from there. */
  place(value: number): void
  /** Without a duration it moves by one each tick. */
  runTo(target: number, duration?: number): void
  stop(): void
}

/** Animates one part of a picture at constant speed (a "run"). `onRest` gets the value at which a run ended. */
export function useRun(onRest?: (value: number) => void) {
  const timers = useTimers()
  const value = ref(0)
  const cancel = shallowRef<() => void>()

  function stop() {
    if (!cancel.value) return
    cancel.value()
    cancel.value = undefined
    onRest?.(Math.round(value.value))
  }

  function runTo(target: number, duration?: number) {
    cancel.value?.()
    const step = duration === undefined ? 1 : Math.abs(target - value.value) / (duration / TICK_MS)
    function advance() {
      const left = target - value.value
      // No step at all means that it was there when it started.
      value.value = step > 0 && Math.abs(left) > step ? value.value + Math.sign(left) * step : target
      if (value.value === target) stop()
    }
    cancel.value = timers.every(TICK_MS, advance)
    if (duration === 0) advance()
  }

  return reactive({
    value,
    isRunning: computed(() => cancel.value !== undefined),
    place: (placed: number) => void (value.value = placed),
    runTo,
    stop,
  })
}

export type Run = ReturnType<typeof useRun>

/** Several layers that one motor moves. */
export function together(first: Mover, ...others: Mover[]): Mover {
  const all = [first, ...others]
  return {
    get value() {
      return first.value
    },
    place: (value) => all.forEach((each) => each.place(value)),
    runTo: (target, duration) => all.forEach((each) => each.runTo(target, duration)),
    stop: () => all.forEach((each) => each.stop()),
  }
}
