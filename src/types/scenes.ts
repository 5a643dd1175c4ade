import type { Id, ValueRange } from './records'

/** A scene or an automation as the lists give it. */
export interface GroupsFunc {
  groups_func_id: Id
  groups_func_name: string
  gateway_id: Id
  ref_num: string
  room_id: Id
  room_name: string
  /** 1 a scene, 2 an automation (a timer task in a KNX home), 3 a fixed scene. */
  types: number
  /** Of an automation: 1 enabled, 0 disabled. Of a scene: its KNX scene value. */
  value: number
  num: string | number
  is_show: number
  /** 1 when the scene is offered to other platforms. */
  other_support: number
}

/** A condition or an action. */
export interface SceneFuncItem {
  /** 0 while new. */
  id: Id
  /** 0 in `condition`, 1 in `execute`. */
  is_condition: number
  /** 1 for a device's function. For another scene or an automation, `equipment_id` holds its id. */
  func_type: number
  /** "=", ">", "<", or "~" for sync. */
  gle: string
  value: string
  act_name: string
  show_name: string
  num: string | number
  now_type?: number
  is_set: number
  value_type: number
  value_range: ValueRange
  category_id: number
  category_name: string
  equipment_id: Id
  equipment_name: string
  gateway_id?: Id
  ref_num: string
  room_id: Id
  room_name: string
  sort: number
  /** The delay before an action, in units of 100 ms. */
  timer: number
  /** 0 once the device has been removed. */
  is_del: number
}

export interface TimerCondition {
  /** A KNX timer task's own timer comes without it. */
  timerType?: '定时'
  time: string
  /** 1 is Monday, 7 Sunday; empty for a one-time timer, which has a `date`. */
  weekly: number[]
  date: string
}

/** When an automation may fire. An end on the next day has 24 added to its hour. */
export interface TimeRange {
  /** Start and end; an empty list means the whole day. */
  time: string[]
  weekly: number[]
}

export interface SceneInfo {
  logic: 'or' | 'and'
  timer: TimerCondition[]
  timerange: TimeRange
}

export interface GroupsFuncDetail extends GroupsFunc {
  info: SceneInfo
  condition: SceneFuncItem[]
  execute: SceneFuncItem[]
}

export interface FavouriteScene extends Pick<
  GroupsFunc,
  'groups_func_name' | 'gateway_id' | 'ref_num' | 'room_id' | 'room_name' | 'types' | 'value'
> {
  user_often_id: Id
  /** The scene's `groups_func_id`. */
  info_id: Id
}
