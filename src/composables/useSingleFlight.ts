import { ref } from 'vue'

/** Runs an action once however fast the taps: calls made while it is under way do nothing. */
export function useSingleFlight<Arguments extends unknown[], Result>(
  action: (...given: Arguments) => Promise<Result>,
) {
  const isBusy = ref(false)

  async function run(...given: Arguments) {
    if (isBusy.value) return undefined
    isBusy.value = true
    try {
      return await action(...given)
    } finally {
      isBusy.value = false
    }
  }

  return { run, isBusy }
}
