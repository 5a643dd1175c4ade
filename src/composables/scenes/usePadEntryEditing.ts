/*
 * Decides what the pad opens when an entry is added or tapped, and writes an edited value back
 * into its item. It builds on the shared pop-up, whose `open` also notes in the store whether
 * actions or conditions are being served.
 */
import { toast } from '@/platform/feedback'
import type { SceneFuncItem } from '@/types/scenes'
import { AUTOMATION, autoSceneStore } from '@/utils/scenes/autoSceneStore'
import { isTimerEntry, type ConditionEntry } from '@/utils/scenes/entries'
import { padCards, type EntryKind } from '@/utils/scenes/entryKinds'
import { withValue } from '@/utils/scenes/itemEdits'
import { session } from '@/utils/session'
import { useEntryPopup } from './useEntryPopup'

type PadPopup =
  { kind: 'cards'; cards: EntryKind[]; isAction: boolean } | { kind: 'value'; item: SceneFuncItem }

/** How the pad's editor adds and changes entries. A KNX home has one kind for each list, so it gets no cards. */
export function usePadEntryEditing() {
  const common = useEntryPopup<PadPopup>()
  const { popup, open, close, add, editTimer } = common
  const { timer, device, scene, automation } = padCards
  const offer = (cards: EntryKind[], isAction: boolean) => open({ kind: 'cards', cards, isAction }, isAction)

  function addCondition() {
    if (!session.isKnx) offer([timer, device], false)
    else if (autoSceneStore.conditions.some(isTimerEntry)) toast('已存在定时条件!')
    else add(timer, false)
  }

  function addAction() {
    const inAutomation = autoSceneStore.types === AUTOMATION
    if (!session.isKnx) offer(inAutomation ? [device, scene, automation] : [device, automation], true)
    else if (!inAutomation) add(device, true)
    else if (autoSceneStore.executes.length > 0) toast('定时任务中只允许编辑单个场景！')
    else add(scene, true)
  }

  function edit(entry: ConditionEntry) {
    // An entry that isn't found among the actions is edited as a condition, so this needs the
    // entry of the store, not a copy.
    if (isTimerEntry(entry)) editTimer(entry)
    else open({ kind: 'value', item: entry }, autoSceneStore.executes.includes(entry))
  }

  function confirmValue({ gle, value }: Pick<SceneFuncItem, 'gle' | 'value'>) {
    // The item is changed in place and so keeps its position in the list.
    if (popup.value?.kind === 'value') Object.assign(popup.value.item, withValue(gle, value))
    close()
  }

  return { ...common, addCondition, addAction, edit, confirmValue }
}

export type PadEntryEditing = ReturnType<typeof usePadEntryEditing>
