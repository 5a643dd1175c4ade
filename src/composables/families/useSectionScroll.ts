import { ref, watch, type Ref } from 'vue'

/** Ties room tabs to a scrolling list whose children are the rooms. */
export function useSectionScroll(list: Readonly<Ref<HTMLElement | null>>, count: () => number) {
  const current = ref(0)
  /** A picked room stays chosen until the user scrolls: the last ones can't reach the top. */
  let isPicked = false

  const sections = () => [...(list.value?.children ?? [])] as HTMLElement[]

  /** Also needed when a room above the picked one has changed its height. */
  function align() {
    const section = sections()[current.value]
    if (isPicked && section) list.value?.scrollTo({ top: section.offsetTop })
  }

  function pick(index: number) {
    current.value = index
    isPicked = true
    align()
  }

  function follow() {
    if (isPicked) return
    const top = (list.value?.scrollTop ?? 0) + 1
    const index = sections().findIndex((section) => section.offsetTop + section.offsetHeight > top)
    if (index >= 0) current.value = index
  }

  const release = () => (isPicked = false)
  watch(count, (rooms) => (current.value = Math.max(Math.min(current.value, rooms - 1), 0)))

  return { current, pick, align, follow, release }
}
