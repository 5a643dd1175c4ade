import { reactive, ref, shallowRef, watch, type Ref } from 'vue'
import { useSongNames } from '@/composables/useSongNames'
import { useTimers } from '@/composables/useTimers'
import type { Equipment } from '@/types/records'
import { isEmptyDevice } from '@/utils/deviceRecord'
import { FRAME_PATIENCE } from '@/utils/liveFrames'
import { isMusicBox } from '@/utils/music/drivers'

/** The songs stored on a background-music box, asked for with every record of it. */
export function useSongList(device: Ref<Equipment>) {
  const names = shallowRef<string[]>([])
  const isLoading = ref(false)
  const timers = useTimers()

  function endWait() {
    timers.cancelAll()
    isLoading.value = false
  }

  const askSongs = useSongNames((listed) => {
    names.value = listed
    endWait()
  })

  async function request() {
    if (isEmptyDevice(device.value) || !isMusicBox(device.value)) return
    endWait()
    isLoading.value = true
    timers.after(FRAME_PATIENCE, endWait)
    if (!(await askSongs(device.value))) endWait()
  }

  watch(
    () => device.value.equipment_id,
    () => (names.value = []),
  )
  watch(device, request, { immediate: true })

  return reactive({ names, isLoading, request })
}
