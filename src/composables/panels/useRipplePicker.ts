import { computed, reactive, ref, shallowRef } from 'vue'
import { toast } from '@/platform/feedback'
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
  const marks = shallowRef<ReadonlySet<number>>(new Set())
  const shown = computed<RippleGroup | undefined>(() => offer()[roomIndex.value])

  const isMarked = (entry: RippleEntry) => marks.value.has(entry.id)
  const isAll = computed(() => !!shown.value?.entries.length && shown.value.entries.every(isMarked))

  function mark(entries: readonly RippleEntry[], isOn: boolean) {
    const next = new Set(marks.value)
    for (const { id } of entries) next[isOn ? 'add' : 'delete'](id)
    const refusal = isOn && kind && shown.value && refusalOf(kind, next, shown.value)
    if (refusal) toast(refusal)
    else marks.value = next
  }

  return reactive({
    isOpen,
    roomIndex,
    isMarked,
    isAll,
    /** In the order in which they are offered. */
    markedIds: computed(() => idsIn(offer()).filter((id) => marks.value.has(id))),
    showRoom: (index: number) => void (roomIndex.value = index),
    toggle: (entry: RippleEntry) => mark([entry], !isMarked(entry)),
    toggleAll: () => mark(shown.value?.entries ?? [], !isAll.value),
    close: () => void (isOpen.value = false),
    /** With nothing selected, the marks of the last visit stay. */
    open(selection: readonly number[]) {
      if (selection.length > 0) marks.value = new Set(selection)
      isOpen.value = true
    },
  })
}
