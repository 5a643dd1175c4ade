import { shallowRef } from 'vue'
import { onPageShow } from '@/platform/pageStack'
import type { Equipment } from '@/types/records'
import { emptyDevice, isEmptyDevice, openedDevice } from '@/utils/deviceRecord'
import { useReconnection } from './useAppEvent'
import { useFreshDevice } from './useFreshDevice'
import { useAcceptedValues } from './useLiveFrames'

/**
 * A device as the server has it, read again whenever its page is shown and after frames may have been missed.
 * While it can't be read, the record with which the page was opened is better than none.
 */
export function useDeviceDetail(opened: Equipment, tag?: string) {
  const device = shallowRef(emptyDevice())
  const read = useFreshDevice(tag)

  async function reload() {
    const fetched = await read(opened.equipment_id)
    if (fetched) device.value = fetched
    else if (isEmptyDevice(device.value)) device.value = openedDevice(opened)
  }

  onPageShow(reload)
  useReconnection(reload)
  useAcceptedValues(() => [device.value])
  return device
}
