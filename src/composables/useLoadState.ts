import { computed, ref } from 'vue'
import { useLatest } from './useLatest'

/** Why a list is empty, when it is. */
export type LoadState = 'loading' | 'loaded' | 'failed'

/** The state of the latest load. */
export function useLoadState(initial: LoadState = 'loaded') {
  const state = ref(initial)
  const begin = useLatest()

  /** Waits for an `ask`, and hands its content to `take` unless it failed or a newer request has begun. */
  async function follow<Content>(answer: Promise<Content | undefined>, take: (content: Content) => unknown) {
    const isCurrent = begin()
    state.value = 'loading'
    const content = await answer
    if (!isCurrent()) return
    state.value = content ? 'loaded' : 'failed'
    if (content) take(content)
  }

  return {
    state,
    isLoading: computed(() => state.value === 'loading'),
    hasFailed: computed(() => state.value === 'failed'),
    follow,
  }
}
