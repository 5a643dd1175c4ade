import { askConfirm } from '@/composables/askConfirm'
import { showActionSheet } from '@/platform/feedback'
import type { Equipment, EquipmentAct } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { KEY_TYPES, SCENE_KEY } from '@/utils/deviceSettings/parameterRows'
import { namesRecord } from '@/utils/ids'
import { sayDone } from '@/utils/sayDone'
import { sameValue } from '@/utils/values'

const LOSES_DEVICE = '修改按键类型后，按键下创建的设备将被删除。是否确定修改？'

interface KeyTypeOptions {
  /** Shows no success toast. */
  silently?: boolean
  /** The functions that take the new type when they bear the key's number; all by default. */
  among?: readonly EquipmentAct[]
}

/** Lets the user make a panel's key a plain switch or a scene switch; true when that was stored. */
export async function changeKeyType(
  panel: Equipment,
  key: EquipmentAct,
  { silently, among = panel.equipment_act }: KeyTypeOptions = {},
) {
  const index = await showActionSheet(KEY_TYPES.map(({ label }) => label))
  const now_type = KEY_TYPES[index ?? -1]?.value
  if (now_type === undefined) return false
  const warns = now_type === SCENE_KEY && namesRecord(key.subid)
  if (warns && !(await askConfirm(LOSES_DEVICE))) return false
  const fields = { equipment_id: panel.equipment_id, num: key.num, now_type }
  if (!(await ask(cloudApi.functionalTypeConversion, fields))) return false
  for (const fn of among.filter(({ num }) => sameValue(num, key.num))) {
    fn.now_type = now_type
    // Its device is gone, so another can be made of it.
    if (warns) fn.subid = 0
  }
  if (!silently) sayDone('设置成功!', 2000)
  return true
}
