import { shallowRef } from 'vue'
import { onPageShow } from '@/platform/pageStack'
import { askDevice } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { emptyDevice } from '@/utils/deviceRecord'
import { useAppEvent } from './useAppEvent'
import { useLatest } from './useLatest'

/** A device as the server has it, read again whenever its page is shown and after frames may have been missed. */
export function useDeviceDetail(equipment_id: number, tag = '[设备详情]') {
  const device = shallowRef(emptyDevice())
  const begin = useLatest()

  async function reload() {
    const isCurrent = begin()
    const fetched = await askDevice(cloudApi.getDeviceDetail, { equipment_id }, { tag })
    if (fetched && isCurrent()) device.value = fetched
  }

  onPageShow(reload)
  useAppEvent('socketConnect', (isLost) => void (isLost || reload()))
  return { device, reload }
}
