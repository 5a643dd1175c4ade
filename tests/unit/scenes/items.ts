/*
 * Builders for the scene tests that return a complete item or a value range, so that a test names
 * just the fields it is about.
 */
import type { SceneFuncItem } from '@/types/scenes'

/**
 * An option's value is its position as text: options('关', '开') gives 关 the value '0' and 开 the
 * value '1'.
 */
export const options = (...names: string[]) =>
  names.map((name, value) => ({ name, show_name: name, value: String(value) }))

export const bounds = (min: number, max: number) => [
  { name: 'min', value: String(min) },
  { name: 'max', value: String(max) },
]

/** An action that switches a lamp on, unless the fields say otherwise. */
export const item = (fields: Partial<SceneFuncItem> = {}): SceneFuncItem => ({
  id: 7,
  is_condition: 1,
  func_type: 1,
  gle: '=',
  value: '1',
  act_name: '开关',
  show_name: fields.act_name ?? '开关',
  num: '1',
  is_set: 1,
  value_type: 0,
  value_range: options('关', '开'),
  category_id: 8,
  category_name: '灯',
  equipment_id: 11,
  equipment_name: '吊灯',
  gateway_id: 3,
  ref_num: 'A1',
  room_id: 2,
  room_name: '客厅',
  sort: 0,
  timer: 0,
  is_del: 1,
  ...fields,
})

/**
 * The fields are spread last, so a caller can replace even the bounds.
 */
export const numberItem = (act_name: string, value: string, fields: Partial<SceneFuncItem> = {}) =>
  item({ act_name, value, value_type: 1, value_range: bounds(0, 100), ...fields })
