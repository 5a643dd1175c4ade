/** Names a record. It is kept as the server gave it: see `utils/ids.ts`. */
export type Id = number | string

/** One entry of a function's range: an option ("开", "关", …) or a bound ("min", "max"). */
export interface ValueRangeEntry {
  name: string
  value: string | number
  show_name?: string
  [extra: string]: unknown
}

/** JSON text as the server sends it, or the list itself. Read it with `rangeOf`. */
export type ValueRange = string | ValueRangeEntry[]

/** One function of a device. */
export interface EquipmentAct {
  equipment_act_id: Id
  /** With the device's `ref_num`, it addresses the function in commands and frames. */
  num: string | number
  /** The KNX status object that reports this function. */
  state_num: string | number
  /** The fixed key by which screens find the function, such as "开关". */
  act_name: string
  show_name: string
  /** 1 for a control, 2 for a setting. */
  is_set: number
  value: string
  /** 0 an option, 1 a whole number between bounds, 2 raw text, 4 options or a number. */
  value_type: number
  value_range: ValueRange
  act_type: number
  now_type: number
  subid: Id
}

/** One device of the current home. */
export interface Equipment {
  equipment_id: Id
  equipment_name: string
  category_id: number
  /** Kind and sub-kind, joined by ";". */
  category_name: string
  classif: number
  /** The hardware number; empty for a placeholder that is not bound to hardware yet. */
  ref_num: string
  gateway_id: Id
  room_id: Id
  room_name: string
  vendor: string
  model: string
  types: number
  /** 2 once the device has left the network. Whether it is on is told by `cardState`. */
  status: number
  equipment_show: number
  /** The members' ids when the device is a group. */
  equipment_groups: Id[]
  upgrade: number
  equipment_act: EquipmentAct[]
}

export interface Room {
  /** 0 is kept for the all-rooms entries that lists add. */
  room_id: Id
  room_name: string
  floor_id: Id
  home_id: Id
  sort: number
}

export interface Floor {
  floor_id: Id
  floor_name: string
}

export interface ApiReply<Content = unknown> {
  /** 200 is the only success. */
  code: number
  msg: string
  content?: Content
}

/** The token belongs to one home, so every change of home comes with a new one. */
export interface HomeContextReply {
  token: string
  home: string
  home_role: number
  gw_type: number
  role: number
}

export interface LoginRecord {
  user: string
  /** True in cloud mode, false on a local gateway. */
  online: boolean
  /** 1 for an ordinary account, 10 and 99 for engineers. */
  role: number
  gwType: string
  /** 3 for the home's administrator, 1 for a member. */
  home_role: number
  user_id: Id
  logo: string
  /** The current home's key; empty when the account has none. */
  home: string
  debugging: boolean
}
