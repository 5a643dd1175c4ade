import type { ObjectDirective } from 'vue'

/** Scrolls a row into the middle of its list. `scrollIntoView` would also scroll the page around the list. */
export function centreInList(row: HTMLElement, behavior?: ScrollBehavior) {
  let list = row.parentElement
  while (list && !/auto|scroll/.test(getComputedStyle(list).overflowY)) list = list.parentElement
  if (!list) return
  const top = row.getBoundingClientRect().top - list.getBoundingClientRect().top
  list.scrollTo({ top: list.scrollTop + top - (list.clientHeight - row.offsetHeight) / 2, behavior })
}

/** `<button v-centred="isChosen">`: a long list opens at the row that is chosen. */
export const vCentred: ObjectDirective<HTMLElement, boolean> = {
  mounted: (row, { value }) => void (value && centreInList(row)),
}
