// Where `touch-action` forbids scrolling, Chromium still starts an unseen fling after a flick, and spends the next
// tap on ending it. Moves whose default was prevented start none.

/** A finger that has moved less has no direction yet. */
const SLOP_PX = 8

let origin: { x: number; y: number } | undefined
let isForbidden: boolean | undefined

/** As the browser decides it: by all elements up to the nearest that scrolls. */
function mayScroll(element: Element | null, axis: 'x' | 'y'): boolean {
  if (!element) return true
  const { touchAction, overflow } = getComputedStyle(element)
  if (!new RegExp(`auto|manipulation|pan-${axis}`).test(touchAction)) return false
  return /auto|scroll/.test(overflow) || mayScroll(element.parentElement, axis)
}

/** Listeners for an element that has a `touch-action`: `v-on="flingGuard"`. Not global: they delay a scroll's start. */
export const flingGuard = {
  touchstart(event: TouchEvent) {
    const touch = event.touches[0]
    origin = touch && { x: touch.clientX, y: touch.clientY }
    isForbidden = undefined
  },
  touchmove(event: TouchEvent) {
    const touch = event.touches[0]
    if (isForbidden === undefined && origin && touch) {
      const [across, down] = [Math.abs(touch.clientX - origin.x), Math.abs(touch.clientY - origin.y)]
      if (Math.hypot(across, down) < SLOP_PX) return
      isForbidden = !mayScroll(event.target as Element, across > down ? 'x' : 'y')
    }
    if (isForbidden && event.cancelable) event.preventDefault()
  },
}
