import { dialogs, loadings } from './feedback/state'
import { canPressBack } from './pageStack'

/** The end of a press is lost when what was pressed has gone. */
const LONGEST_PRESS = 60_000

let usedAt = performance.now()
/** A finger may rest on a slider, or on a page that it scrolls, without a move. */
let isHeld = false

function noteUse(event: Event) {
  usedAt = performance.now()
  if (event instanceof PointerEvent) isHeld = event.buttons > 0
  else if (event.type.startsWith('touch')) isHeld = false
}

if (typeof window !== 'undefined') {
  const signs = ['pointerdown', 'pointermove', 'pointerup', 'touchend', 'touchcancel']
  for (const event of [...signs, 'keydown', 'input', 'wheel', 'visibilitychange'])
    window.addEventListener(event, noteUse, { capture: true, passive: true })
}

/** Whether nothing covers the first page, and nobody has touched the app for that long. */
export const isLeftAlone = (duration: number) =>
  performance.now() - usedAt >= (isHeld ? LONGEST_PRESS : duration) &&
  !canPressBack() &&
  dialogs.value.length + loadings.value.length === 0
