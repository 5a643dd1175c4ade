import { shallowRef } from 'vue'
import { toast } from '@/platform/feedback'
import type { SceneFuncItem } from '@/types/scenes'
import { AUTOMATION, autoSceneStore } from '@/utils/scenes/autoSceneStore'
import { replaceTimer } from '@/utils/scenes/draftTimers'
import { padCards, type EntryKind } from '@/utils/scenes/entryKinds'
import { isTimerEntry, type ConditionEntry, type TimerEntry } from '@/utils/scenes/entries'
import { withValue } from '@/utils/scenes/itemEdits'
import { session } from '@/utils/session'

type Popup =
  | { kind: 'cards'; cards: EntryKind[] }
  | { kind: 'picker'; typePage: number }
  | { kind: 'value'; item: SceneFuncItem }
  | { kind: 'timer'; timer?: TimerEntry }
  | { kind: 'delay'; action: SceneFuncItem }

/** The pop-ups in which the pad's editor adds and changes entries. */
export function usePadEntryEditing() {
  const popup = shallowRef<Popup>()
  const close = () => (popup.value = undefined)
  const offer = (...cards: EntryKind[]) => (popup.value = { kind: 'cards', cards })

  function chooseCard({ picks }: EntryKind) {
    popup.value = picks === undefined ? { kind: 'timer' } : { kind: 'picker', typePage: picks }
  }

  function addCondition() {
    autoSceneStore.is_condition = 0
    if (!session.isKnx) offer(padCards.timer, padCards.device)
    else if (autoSceneStore.conditions.some(isTimerEntry)) toast('已存在定时条件!')
    else chooseCard(padCards.timer)
  }

  function addAction() {
    autoSceneStore.is_condition = 1
    const { device, scene, automation } = padCards
    const inAutomation = autoSceneStore.types === AUTOMATION
    if (!session.isKnx) offer(device, ...(inAutomation ? [scene] : []), automation)
    else if (!inAutomation) chooseCard(device)
    else if (autoSceneStore.executes.length > 0) toast('定时任务中只允许编辑单个场景！')
    else chooseCard(scene)
  }

  function edit(entry: ConditionEntry) {
    autoSceneStore.is_condition = autoSceneStore.conditions.includes(entry) ? 0 : 1
    popup.value = isTimerEntry(entry) ? { kind: 'timer', timer: entry } : { kind: 'value', item: entry }
  }

  function editDelay(action: SceneFuncItem) {
    autoSceneStore.is_condition = 1
    popup.value = { kind: 'delay', action }
  }

  function confirmValue({ gle, value }: Pick<SceneFuncItem, 'gle' | 'value'>) {
    if (popup.value?.kind === 'value') Object.assign(popup.value.item, withValue(gle, value))
    close()
  }

  function confirmTimer(edited?: TimerEntry) {
    if (popup.value?.kind === 'timer' && edited) replaceTimer(popup.value.timer, edited)
    close()
  }

  function confirmDelay(units: number) {
    if (popup.value?.kind === 'delay') popup.value.action.timer = units
    close()
  }

  return {
    popup,
    close,
    chooseCard,
    addCondition,
    addAction,
    edit,
    editDelay,
    confirmValue,
    confirmTimer,
    confirmDelay,
  }
}

export type PadEntryEditing = ReturnType<typeof usePadEntryEditing>
