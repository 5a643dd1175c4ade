// What the engineer's view of the five-constant system shows of a function, and how it steps a number.
import type { Equipment, EquipmentAct } from '@/types/records'
import { optionLabel, optionNamed, optionOrFirst, type Bounds } from '@/utils/deviceFunctions'
import { NO_READING } from '@/utils/readings'
import { decimalsOf } from '@/utils/sliderScale'
import { asNumber, sameValue } from '@/utils/values'
import { stepWithin } from './temperature'

const ENGINEER_DATA = 4

export const engineerFunctions = (device: Equipment) =>
  device.equipment_act.filter((fn) => sameValue(fn.act_type, ENGINEER_DATA))

export const isSettable = (fn: EquipmentAct) => fn.value_type < 2

export function showValue(fn: EquipmentAct) {
  const option = /开关|电动阀|风速|模式/.test(fn.act_name) ? optionOrFirst(fn) : undefined
  return option ? optionLabel(option) : fn.value || NO_READING
}

export function showUnit({ act_name }: EquipmentAct) {
  if (act_name.includes('温度') || act_name === '室温') return '℃'
  return act_name === '湿度' || act_name === '阀门开度' ? '%' : ''
}

/** The bounds, which may have fractions here, and a step as fine as the value's own text. */
export function scaleOfData(fn: EquipmentAct) {
  return {
    min: asNumber(optionNamed(fn, 'min')?.value) ?? -Infinity,
    max: asNumber(optionNamed(fn, 'max')?.value) ?? Infinity,
    step: [1, 0.1][fn.value.split('.')[1]?.length ?? 0] ?? 0.01,
  }
}

/** Adds without floating-point error, and keeps digits that are finer than the step. */
export function preciseStep(from: number, step: number, bounds: Bounds) {
  const factor = 10 ** Math.max(decimalsOf(from), decimalsOf(step))
  return stepWithin(from, (Math.round(from * factor) + Math.round(step * factor)) / factor, bounds)
}
