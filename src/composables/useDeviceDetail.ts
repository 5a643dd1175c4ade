import { shallowRef } from 'vue'
import { onPageShow } from '@/platform/pageStack'
import type { Id } from '@/types/records'
import { emptyDevice } from '@/utils/deviceRecord'
import { useReconnection } from './useAppEvent'
import { useFreshDevice } from './useFreshDevice'

/** A device as the server has it, read again whenever its page is shown and after frames may have been missed. */
export function useDeviceDetail(equipment_id: Id, tag?: string) {
  const device = shallowRef(emptyDevice())
  const read = useFreshDevice(tag)

  async function reload() {
    device.value = (await read(equipment_id)) ?? device.value
  }

  onPageShow(reload)
  useReconnection(reload)
  return { device, reload }
}
