import type { Id } from '@/types/records'
import { askDevice } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { takeReply } from '@/utils/deviceFrames'
import { useOvertakingFrames } from './useOvertakingFrames'

/**
 * Returns a function that fetches a device and re-applies the frames that arrived before the reply. It
 * resolves to nothing when it failed or a newer request has begun.
 */
export function useFreshDevice(tag = '[设备详情]') {
  const begin = useOvertakingFrames()

  return async function read(equipment_id: Id) {
    const end = begin()
    const fetched = await askDevice(cloudApi.getDeviceDetail, { equipment_id }, { tag })
    const frames = end()
    if (!frames || !fetched) return undefined
    takeReply([fetched], frames)
    return fetched
  }
}
