import { computed, shallowRef } from 'vue'
import { useLatest } from '@/composables/useLatest'
import { writeFramesInto } from '@/composables/useLiveFrames'
import type { SocketMessage } from '@/types/frames'
import type { Equipment } from '@/types/records'
import { askDevices } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import type { takeHeadStart } from '@/utils/home/headStart'

/** The home's devices, or those that the screen `keeps`. They stay live once `hear` is given the frames. */
export function useLiveDevices({ keeps }: { keeps?: (device: Equipment) => boolean } = {}) {
  const arrived = shallowRef<Equipment[]>()
  const devices = computed(() => arrived.value ?? [])
  const begin = useLatest()

  const writeFrame = writeFramesInto(devices)
  /** A reply may be older than the frames that overtake it, so these are written again after it. */
  let overtaking: SocketMessage[] | undefined

  function hear(frame: SocketMessage) {
    overtaking?.push(frame)
    writeFrame(frame)
  }

  /** Gives all that the server listed; nothing when it failed or a newer reading has begun. */
  async function read(tag: string, ahead?: ReturnType<typeof takeHeadStart>) {
    const isCurrent = begin()
    const frames = (overtaking = ahead?.frames ?? [])
    const list = (ahead && (await ahead.devices)) ?? (await askDevices(cloudApi.getDeviceList, {}, { tag }))
    if (!isCurrent()) return undefined
    overtaking = undefined
    if (!list) return undefined
    arrived.value = keeps ? list.filter(keeps) : list
    frames.forEach(writeFrame)
    return list
  }

  return { arrived, devices, hear, read }
}
