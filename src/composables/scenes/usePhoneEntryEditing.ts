import { computed, reactive } from 'vue'
import { showActionSheet } from '@/platform/feedback'
import type { SceneFuncItem } from '@/types/scenes'
import { rangeOf } from '@/utils/deviceFunctions'
import { AUTOMATION, autoSceneStore } from '@/utils/scenes/autoSceneStore'
import { delayToTime, msPerUnit } from '@/utils/scenes/delays'
import {
  isTimerEntry,
  switchesAutomation,
  type ConditionEntry,
  type TimerEntry,
} from '@/utils/scenes/entries'
import { editedValue, listSong, valueMode, type ValueMode, type ValueResult } from '@/utils/scenes/itemEdits'
import { showFuncViewByType } from '@/utils/scenes/itemValues'
import { useEntryPopup } from './useEntryPopup'

type PhonePopup = { kind: 'value'; item: SceneFuncItem; copy: SceneFuncItem; mode: ValueMode }

/** How the phone's editors add and change entries. `kindOf` tells how a value is edited. */
export function usePhoneEntryEditing(kindOf = showFuncViewByType) {
  const common = useEntryPopup<PhonePopup>()
  const { popup, open, close, editTimer, confirmTimer, confirmDelay } = common

  async function modeOf(item: SceneFuncItem) {
    if (switchesAutomation(item)) return valueMode.automation
    const kind = kindOf(item)
    if (kind === 'options') return valueMode.option
    if (kind === 'colour') return valueMode.colour
    if (kind !== 'number') return undefined
    if (autoSceneStore.types !== AUTOMATION) return valueMode.number
    const index = await showActionSheet(['功能条件', '功能设置'])
    return index === undefined ? undefined : [valueMode.comparison, valueMode.number][index]
  }

  async function editValue(item: SceneFuncItem) {
    const mode = await modeOf(item)
    // The value editor writes into what it is given; after "取消" the item must be as it was.
    const copy = reactive({ ...item, value_range: rangeOf(item).map((entry) => ({ ...entry })) })
    if (mode !== undefined) open({ kind: 'value', item, copy, mode }, autoSceneStore.executes.includes(item))
  }

  const edit = (entry: ConditionEntry) => (isTimerEntry(entry) ? editTimer(entry) : editValue(entry))

  function confirmValue(result?: ValueResult) {
    if (popup.value?.kind === 'value' && result) {
      const { item, copy, mode } = popup.value
      Object.assign(item, editedValue(item, mode, result))
      // The pad's editor asks no player, and offers the songs that are listed here.
      if (item.act_name === '当前播放') item.value_range = copy.value_range
      listSong(item)
    }
    close()
  }

  const timerProps = computed(() => {
    const shown = popup.value
    if (shown?.kind === 'timer') return { isTimer: true, isAgain: !!shown.timer, timerData: shown.timer }
    if (shown?.kind !== 'delay') return undefined
    const timerData = { timerType: '延时' as const, ...delayToTime(shown.action.timer) }
    return { isTimer: false, isAgain: true, timerData }
  })

  /** One sheet sets timers and delays; it emits a delay in milliseconds. */
  const confirmTime = (result?: TimerEntry | number) =>
    typeof result === 'number' ? confirmDelay(Math.floor(result / msPerUnit)) : confirmTimer(result)

  return { ...common, timerProps, edit, confirmValue, confirmTime }
}

export type PhoneEntryEditing = ReturnType<typeof usePhoneEntryEditing>
