import { computed, shallowRef, watch } from 'vue'
import type { SocketMessage } from '@/types/frames'
import type { Equipment } from '@/types/records'
import { askDevices, QUIETLY, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { applyFrame, deviceIndex, takeReply } from '@/utils/deviceFrames'
import type { takeHeadStart } from '@/utils/headStart'
import { liveSocket } from '@/utils/websocket/websocket'
import { useAcceptedValues } from './useLiveFrames'
import { useOvertakingFrames } from './useOvertakingFrames'
import { useTimers } from './useTimers'

const READ_AGAIN_AFTER = 15_000

/** The home's devices, or those that the screen `keeps`. They stay live once `handleFrame` is given the frames. */
export function useLiveDevices({ keeps }: { keeps?: (device: Equipment) => boolean } = {}) {
  const arrived = shallowRef<Equipment[]>()
  const devices = computed(() => arrived.value ?? [])
  const begin = useOvertakingFrames()
  const timers = useTimers()

  // Indexed on arrival: the first frame is often the answer to a tap, and somebody is waiting for it.
  let index = deviceIndex([])
  watch(devices, (list) => (index = deviceIndex(list)), { flush: 'sync' })
  const handleFrame = (frame: SocketMessage) => applyFrame(index, frame)
  useAcceptedValues(devices)

  /** Returns all that the server listed; nothing when it failed or a newer request has begun. */
  async function read(tag: string, ahead?: ReturnType<typeof takeHeadStart>, asking?: AskOptions) {
    timers.cancelAll()
    const end = begin(ahead?.frames)
    const list =
      (ahead && (await ahead.devices)) ?? (await askDevices(cloudApi.getDeviceList, {}, { tag, ...asking }))
    const frames = end()
    // While the socket is open, no banner says that the cards are out of date, and no reconnection will read them.
    // Whoever has dropped the reply asks again by itself.
    if (frames && !list && arrived.value && !liveSocket.state && !asking?.isUnwanted?.()) {
      timers.after(READ_AGAIN_AFTER, () => void read(tag, undefined, { ...asking, ...QUIETLY }))
    }
    if (!frames || !list) return undefined
    arrived.value = keeps ? list.filter(keeps) : list
    takeReply(devices.value, frames, index)
    return list
  }

  return { arrived, devices, handleFrame, read }
}
