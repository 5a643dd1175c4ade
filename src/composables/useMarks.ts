import { shallowRef } from 'vue'
import type { Id } from '@/types/records'
import { asText } from '@/utils/values'

/** The ids that are ticked in a list. `allows` may refuse what ticking more would lead to; it gets their texts. */
export function useMarks(allows?: (marked: ReadonlySet<string>) => boolean) {
  const marked = shallowRef<ReadonlySet<string>>(new Set())
  const has = (id: Id) => marked.value.has(asText(id))
  /** Never true of an empty list. */
  const hasAll = (ids: readonly Id[]) => ids.length > 0 && ids.every(has)

  function mark(ids: readonly Id[], isOn: boolean) {
    const next = new Set(marked.value)
    for (const id of ids) next[isOn ? 'add' : 'delete'](asText(id))
    if (!isOn || !allows || allows(next)) marked.value = next
  }

  return {
    has,
    hasAll,
    mark,
    /** Ticks them all, or unticks them when they all are. */
    toggle: (ids: readonly Id[]) => mark(ids, !hasAll(ids)),
    reset: (ids: readonly Id[] = []) => void (marked.value = new Set(ids.map(asText))),
  }
}
