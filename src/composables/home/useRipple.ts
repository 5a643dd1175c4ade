import { onScopeDispose, shallowRef, watch, type Ref } from 'vue'
import { afterNextPaint } from '@/platform/drawing'

/** As many cards as a cheap phone redraws without noticeable lag. */
const CARDS_PER_PAINT = 4

const waiting = new Set<() => void>()
let redrawn = 0

function redrawSome() {
  for (const redraw of waiting) {
    if (redrawn === CARDS_PER_PAINT) return
    if (redrawn++ === 0) afterNextPaint(startOver)
    waiting.delete(redraw)
    redraw()
  }
}

function startOver() {
  redrawn = 0
  redrawSome()
}

/**
 * A card's state as it is shown. One change shows at once; when a scene switches the whole home,
 * the cards follow a few per animation frame, each straight to its newest state.
 */
export function useRipple<State>(read: () => State): Readonly<Ref<State>> {
  const shown = shallowRef(read())
  const redraw = () => void (shown.value = read())

  watch(read, () => {
    waiting.add(redraw)
    redrawSome()
  })
  onScopeDispose(() => waiting.delete(redraw))
  return shown
}
