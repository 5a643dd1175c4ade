import type { Equipment } from '@/types/records'
import { ask } from './ask'
import { cloudApi } from './cloudApi'

/** Shows a device on the home screens or hides it. The record follows when that was accepted. */
export async function setShown(device: Equipment, isShown: boolean) {
  const { equipment_id, ref_num, gateway_id } = device
  const fields = { equipment_id, ref_num, gateway_id, equipment_show: isShown ? 1 : 0 } as const
  if (await ask(cloudApi.showZhGatewaySubDevice, fields, { tag: '[设置设备隐藏或显示]' }))
    device.equipment_show = fields.equipment_show
}
