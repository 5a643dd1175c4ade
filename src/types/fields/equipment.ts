/*
 * Sets out, request by request, which body fields must be present and what form each must have.
 * Shared groups of entries are spread into the schemas, so a change to one group reaches every
 * request built on it. A key written after a spread replaces the earlier one, and that is how a
 * single request tightens a shared rule.
 */
import * as v from 'valibot'
import { asReceived, fields, flag, id, integer, joinedIds, noFields, text } from './common'

const device = { equipment_id: id }
/**
 * `num` passes as 3 or as "3" and is not converted, while `ref_num` must be a string, though an
 * empty one passes.
 */
const deviceFunction = { ...device, ref_num: text, num: asReceived }
/**
 * `gateway_id` may be left out here, but `controlDeviceBack` names it again after the spread and
 * so requires it.
 */
const command = { ...deviceFunction, gateway_id: v.optional(id), is_set: integer, value: text }
/**
 * `equipment_groups` is one string, not an array: "12,15" and "" pass, "12," fails.
 */
const group = { ...device, equipment_name: text, equipment_groups: joinedIds, room_id: id }
const dimmingGroup = { ...device, num: asReceived, equipment_groups: joinedIds }
/**
 * Not strict, unlike the bodies: an unknown property of a key is dropped from the parsed result
 * instead of failing the request. `num` must be text here, so 3 fails.
 */
const infraredKey = v.object({
  act_name: text,
  num: text,
  show_name: text,
  value_range: text,
  value_type: integer,
})

/**
 * `types` beside a `command` spread must be named, since `controlSet` refuses it.
 * `updateDeviceVersion` refuses a null `ver_id`, so a module that can't be upgraded never passes.
 */
export const equipmentFields = {
  controlDevice: fields({ ...command, types: v.optional(integer) }),
  controlDeviceBack: fields({ ...command, gateway_id: id, types: integer }),
  controlSet: fields(command),
  androidControl: fields({ ...command, types: v.optional(integer) }),
  controlCluster: fields({
    gateway_id: id,
    types: asReceived,
    value: text,
    equipment_list: v.array(fields({ ref_num: text, num: asReceived })),
  }),
  setTempLimit: fields({ ...deviceFunction, value: text }),

  getDeviceList: noFields,
  getAllDevicesData: noFields,
  getPanelList: noFields,
  getZhGatewaySubDevice: fields(device),
  getDeviceDetail: fields(device),
  getSomeDeviceState: fields({ str: joinedIds }),
  invisibleDevicesGet: noFields,
  showZhGatewaySubDevice: fields({ ...device, ref_num: text, gateway_id: id, equipment_show: flag }),

  modifyDeviceName: fields({ ...device, equipment_name: text, gateway_id: id }),
  modifyDeviceRoom: fields({ ...device, gateway_id: id, room_id: id }),
  equipmentBatchRoom: fields({ room_id: id, equipment_list: joinedIds }),
  replaceDevice: fields({ ...device, replace_id: id }),
  deleteDevice: fields(device),
  creatDeviceGroups: fields(group),
  editorDeviceGroups: fields(group),
  euipmentSetSync: fields(device),
  generationDevice: fields({ ...device, equipment_name: text, num: asReceived, types: text }),
  creatGroupsByDimming: fields(dimmingGroup),
  editorGroupsByDimming: fields({ ...dimmingGroup, subid: id }),
  getGroupsByDimming: fields({ subid: id }),

  /** The empty `ref_num` asks for all devices of the home. */
  getDeviceIsOnline: fields({ ref_num: text }),
  getOffGridState: fields({ ref_num: text }),
  getDeviceHistory: fields({ ref_num: text, num: asReceived, page: v.optional(integer) }),
  getLocalMusicList: fields({ ref_num: text }),

  addNewDevice: noFields,
  stopAddNewDevice: noFields,
  gatewayIsOnline: fields({ home: v.optional(text) }),
  isOnlineGateway: fields({ ref_num: text }),

  getDeviceVersion: fields(device),
  updateDeviceVersion: fields({ ...device, ver_id: asReceived, types: text }),
  versionUpgradeGet: fields(device),
  cancelPanelUpdate: fields(device),
  gatewayVerInfoGet: noFields,

  /** The empty `brand_num` recognises the remote from its own signal. */
  matchingInfraredRemote: fields({ ...device, ref_num: text, ir_types: text, brand_num: text }),
  addInfraredSubDevice: fields({
    ...device,
    gateway_id: id,
    ref_num: text,
    room_id: id,
    equipment_name: text,
    model: text,
    act_list: v.array(infraredKey),
  }),
  addInfraredSingleButton: fields({ ...device, ref_num: text, num: text }),
  /** `equipment_id` is 0 while a key is tried; `ref_num` is the hub's. */
  controlInfrared: fields({ ...deviceFunction, value: text }),
}
