import { watch } from 'vue'
import type { Equipment } from '@/types/records'
import { isEmptyDevice } from '@/utils/deviceRecord'
import { sendKey } from '@/utils/infrared/infraredRequests'
import type { RemoteKey } from '@/utils/infrared/keyTables'
import { log } from '@/utils/log'

export interface RemoteProps {
  /** The saved appliance; while a remote is only tried, its controller. */
  deviceData: Equipment
  /** False while the remote is tried before it is saved. */
  isControl?: boolean
  maintheme?: string
}

/** A standard remote. `onRecord` runs once, when the saved appliance has arrived. */
export function useRemote(props: RemoteProps, logTag: string, onRecord?: (saved: Equipment) => void) {
  watch(
    () => props.isControl && !isEmptyDevice(props.deviceData),
    (hasRecord) => {
      if (!hasRecord) return
      log(logTag, props.deviceData)
      onRecord?.(props.deviceData)
    },
    { immediate: true },
  )

  const press = ({ num }: RemoteKey, value = '00') =>
    sendKey(props.deviceData, { num, value, isTrial: !props.isControl })
  return { press }
}
