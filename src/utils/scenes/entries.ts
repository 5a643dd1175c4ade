import type { SceneFuncItem, TimerCondition } from '@/types/scenes'
import { sameValue } from '@/utils/values'
import type { DelayTexts } from './delays'

export type TimerEntry = TimerCondition & { timerType: '定时' }
/** A pause between actions; saving adds it to the delay of the action after it. */
export type DelayEntry = DelayTexts & { timerType: '延时' }

export type ConditionEntry = SceneFuncItem | TimerEntry
export type ExecuteEntry = SceneFuncItem | DelayEntry
type Entry = ConditionEntry | ExecuteEntry

export const isItem = (entry: Entry): entry is SceneFuncItem => !('timerType' in entry)

export const isTimerEntry = (entry: Entry): entry is TimerEntry =>
  !isItem(entry) && entry.timerType === '定时'

/** Whether only a clock starts the automation, so that its actions have nothing to follow. */
export const isOnlyTimed = (conditions: ConditionEntry[]) =>
  conditions.length > 0 && conditions.every(isTimerEntry)

export const runsScene = (item: SceneFuncItem) => sameValue(item.func_type, 3)

export const switchesAutomation = (item: SceneFuncItem) => sameValue(item.func_type, 5)

export const isDeviceItem = (item: SceneFuncItem) => !runsScene(item) && !switchesAutomation(item)

export const isColourItem = (item: SceneFuncItem) => item.act_name === '颜色'

export const isRemoved = (item: SceneFuncItem) => sameValue(item.is_del, 0)
