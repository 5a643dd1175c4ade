import { shallowRef } from 'vue'

/** The ids that are ticked in a list. `allows` may refuse what ticking more would lead to. */
export function useMarks(allows?: (marked: ReadonlySet<number>) => boolean) {
  const marked = shallowRef<ReadonlySet<number>>(new Set())
  const has = (id: number) => marked.value.has(id)
  /** Never true of an empty list. */
  const hasAll = (ids: readonly number[]) => ids.length > 0 && ids.every(has)

  function mark(ids: readonly number[], isOn: boolean) {
    const next = new Set(marked.value)
    for (const id of ids) next[isOn ? 'add' : 'delete'](id)
    if (!isOn || !allows || allows(next)) marked.value = next
  }

  return {
    has,
    hasAll,
    mark,
    /** Ticks them all, or unticks them when they all are. */
    toggle: (ids: readonly number[]) => mark(ids, !hasAll(ids)),
    reset: (ids: readonly number[] = []) => void (marked.value = new Set(ids)),
  }
}
