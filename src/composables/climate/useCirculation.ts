import { computed, ref } from 'vue'
import type { ClimateChoice } from './useClimateFunctions'

/**
 * A fresh-air unit's inner and outer circulation. Where its function names neither, the choice is only shown,
 * not sent.
 */
export function useCirculation(circulation: ClimateChoice) {
  const isMarkedInner = ref(false)
  const canCommand = computed(() => circulation.options.length > 0)

  const isCirculating = (name: string) =>
    canCommand.value ? circulation.current?.name === name : isMarkedInner.value === (name === '内循环')

  function circulate(name: string) {
    if (canCommand.value) circulation.choose(circulation.options.find((option) => option.name === name))
    else isMarkedInner.value = !isMarkedInner.value
  }

  return { isCirculating, circulate }
}
