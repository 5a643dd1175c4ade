/*
 * Asks a music box for its song names and tracks the wait as a load state. The names arrive
 * through the callback given to `useSongNames`, apart from the result of the request itself, and a
 * timer bounds the wait.
 */
import { reactive, ref, shallowRef, watch, type Ref } from 'vue'
import type { LoadState } from '@/composables/useLoadState'
import { useSongNames } from '@/composables/useSongNames'
import { useTimers } from '@/composables/useTimers'
import type { Equipment } from '@/types/records'
import { isEmptyDevice } from '@/utils/deviceRecord'
import { FRAME_TIMEOUT } from '@/utils/liveFrames'
import { isMusicBox } from '@/utils/music/drivers'

/** The songs stored on a background-music box, asked for with every record of it. */
export function useSongList(device: Ref<Equipment>) {
  const names = shallowRef<string[]>([])
  const state = ref<LoadState>('loaded')
  const timers = useTimers()

  function endWait(outcome: LoadState) {
    timers.cancelAll()
    state.value = outcome
  }

  const askSongs = useSongNames((listed) => {
    names.value = listed
    endWait('loaded')
  })

  async function request() {
    if (isEmptyDevice(device.value) || !isMusicBox(device.value)) return
    timers.cancelAll()
    state.value = 'loading'
    timers.after(FRAME_TIMEOUT, () => endWait('failed'))
    // A request that fails ends the wait at once; otherwise the names or the timer end it.
    if (!(await askSongs(device.value))) endWait('failed')
  }

  // A new record of the same box keeps the names on show while they are asked for again.
  watch(
    () => device.value.equipment_id,
    () => (names.value = []),
  )
  watch(device, request, { immediate: true })

  return reactive({ names, state, request })
}
