import type { Equipment } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isEmptyDevice } from '@/utils/deviceRecord'
import { asList, asText } from '@/utils/values'
import type { ApplianceType } from './applianceTypes'

interface KeyPress {
  num: string
  value: string
  /** The appliance isn't saved yet, and the record is its controller's. */
  isTrial: boolean
}

/** True when the key was accepted. */
export async function sendKey(device: Equipment, { num, value, isTrial }: KeyPress) {
  if (isEmptyDevice(device)) return false
  const fields = { equipment_id: isTrial ? 0 : device.equipment_id, ref_num: device.ref_num, num, value }
  return !!(await ask(cloudApi.controlInfrared, fields, { tag: '红外控制:' }))
}

/** Gives the controller a library code. The empty `brand_num` makes it listen for a remote instead. */
export async function matchRemote(controller: Equipment, { ir_types }: ApplianceType, brand_num: string) {
  const { equipment_id, ref_num } = controller
  const fields = { equipment_id, ref_num, ir_types, brand_num }
  return !!(await ask(cloudApi.matchingInfraredRemote, fields, { tag: '[匹配红外遥控器]' }))
}

/** The slots that hold learned buttons, or nothing when they can't be read. */
export async function askUsedSlots({ equipment_id }: Equipment) {
  const content = await ask(cloudApi.infraredCustomButtonGet, { equipment_id }, { tag: '[自定义按钮编号]' })
  return content && asList(content.list).map(asText)
}

/** Makes the controller keep the next signal that it sees in a slot. */
export async function startLearning({ equipment_id, ref_num }: Equipment, num: string) {
  const fields = { equipment_id, ref_num, num }
  return !!(await ask(cloudApi.addInfraredSingleButton, fields, { tag: '[添加单个红外按钮]' }))
}
