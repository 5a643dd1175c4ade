import type { Id } from '@/types/records'
import { askDevice } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { useFrameListener, writeFramesInto } from './useLiveFrames'
import { useOvertakingFrames } from './useOvertakingFrames'

/**
 * Gives the way to read a device, with the frames that overtook the reply written into it.
 * That gives nothing when it failed or a newer reading has begun.
 */
export function useFreshDevice(tag = '[设备详情]') {
  const overtaking = useOvertakingFrames()
  useFrameListener(overtaking.note)

  return async function read(equipment_id: Id) {
    const end = overtaking.begin()
    const fetched = await askDevice(cloudApi.getDeviceDetail, { equipment_id }, { tag })
    const frames = end()
    if (!frames || !fetched) return undefined
    frames.forEach(writeFramesInto([fetched]))
    return fetched
  }
}
