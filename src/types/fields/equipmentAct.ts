import * as v from 'valibot'
import { asReceived, fields, id, integer, text, valueRangeEntries } from './common'

const deviceFunction = { equipment_id: id, num: asReceived }

export const equipmentActFields = {
  infraredCustomButtonGet: fields({ equipment_id: id }),
  functionalTypeConversion: fields({ ...deviceFunction, now_type: integer }),
  updateFuncNameByPanel: fields({ ...deviceFunction, show_name: text }),
  updateFallDownPushTime: fields({
    ...deviceFunction,
    is_set: integer,
    ref_num: v.optional(text),
    value_range: valueRangeEntries,
  }),
  getValueRangeDetail: fields(deviceFunction),
  setValueRangeDetail: fields({ equipment_act_id: id, data_set: v.array(id) }),
  /** Each entry is a scene's id, a background colour's and an icon's. */
  setSceneValueRangeDetail: fields({
    equipment_act_id: id,
    data_set: v.array(v.strictTuple([id, asReceived, asReceived])),
  }),
  configDataSync: fields({ equipment_id: id, gateway_id: id, ref_num: text, ui_types: text }),
}
