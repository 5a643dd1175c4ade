import * as v from 'valibot'
import { asReceived, fields, integer, text, valueRangeEntries } from './common'

const deviceFunction = { equipment_id: integer, num: asReceived }

export const equipmentActFields = {
  infraredCustomButtonGet: fields({ equipment_id: integer }),
  functionalTypeConversion: fields({ ...deviceFunction, now_type: integer }),
  updateFuncNameByPanel: fields({ ...deviceFunction, show_name: text }),
  updateFallDownPushTime: fields({
    ...deviceFunction,
    is_set: integer,
    ref_num: v.optional(text),
    value_range: valueRangeEntries,
  }),
  getValueRangeDetail: fields(deviceFunction),
  setValueRangeDetail: fields({ equipment_act_id: integer, data_set: v.array(integer) }),
  /** Each entry is a scene's id, a background colour's and an icon's. */
  setSceneValueRangeDetail: fields({
    equipment_act_id: integer,
    data_set: v.array(v.strictTuple([integer, asReceived, asReceived])),
  }),
  configDataSync: fields({ equipment_id: integer, gateway_id: integer, ref_num: text, ui_types: text }),
}
