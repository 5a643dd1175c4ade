/*
 * Runs one recognition attempt at a time. `start` sets a time limit and asks the controller to
 * listen; the attempt then ends with a frame, a refusal, the time limit or `close`. Frames count
 * only while `isRunning` is true, so a late one changes nothing.
 */
import { reactive, ref } from 'vue'
import { useLatest } from '@/composables/useLatest'
import { useFrameListener } from '@/composables/useLiveFrames'
import { useTimers } from '@/composables/useTimers'
import { toast } from '@/platform/feedback'
import { readHexadecimal } from '@/utils/infrared/infraredCodes'
import { asText } from '@/utils/values'
import { useSuccessPause } from './useApplianceSaving'

const WAIT_MS = 20_000

interface RecognitionSteps<Found> {
  /** Makes the controller listen; returns whether it does. */
  listen: () => Promise<boolean>
  find: (libraryCode: number) => Found | undefined
  onFound: (found: Found) => void
}

/** Lets the controller recognise a remote's library code from its signal. */
export function useRecognition<Found>({ listen, find, onFound }: RecognitionSteps<Found>) {
  const isOpen = ref(false)
  const isRunning = ref(false)
  const wait = useTimers()
  const begin = useLatest()
  const tellSuccess = useSuccessPause()

  function stop() {
    isRunning.value = false
    wait.cancelAll()
  }

  function close() {
    stop()
    isOpen.value = false
  }

  async function start() {
    if (isRunning.value) return
    const isCurrent = begin()
    isRunning.value = true
    // The limit is set before `listen` is awaited, so the 20 seconds include the time that request
    // takes.
    wait.after(WAIT_MS, () => {
      stop()
      toast('识别失败!', { icon: 'error' })
    })
    // After `close` and a new `start`, a refusal of the older request must not stop the newer
    // attempt.
    if (!(await listen()) && isCurrent()) stop()
  }

  useFrameListener(({ action, payload }) => {
    if (action !== 'add_handset_fit' || !isRunning.value) return
    // Stopping first cancels the time limit, which would otherwise report a failure after the
    // answer.
    stop()
    const code = readHexadecimal(asText(payload.ir_code))
    const found = code === undefined ? undefined : find(code)
    // Without a match `isOpen` stays true, so the user can start again from the same place.
    if (!found) return toast('未识别到遥控器!')
    close()
    tellSuccess('识别成功!', () => onFound(found))
  })

  return reactive({ isOpen, isRunning, start, close, open: () => void (isOpen.value = true) })
}
