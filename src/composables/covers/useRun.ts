import { computed, reactive, ref, shallowRef } from 'vue'
import { useTimers } from '@/composables/useTimers'

export const TICK_MS = 100

/** What moves a picture. */
export interface Mover {
  /** Where it stands; nothing while nobody knows. */
  readonly position: number | undefined
  /** Ends the animation and puts it somewhere at once. */
  place(position: number | undefined): void
  /** Without a duration it moves by one each tick. */
  runTo(target: number, duration?: number): void
  stop(): void
}

/** Where a part is drawn, faintly, whose position nobody knows. */
const SOMEWHERE = 50

/** Animates one part of a picture at constant speed (a "run"). `onRest` gets the position at which a run ended. */
export function useRun(onRest?: (position: number | undefined) => void) {
  const timers = useTimers()
  const value = ref(0)
  const isKnown = ref(true)
  const position = computed(() => (isKnown.value ? value.value : undefined))
  const cancel = shallowRef<() => void>()

  function stop() {
    if (!cancel.value) return
    cancel.value()
    cancel.value = undefined
    onRest?.(position.value && Math.round(position.value))
  }

  function place(placed: number | undefined) {
    value.value = placed ?? SOMEWHERE
    isKnown.value = placed !== undefined
    stop()
  }

  function runTo(target: number, duration?: number) {
    cancel.value?.()
    const step = duration === undefined ? 1 : Math.abs(target - value.value) / (duration / TICK_MS)
    function advance() {
      const left = target - value.value
      // No step at all means that it was there when it started.
      value.value = step > 0 && Math.abs(left) > step ? value.value + Math.sign(left) * step : target
      if (value.value === target) place(target)
    }
    cancel.value = timers.every(TICK_MS, advance)
    if (duration === 0) advance()
  }

  return reactive({
    /** Where it is drawn. */
    value,
    position,
    isRunning: computed(() => cancel.value !== undefined),
    place,
    runTo,
    stop,
  })
}

export type Run = ReturnType<typeof useRun>

/** Several layers that one motor moves. */
export function together(first: Mover, ...others: Mover[]): Mover {
  const all = [first, ...others]
  return {
    get position() {
      return first.position
    },
    place: (position) => all.forEach((each) => each.place(position)),
    runTo: (target, duration) => all.forEach((each) => each.runTo(target, duration)),
    stop: () => all.forEach((each) => each.stop()),
  }
}
