import { shallowRef } from 'vue'
import { onPageShow } from '@/platform/pageStack'
import type { Id } from '@/types/records'
import { askDevice } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { emptyDevice } from '@/utils/deviceRecord'
import { useReconnection } from './useAppEvent'
import { useFrameListener, writeFramesInto } from './useLiveFrames'
import { useOvertakingFrames } from './useOvertakingFrames'

/** A device as the server has it, read again whenever its page is shown and after frames may have been missed. */
export function useDeviceDetail(equipment_id: Id, tag = '[设备详情]') {
  const device = shallowRef(emptyDevice())
  const overtaking = useOvertakingFrames()
  useFrameListener(overtaking.note)

  async function reload() {
    const end = overtaking.begin()
    const fetched = await askDevice(cloudApi.getDeviceDetail, { equipment_id }, { tag })
    const frames = end()
    if (!frames || !fetched) return
    frames.forEach(writeFramesInto([fetched]))
    device.value = fetched
  }

  onPageShow(reload)
  useReconnection(reload)
  return { device, reload }
}
