// The limits, calibrations and panel modes of a temperature controller.
import type { Equipment, EquipmentAct } from '@/types/records'
import { panelOffers, type Part } from '@/utils/controllerParts'
import { boundOf, lastFunction, optionNamed, optionsOf, SETTING } from '@/utils/deviceFunctions'
import { asText } from '@/utils/values'

const UNTICKED = '不勾选'
/** A range beyond this is damaged, and a wheel of it would freeze the screen. */
const LONGEST_WHEEL = 2000

export interface SettingRow {
  /** The function's `act_name`. */
  name: string
  label: string
  isLimit: boolean
  record?: EquipmentAct
  /** An empty value counts as the lower bound. */
  value: string
}

function row(device: Equipment, name: string, calibration?: string): SettingRow {
  const record = lastFunction(device, name, SETTING)
  return {
    name,
    label: calibration ?? (record?.show_name || name),
    isLimit: calibration === undefined,
    record,
    value: record?.value || asText(optionNamed(record, 'min')?.value),
  }
}

/** The limits of the given parts (fresh air has none), then the two calibrations. */
export const settingRows = (device: Equipment, parts: readonly Part[]) => [
  ...parts
    .filter((part) => part !== '新风')
    .flatMap((part) => [row(device, `${part}温度上限`), row(device, `${part}温度下限`)]),
  row(device, '温度校准', '温度传感器矫正'),
  row(device, '湿度校准', '湿度传感器矫正'),
]

export function offeredNumbers(record: EquipmentAct | undefined) {
  const [min, max] = [boundOf(record, 'min'), boundOf(record, 'max')]
  if (min === undefined || max === undefined || max - min > LONGEST_WHEEL) return []
  return Array.from({ length: max - min + 1 }, (_, index) => min + index)
}

export const airModelsOf = (device: Equipment) =>
  optionsOf(lastFunction(device, '空调', SETTING)).filter(({ name }) => name !== UNTICKED)

/** The option that makes the panel offer a part it lacks, or drop one it has. */
export function togglingOption(device: Equipment, part: Part) {
  const record = lastFunction(device, part, SETTING)
  if (panelOffers(device, part)) return optionNamed(record, UNTICKED)
  return part === '空调' ? airModelsOf(device)[0] : optionNamed(record, '勾选')
}
