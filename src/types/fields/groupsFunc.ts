import * as v from 'valibot'
import { asReceived, fields, flag, id, integer, noFields, text, valueRangeEntries } from './common'

const scene = { groups_func_id: id }
const weekly = v.array(v.pipe(integer, v.minValue(1), v.maxValue(7)))
const time = v.pipe(text, v.regex(/^\d\d:\d\d$/, 'Expected a time such as "07:30"'))

// Items go back with whatever else the server gave them, so further fields are let through.
const item = v.object({
  id,
  is_condition: flag,
  func_type: integer,
  gle: text,
  value: text,
  equipment_id: id,
  num: asReceived,
  is_set: integer,
  value_range: v.union([text, valueRangeEntries]),
  sort: integer,
  timer: integer,
})

const wholeScene = fields({
  ...scene,
  groups_func_name: text,
  // A new record takes both from its first action that has a gateway, and goes without them when none has.
  gateway_id: v.optional(id),
  ref_num: v.optional(text),
  room_id: id,
  room_name: text,
  types: integer,
  value: integer,
  info: fields({
    logic: v.picklist(['or', 'and']),
    timer: v.array(v.object({ timerType: v.optional(v.literal('定时')), time, weekly, date: text })),
    timerange: v.object({ time: v.pipe(v.array(time), v.maxLength(2)), weekly }),
  }),
  condition: v.array(item),
  execute: v.array(item),
})

export const groupsFuncFields = {
  /** `types` 1 lists scenes with the fixed ones, 2 automations; `room_id` 0 means all rooms. */
  getSceneList: fields({ room_id: id, types: integer }),
  getSceneDetail: fields(scene),
  creatCustomScene: wholeScene,
  editorCustomScene: wholeScene,
  deleteCustomScene: fields(scene),
  controlScene: fields({ ...scene, gateway_id: id, ref_num: text }),
  controlFixedScene: fields({ ...scene, gateway_id: id, ref_num: text, value: integer, types: integer }),
  controlOfflineScene: fields({ ...scene, num: text, value: asReceived, types: integer }),
  enableAutoScene: fields({ ...scene, value: flag }),
  sceneShowOrHide: fields({ ...scene, ref_num: text, is_show: flag }),
  sceneOtherSupport: fields({ ...scene, other_support: flag }),
  /** A scene value that is no number goes as null, for the server to judge. */
  editorSceneRefNum: fields({ ...scene, gateway_id: id, ref_num: text, value: v.nullable(integer) }),
  getBackupData: noFields,
  backupSceneData: noFields,
  restoreSceneData: noFields,

  getUsedSceneData: noFields,
  /** `info_id` is the whole list of favourites, the new one last; `types` 2 means scenes. */
  addCommonlyUsed: fields({ info_id: v.array(id), types: integer }),
  deleteUsedOtherData: fields({ user_often_id: id }),
}
