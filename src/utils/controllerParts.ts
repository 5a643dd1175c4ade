// Which of its three parts a temperature controller drives.
import type { Equipment } from '@/types/records'
import { MASTER_SWITCH_CONTROLLER } from './categories'
import { currentOption, lastFunction, SETTING } from './deviceFunctions'
import { asWholeNumber } from './values'

export const PARTS = ['空调', '地暖', '新风'] as const
export type Part = (typeof PARTS)[number]

/** The parts that each value of the setting "显示模式" stands for. */
const DISPLAY_MODES: Part[][] = [
  ['空调', '地暖', '新风'],
  ['空调'],
  ['新风'],
  ['地暖'],
  ['空调', '新风'],
  ['空调', '地暖'],
  ['地暖', '新风'],
]

/** The value of a part's own setting with which the panel drops it. */
const DROPPED: Record<Part, number> = { 空调: 2, 地暖: 0, 新风: 0 }

export const hasMasterSwitch = (device: Equipment) => device.category_id === MASTER_SWITCH_CONTROLLER

export function panelOffers(device: Equipment, part: Part) {
  const setting = lastFunction(device, part, SETTING)
  return setting !== undefined && asWholeNumber(setting.value) !== DROPPED[part]
}

export function partsOf(device: Equipment): Part[] {
  if (!hasMasterSwitch(device)) return PARTS.filter((part) => panelOffers(device, part))
  const displayMode = lastFunction(device, '显示模式', SETTING)
  if (displayMode) return DISPLAY_MODES[asWholeNumber(currentOption(displayMode)?.value) ?? -1] ?? []
  return PARTS.filter((part) => asWholeNumber(lastFunction(device, `${part}显示开关`, SETTING)?.value) === 1)
}

/** The names of the functions that hold a part's set temperature. */
export function temperatureNames(device: Equipment, part: Part) {
  if (part === '空调') return ['设置温度']
  if (part === '新风') return []
  return hasMasterSwitch(device) ? ['设置温度', '地暖温度'] : ['地暖温度']
}
