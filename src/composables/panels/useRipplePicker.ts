import { computed, reactive, ref } from 'vue'
import { useMarks } from '@/composables/useMarks'
import { toast } from '@/platform/feedback'
import type { Id } from '@/types/records'
import {
  idsIn,
  refusalOf,
  type RippleEntry,
  type RippleGroup,
  type RippleKind,
} from '@/utils/panels/rippleKeys'

/** The marks by which a ripple key's entries are chosen, kept within the panel's limits. */
export function useRipplePicker(kind: RippleKind | undefined, offer: () => readonly RippleGroup[]) {
  const isOpen = ref(false)
  const roomIndex = ref(0)
  const shown = computed<RippleGroup | undefined>(() => offer()[roomIndex.value])

  const shownIds = computed(() => shown.value?.entries.map(({ id }) => id) ?? [])

  const marks = useMarks((marked) => {
    const refusal = kind && shown.value && refusalOf(kind, marked, shown.value)
    if (refusal) toast(refusal)
    return !refusal
  })

  return reactive({
    isOpen,
    roomIndex,
    isMarked: (entry: RippleEntry) => marks.has(entry.id),
    isAll: computed(() => marks.hasAll(shownIds.value)),
    /** In the order in which they are offered. */
    markedIds: computed(() => idsIn(offer()).filter(marks.has)),
    showRoom: (index: number) => void (roomIndex.value = index),
    toggle: (entry: RippleEntry) => marks.toggle([entry.id]),
    toggleAll: () => marks.toggle(shownIds.value),
    close: () => void (isOpen.value = false),
    /** With nothing selected, the marks of the last visit stay. */
    open(selection: readonly Id[]) {
      if (selection.length > 0) marks.reset(selection)
      isOpen.value = true
    },
  })
}
