import { reactive } from 'vue'
import type { Id } from '@/types/records'
import type { SceneFuncItem, TimerCondition } from '@/types/scenes'
import type { ConditionEntry, ExecuteEntry } from './entries'
import { wholeWeek } from './periods'

export const SCENE = 1
export const AUTOMATION = 2

/** A record as it is held while it is edited; this one is new and empty. */
export const newDraft = () => ({
  /** The list that pickers and value editors serve: 0 the conditions, 1 the actions. */
  is_condition: 0,
  gateway_id: 0 as Id,
  /** 0 for a record that does not exist yet. */
  groups_func_id: 0 as Id,
  groups_func_name: '',
  logic: 'or' as 'or' | 'and',
  /** The record's rules as they were loaded, with whatever a newer server has added to them. */
  info: {} as Record<string, unknown>,
  /** The timers as they were loaded. The scene editors work on those among the conditions. */
  timer: [] as TimerCondition[],
  timerange: wholeWeek(),
  ref_num: '',
  room_id: 0 as Id,
  room_name: '',
  types: SCENE as number,
  value: 1,
  /** 2 while a scene is being saved as a new one. */
  isCopy: 1,
  conditions: [] as ConditionEntry[],
  executes: [] as ExecuteEntry[],
})

export type SceneDraft = ReturnType<typeof newDraft>

const deviceData: Readonly<Omit<SceneFuncItem, 'gateway_id'>> = {
  id: 0,
  category_id: 0,
  equipment_id: 0,
  func_type: 1,
  gle: '=',
  is_condition: 0,
  is_set: 1,
  num: 0,
  room_id: 0,
  sort: 0,
  timer: 0,
  value_type: 0,
  is_del: 1,
  act_name: '',
  category_name: '',
  equipment_name: '',
  ref_num: '',
  show_name: '',
  value: '',
  value_range: '',
  room_name: '',
}

/** The one scene or automation being edited. It is reactive: what a picker appends shows in the editor. */
export const autoSceneStore = reactive({
  ...newDraft(),
  /** The defaults of a new item. */
  deviceData,
  /** Counts the records held, so that an editor can tell whether the store still holds its own. */
  generation: 0,

  initAllData() {
    Object.assign(this, newDraft())
    this.generation++
  },
})
