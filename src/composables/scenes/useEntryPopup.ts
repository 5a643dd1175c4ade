import { shallowRef } from 'vue'
import type { SceneFuncItem } from '@/types/scenes'
import { autoSceneStore } from '@/utils/scenes/autoSceneStore'
import type { TimerEntry } from '@/utils/scenes/entries'
import type { EntryKind } from '@/utils/scenes/entryKinds'

type CommonPopup =
  | { kind: 'picker'; page: number }
  | { kind: 'timer'; timer?: TimerEntry }
  | { kind: 'delay'; action: SceneFuncItem }

/**
 * The one pop-up that is open above an editor. It holds the entry that it was opened for, so that its
 * answer can reach no other. `OwnPopup` is what only the phone or only the pad has.
 */
export function useEntryPopup<OwnPopup extends { kind: 'value' | 'cards' }>() {
  const popup = shallowRef<CommonPopup | OwnPopup>()
  const close = () => (popup.value = undefined)

  /** Pickers and value editors learn from the store which list they serve. */
  function open(next: CommonPopup | OwnPopup, isAction: boolean) {
    autoSceneStore.is_condition = isAction ? 1 : 0
    popup.value = next
  }

  const editTimer = (timer?: TimerEntry) => open({ kind: 'timer', timer }, false)
  const editDelay = (action: SceneFuncItem) => open({ kind: 'delay', action }, true)
  const add = ({ picks }: EntryKind, isAction: boolean) =>
    picks === undefined ? editTimer() : open({ kind: 'picker', page: picks }, isAction)

  /** A new timer is in the store already; an edited one takes the place of the old. */
  function confirmTimer(edited?: TimerEntry) {
    const old = popup.value?.kind === 'timer' && popup.value.timer
    if (edited)
      autoSceneStore.conditions = autoSceneStore.conditions.map((entry) => (entry === old ? edited : entry))
    close()
  }

  function confirmDelay(units: number) {
    if (popup.value?.kind === 'delay') popup.value.action.timer = units
    close()
  }

  return { popup, open, close, add, editTimer, editDelay, confirmTimer, confirmDelay }
}
