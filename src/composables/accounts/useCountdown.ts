import { ref, shallowRef } from 'vue'
import { useTimers } from '@/composables/useTimers'

const SECONDS = 60

/** The wait between two verification codes. It runs for one form at a time: a start frees the other. */
export function useCountdown() {
  const timers = useTimers()
  const owner = shallowRef<object>()
  const seconds = ref(0)

  function start(form: object) {
    // By the clock, since timers sleep while the user fetches the code from another app.
    const end = Date.now() + SECONDS * 1000
    timers.cancelAll()
    owner.value = form
    seconds.value = SECONDS
    timers.every(1000, () => {
      seconds.value = Math.max(Math.round((end - Date.now()) / 1000), 0)
      if (seconds.value === 0) timers.cancelAll()
    })
  }

  return { start, secondsLeft: (form: object) => (owner.value === form ? seconds.value : 0) }
}

export type Countdown = ReturnType<typeof useCountdown>
