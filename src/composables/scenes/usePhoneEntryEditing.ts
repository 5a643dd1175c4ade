import { computed, reactive, shallowRef } from 'vue'
import { showActionSheet } from '@/platform/feedback'
import type { SceneFuncItem } from '@/types/scenes'
import { rangeOf } from '@/utils/deviceFunctions'
import { AUTOMATION, autoSceneStore } from '@/utils/scenes/autoSceneStore'
import { delayToTime, msPerUnit } from '@/utils/scenes/delays'
import { replaceTimer } from '@/utils/scenes/draftTimers'
import { switchesAutomation, type TimerEntry } from '@/utils/scenes/entries'
import { editedValue, listSong, valueMode, type ValueMode, type ValueResult } from '@/utils/scenes/itemEdits'
import { showFuncViewByType } from '@/utils/scenes/itemValues'

type Popup =
  | { kind: 'picker'; pageType: number }
  | { kind: 'value'; item: SceneFuncItem; copy: SceneFuncItem; mode: ValueMode }
  | { kind: 'timer'; timer?: TimerEntry }
  | { kind: 'delay'; action: SceneFuncItem }

/** The pop-ups in which the phone's editors add and change entries. `kindOf` tells how a value is edited. */
export function usePhoneEntryEditing(kindOf = showFuncViewByType) {
  const popup = shallowRef<Popup>()
  const close = () => (popup.value = undefined)

  function open(next: Popup, isAction: boolean) {
    autoSceneStore.is_condition = isAction ? 1 : 0
    popup.value = next
  }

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

  function confirmValue(result?: ValueResult) {
    if (popup.value?.kind === 'value' && result) {
      const { item, mode } = popup.value
      Object.assign(item, editedValue(item, mode, result))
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

  function confirmTimer(result?: TimerEntry | number) {
    const shown = popup.value
    if (shown?.kind === 'delay' && typeof result === 'number')
      shown.action.timer = Math.floor(result / msPerUnit)
    if (shown?.kind === 'timer' && typeof result === 'object') replaceTimer(shown.timer, result)
    close()
  }

  return {
    popup,
    timerProps,
    close,
    /** `pageType` 0 picks devices, 1 scenes, 2 automations. */
    pick: (pageType: number, isAction = true) => open({ kind: 'picker', pageType }, isAction),
    editTimer: (timer?: TimerEntry) => open({ kind: 'timer', timer }, false),
    editDelay: (action: SceneFuncItem) => open({ kind: 'delay', action }, true),
    editValue,
    confirmValue,
    confirmTimer,
  }
}

export type PhoneEntryEditing = ReturnType<typeof usePhoneEntryEditing>
