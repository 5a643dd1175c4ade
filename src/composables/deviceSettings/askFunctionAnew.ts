import type { Equipment, EquipmentAct } from '@/types/records'
import { askDevice } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { sameValue } from '@/utils/values'

/** A function as the server has it now; nothing when that can't be read. Another phone may have changed it. */
export async function askFunctionAnew(
  { equipment_id }: Pick<Equipment, 'equipment_id'>,
  { is_set, num }: Pick<EquipmentAct, 'is_set' | 'num'>,
) {
  const device = await askDevice(cloudApi.getDeviceDetail, { equipment_id }, { tag: '[设备详情]' })
  return device?.equipment_act.find((fn) => fn.is_set === is_set && sameValue(fn.num, num))
}
