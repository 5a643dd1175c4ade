import type { Equipment, EquipmentAct } from '@/types/records'
import { ALARM_PUSH, boundOf, findFunction, optionLabel, optionsOf } from '@/utils/deviceFunctions'
import { asNumber, asWholeNumber } from '@/utils/values'
import { NO_READING } from '@/utils/readings'

export interface RadarSetting {
  title: string
  hint: string
  /** The function's `act_name`. */
  name: string
  icon: string
  kind: 'number' | 'options' | 'lamp' | 'push'
  unit?: string
  /** The device counts in tenths of the unit. */
  inTenths?: boolean
}

const row = (
  kind: RadarSetting['kind'],
  name: string,
  icon: string,
  title: string,
  hint: string,
  unit = '',
) => ({
  kind,
  name,
  icon,
  title,
  hint,
  unit,
})

export const SENSITIVITY: RadarSetting = row(
  'number',
  '灵敏度设置',
  'sensitivity',
  '灵敏度',
  '设备感应的灵敏度',
  '%',
)
export const DISTANCE: RadarSetting = {
  ...row('number', '最远距离', 'distance', '最远距离', '感应的最远距离', '米'),
  inTenths: true,
}
/** Only measured: it has a tile like the two above, but no editor. */
export const LIGHT_LEVEL: RadarSetting = row('number', '亮度', 'lux', '光照度', '', 'Lux')

export const RADAR_ROWS: RadarSetting[] = [
  row('options', '是否联动关灯', 'linkage', '是否联动灯光', '感应自动开关灯/仅手动'),
  row('number', '延时关灯时间', 'delay', '延时关灯时间', '从无人起计时&关灯', '秒'),
  row('lamp', '开关', 'lamp', '灯光开关', '灯光状态&手动开关'),
  row('options', '是否启用光感', 'perception', '光感是否启用', '照度值是否作为开关灯条件'),
  row('number', '光感高值', 'high', '光感高值设置', '高于此值自动执行关灯', 'Lux'),
  row('number', '光感低值', 'low', '光感低值设置', '低于此值允许传感器开灯', 'Lux'),
  row('options', '指示灯设置', 'indicator', '指示灯模式', '有人开启呼吸灯/关闭/夜灯'),
  row('options', '雷达侦测方式', 'detection', '雷达侦测方式', '呼吸存在/移动感应'),
  row('push', ALARM_PUSH, 'push', '告警通知', '开启或关闭告警通知和弹窗'),
]

export const presenceOf = (device: Equipment) => findFunction(device, '人体存在状态')

/** The radar's options match its values as whole numbers: "1.0" is "1". */
export function radarOption(fn: EquipmentAct | undefined) {
  const value = asWholeNumber(fn?.value)
  return value === undefined ? undefined : optionsOf(fn).find((entry) => asWholeNumber(entry.value) === value)
}

/** A setting's value as its row shows it, without the unit. */
export function settingText(setting: RadarSetting, fn: EquipmentAct | undefined) {
  if (setting.kind === 'options') return optionLabel(radarOption(fn) ?? optionsOf(fn)[0])
  const number = asNumber(fn?.value)
  if (number === undefined) return NO_READING
  return setting.inTenths ? (number / 10).toFixed(1) : String(number)
}

/** What a number editor starts with, in the shown unit; nothing when the function names no bounds. */
export function settingScale({ inTenths }: RadarSetting, fn: EquipmentAct | undefined) {
  const [min, max] = [boundOf(fn, 'min'), boundOf(fn, 'max')]
  if (min === undefined || max === undefined) return undefined
  const parts = inTenths ? 10 : 1
  return { min: min / parts, max: max / parts, step: 1 / parts, value: (asNumber(fn?.value) ?? min) / parts }
}

export const settingValue = ({ inTenths }: RadarSetting, shown: number) =>
  inTenths ? Math.round(shown * 10) : Math.trunc(shown)

/** A record of somebody's presence stands out. */
export const presenceTone = ({ value }: { value: string }) =>
  asWholeNumber(value) === 1 ? 'accent' : undefined

export const presenceTitle = (record: { value: string }) => (presenceTone(record) ? '有人状态' : '无人状态')
