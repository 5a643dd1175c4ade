import type { Equipment } from '@/types/records'
import { askDevice } from '@/utils/ask'
import { takeValue } from '@/utils/cardState'
import { cloudApi } from '@/utils/cloudApi'
import { useAppEvent } from './useAppEvent'
import { useLatest } from './useLatest'

/** Once a lost socket is back, writes into the record what the device reported in the meantime. */
export function useMissedValues(device: Equipment) {
  const begin = useLatest()

  async function catchUp() {
    const isCurrent = begin()
    const before = device.equipment_act.map((fn) => ({ fn, value: fn.value }))
    const { equipment_id } = device
    const fetched = await askDevice(cloudApi.getDeviceDetail, { equipment_id }, { tag: '[设备详情]' })
    if (!fetched || !isCurrent()) return

    for (const { fn, value } of before) {
      const now = fetched.equipment_act.find(
        ({ equipment_act_id }) => equipment_act_id === fn.equipment_act_id,
      )
      // A frame that came while the reply was on its way is the newer word.
      if (now && now.value !== value && fn.value === value) takeValue(device, fn, now.value)
    }
  }

  useAppEvent('socketConnect', (isLost) => void (isLost || catchUp()))
}
