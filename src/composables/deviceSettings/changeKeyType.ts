import { askConfirm } from '@/composables/askConfirm'
import { showActionSheet } from '@/platform/feedback'
import type { Equipment, EquipmentAct } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isKeySetting, KEY_TYPES, SCENE_KEY } from '@/utils/deviceSettings/parameterRows'
import { namesRecord } from '@/utils/ids'
import { sayDone } from '@/utils/sayDone'
import { sameValue } from '@/utils/values'
import { askFunctionAnew } from './askFunctionAnew'

const LOSES_DEVICE = '修改按键类型后，按键下创建的设备将被删除。是否确定修改？'

/** Lets the user make a panel's key a plain switch or a scene switch; true when that was stored. */
export async function changeKeyType(panel: Equipment, key: EquipmentAct, { silently = false } = {}) {
  const index = await showActionSheet(KEY_TYPES.map(({ label }) => label))
  const now_type = KEY_TYPES[index ?? -1]?.value
  if (now_type === undefined) return false
  if (now_type === SCENE_KEY) {
    const current = await askFunctionAnew(panel, key)
    if (!current) return false
    if (namesRecord(current.subid) && !(await askConfirm(LOSES_DEVICE))) return false
  }
  const fields = { equipment_id: panel.equipment_id, num: key.num, now_type }
  if (!(await ask(cloudApi.functionalTypeConversion, fields))) return false
  // A setting may bear the key's number, and with a type it would pass for a key.
  for (const fn of panel.equipment_act.filter((each) => isKeySetting(each) && sameValue(each.num, key.num))) {
    fn.now_type = now_type
    // Its device is gone, so another can be made of it.
    if (now_type === SCENE_KEY) fn.subid = 0
  }
  if (!silently) sayDone('设置成功!', 2000)
  return true
}
