import { computed, shallowRef, watch } from 'vue'
import type { SocketMessage } from '@/types/frames'
import type { Equipment } from '@/types/records'
import { askDevices } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { applyFrame, deviceIndex } from '@/utils/deviceFrames'
import type { takeHeadStart } from '@/utils/headStart'
import { useOvertakingFrames } from './useOvertakingFrames'

/** The home's devices, or those that the screen `keeps`. They stay live once `hear` is given the frames. */
export function useLiveDevices({ keeps }: { keeps?: (device: Equipment) => boolean } = {}) {
  const arrived = shallowRef<Equipment[]>()
  const devices = computed(() => arrived.value ?? [])
  const overtaking = useOvertakingFrames()

  // Indexed on arrival: the first frame is often the answer to a tap, and somebody is waiting for it.
  let index = deviceIndex([])
  watch(devices, (list) => (index = deviceIndex(list)), { flush: 'sync' })
  const writeFrame = (frame: SocketMessage) => applyFrame(index, frame)

  function hear(frame: SocketMessage) {
    overtaking.note(frame)
    writeFrame(frame)
  }

  /** Gives all that the server listed; nothing when it failed or a newer reading has begun. */
  async function read(tag: string, ahead?: ReturnType<typeof takeHeadStart>) {
    const end = overtaking.begin(ahead?.frames)
    const list = (ahead && (await ahead.devices)) ?? (await askDevices(cloudApi.getDeviceList, {}, { tag }))
    const frames = end()
    if (!frames || !list) return undefined
    arrived.value = keeps ? list.filter(keeps) : list
    frames.forEach(writeFrame)
    return list
  }

  return { arrived, devices, hear, read }
}
