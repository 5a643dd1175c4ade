import { computed, ref, shallowRef } from 'vue'
import { useLiveFrames, writeFramesInto } from '@/composables/useLiveFrames'
import { useMissedValues } from '@/composables/useMissedValues'
import { useTimers } from '@/composables/useTimers'
import type { Equipment, EquipmentAct } from '@/types/records'
import { takeUpgradeFrame } from '@/utils/firmware/progress'
import { padSectionOf } from '@/utils/panels/panelKinds'
import { useHeldPanel } from './useHeldPanel'

/** What is shown in the right column in place of the settings list. */
export type SidePane = 'room' | 'replace' | 'group'

export const GROUP_SAVED_FOR = 1500

/** The pad's panel detail: its live record, its two columns, and the way to a knob button's group. */
export function usePadPanelDetail(handedIn: () => Equipment) {
  const { panel, reload } = useHeldPanel(handedIn)
  const section = computed(() => padSectionOf(panel.value))
  const pane = ref<SidePane>()
  const group = shallowRef<{ key: EquipmentAct; opening: number }>()
  const timers = useTimers()

  const writeValues = writeFramesInto(() => [panel.value])
  useLiveFrames((frame) => {
    writeValues(frame)
    takeUpgradeFrame([panel.value], frame)
  })
  useMissedValues(panel)

  function editGroup(key: EquipmentAct) {
    group.value = { key, opening: (group.value?.opening ?? 0) + 1 }
    pane.value = 'group'
  }

  function showSavedGroup() {
    timers.after(GROUP_SAVED_FOR, () => {
      pane.value = undefined
      void reload()
    })
  }

  return { panel, section, pane, group, editGroup, showSavedGroup }
}
