import { computed, ref } from 'vue'
import { useMask } from '@/composables/useMask'
import { useTimers } from '@/composables/useTimers'
import { cameraList } from '@/utils/cameras/cameraList'

/** The time that the cameras of a page get to start, before the next page can be asked for. */
const START_TIME = 1000

/** The home's cameras as they were when the screen opened, `size` to a page. */
export function useCameraPages(size: number) {
  const cameras = cameraList.entries
  const pageCount = Math.ceil(cameras.length / size)
  const index = ref(0)
  const timers = useTimers()
  const mask = useMask()

  function watingTimer() {
    timers.cancelAll()
    timers.after(START_TIME, mask.show())
  }
  watingTimer()

  const canTurn = (step: number) => index.value + step >= 0 && index.value + step < pageCount

  return {
    index,
    pageCount,
    shown: computed(() => cameras.slice(index.value * size, (index.value + 1) * size)),
    canTurn,
    turn(step: 1 | -1) {
      if (!canTurn(step)) return
      watingTimer()
      index.value += step
    },
  }
}
