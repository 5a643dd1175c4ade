import { toValue, type MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'
import { askDevice } from '@/utils/ask'
import { takeValue } from '@/utils/cardState'
import { cloudApi } from '@/utils/cloudApi'
import { sameValue } from '@/utils/values'
import { useReconnection } from './useAppEvent'
import { useLatest } from './useLatest'

/** Gives the way to fetch a device again and write its values and ranges into the record that others hold too. */
export function useDeviceRefresh(held: MaybeRefOrGetter<Equipment>) {
  const begin = useLatest()

  return async function refresh() {
    const isCurrent = begin()
    const device = toValue(held)
    const before = device.equipment_act.map((fn) => ({ fn, value: fn.value }))
    const { equipment_id } = device
    const fetched = await askDevice(cloudApi.getDeviceDetail, { equipment_id }, { tag: '[设备详情]' })
    if (!fetched || !isCurrent()) return false

    for (const { fn, value } of before) {
      const now = fetched.equipment_act.find(({ equipment_act_id }) =>
        sameValue(equipment_act_id, fn.equipment_act_id),
      )
      if (!now) continue
      fn.value_range = now.value_range
      // A frame that came while the reply was on its way is the newer word.
      if (now.value !== value && fn.value === value) takeValue(device, fn, now.value)
    }
    return true
  }
}

/** Once a lost socket is back, writes into the record what the device reported in the meantime. */
export function useMissedValues(device: MaybeRefOrGetter<Equipment>) {
  const refresh = useDeviceRefresh(device)
  useReconnection(refresh)
}
