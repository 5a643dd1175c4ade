import { toRaw, toValue, type MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'
import { takeValue } from '@/utils/cardState'
import { isSameFunction } from '@/utils/deviceFunctions'
import { sameValue } from '@/utils/values'
import { useReconnection } from './useAppEvent'
import { useFreshDevice } from './useFreshDevice'

/** Returns a function to fetch a device again and write its functions into the record that others hold too. */
export function useDeviceRefresh(held: MaybeRefOrGetter<Equipment>) {
  const read = useFreshDevice()

  return async function refresh() {
    const device = toValue(held)
    const fetched = await read(device.equipment_id)
    if (!fetched || !sameValue(fetched.equipment_id, device.equipment_id)) return

    device.status = fetched.status
    const known = [...device.equipment_act]
    // A known function keeps its record, which controls and pending commands hold.
    device.equipment_act = fetched.equipment_act.map((now) => {
      const at = known.findIndex((fn) => isSameFunction(fn, now))
      const [fn] = at < 0 ? [] : known.splice(at, 1)
      if (!fn) return toRaw(now)
      Object.assign(fn, { ...now, value: fn.value })
      if (now.value !== fn.value) takeValue(device, fn, now.value, 'reading')
      return toRaw(fn)
    })
  }
}

/** Once a lost socket is back, writes into the record what the device reported in the meantime. */
export function useMissedValues(device: MaybeRefOrGetter<Equipment>) {
  useReconnection(useDeviceRefresh(device))
}
