import { onMounted, watch, type Ref } from 'vue'

/** Moves the keyboard's focus into `box` when that becomes active, back to where it was if it can. */
export function useReturningFocus(box: Readonly<Ref<HTMLElement | null>>, isActive: () => boolean) {
  let left: Element | null = null

  function takeFocus() {
    if (!isActive() || box.value?.contains(document.activeElement)) return
    // A text field would bring up the on-screen keyboard unasked.
    const isWelcome = box.value?.contains(left) && !left?.matches('input, textarea')
    const target = isWelcome && left instanceof HTMLElement ? left : box.value
    target?.focus({ preventScroll: true })
  }

  onMounted(takeFocus)
  watch(isActive, (active) => active || (left = document.activeElement), { flush: 'sync' })
  watch(isActive, takeFocus, { flush: 'post' })
}
