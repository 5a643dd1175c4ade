import { shallowRef } from 'vue'
import { onPageShow } from '@/platform/pageStack'
import type { SocketMessage } from '@/types/frames'
import { askDevice } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { emptyDevice } from '@/utils/deviceRecord'
import { useAppEvent } from './useAppEvent'
import { useLatest } from './useLatest'
import { useFrameListener, writeFramesInto } from './useLiveFrames'

/** A device as the server has it, read again whenever its page is shown and after frames may have been missed. */
export function useDeviceDetail(equipment_id: number, tag = '[设备详情]') {
  const device = shallowRef(emptyDevice())
  const begin = useLatest()

  /** A reply may be older than the frames that overtake it, so these are written after it. */
  let overtaking: SocketMessage[] | undefined
  useFrameListener((frame) => overtaking?.push(frame))

  async function reload() {
    const isCurrent = begin()
    const frames: SocketMessage[] = (overtaking = [])
    const fetched = await askDevice(cloudApi.getDeviceDetail, { equipment_id }, { tag })
    if (!isCurrent()) return
    overtaking = undefined
    if (!fetched) return
    frames.forEach(writeFramesInto([fetched]))
    device.value = fetched
  }

  onPageShow(reload)
  useAppEvent('socketConnect', (isLost) => void (isLost || reload()))
  return { device, reload }
}
