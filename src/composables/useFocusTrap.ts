import { onBeforeUnmount, onMounted, type Ref } from 'vue'

const TABBABLE = 'button:enabled, input:enabled, textarea:enabled, a[href], [tabindex="0"]'

/** Moves the focus into a panel and gives it back afterwards. Returns the handler for the Tab key. */
export function useFocusTrap(panel: Readonly<Ref<HTMLElement | null>>) {
  const opener = document.activeElement

  onMounted(() => {
    if (!panel.value?.contains(document.activeElement)) panel.value?.focus({ preventScroll: true })
  })
  onBeforeUnmount(() => {
    // Giving it back to a text field would raise the keyboard unasked.
    if (opener instanceof HTMLElement && !opener.matches('input, textarea'))
      opener.focus({ preventScroll: true })
  })

  return (event: KeyboardEvent) => {
    const stops = Array.from(panel.value?.querySelectorAll<HTMLElement>(TABBABLE) ?? [])
    if (event.shiftKey) stops.reverse()
    const atEnd = event.target === stops[stops.length - 1]
    if (!atEnd && event.target !== panel.value) return
    event.preventDefault()
    stops[0]?.focus()
  }
}
