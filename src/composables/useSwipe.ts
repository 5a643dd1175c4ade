import { ref, type Ref } from 'vue'
import { flingGuard } from '@/platform/flingGuard'

const SLIDE_MS = 200
/** A finger that has moved less is still tapping. */
const SLOP_PX = 10
const FLICK = { ms: 300, px: 40 }
/** The share of the width past which a slow drag turns the page. */
const TURNING_POINT = 0.3
const KEEPS_ITS_DRAGS = '[role="slider"], input, [data-no-swipe]'

interface SwipeOptions {
  canTurn: () => boolean
  onStart: () => void
  /** Called when the slide has ended: 1 for the next page, -1 for the previous one. */
  onTurn: (step: number) => void
}

/** Moves a track sideways under the finger and lets it slide to the neighbouring page or back. */
export function useSwipe(track: Ref<HTMLElement | undefined>, { canTurn, onStart, onTurn }: SwipeOptions) {
  /** Where the incoming page lies: 1 to the right, -1 to the left, 0 when idle. */
  const side = ref(0)
  let press: { id: number; x: number; y: number; time: number; isSwipe: boolean } | undefined
  let offset = 0
  let endSlide: (() => void) | undefined
  let swallowsClick = false

  // Written straight to the element: a move must not cost a render.
  function place(px: number) {
    offset = px
    if (track.value) track.value.style.transform = px === 0 ? '' : `translateX(${px}px)`
  }

  function slide(element: HTMLElement, step: number) {
    const frames = [offset, -step * element.offsetWidth].map((px) => ({ transform: `translateX(${px}px)` }))
    const animation = element.animate(frames, { duration: SLIDE_MS, easing: 'ease-out', fill: 'forwards' })
    endSlide = () => {
      endSlide = undefined
      animation.cancel()
      place(0)
      side.value = 0
      if (step !== 0) onTurn(step)
    }
    animation.onfinish = () => endSlide?.()
  }

  function pointerdown(event: PointerEvent) {
    swallowsClick = false
    if (!event.isPrimary || event.button !== 0) return
    endSlide?.()
    if (event.target instanceof Element && event.target.closest(KEEPS_ITS_DRAGS)) return
    press = { id: event.pointerId, x: event.clientX, y: event.clientY, time: event.timeStamp, isSwipe: false }
  }

  function pointermove(event: PointerEvent) {
    if (press?.id !== event.pointerId) return
    const across = event.clientX - press.x
    if (!press.isSwipe) {
      const down = Math.abs(event.clientY - press.y)
      if (Math.max(Math.abs(across), down) < SLOP_PX) return
      if (down > Math.abs(across) || event.buttons === 0) return void (press = undefined)
      press.isSwipe = swallowsClick = true
      track.value?.setPointerCapture(event.pointerId)
      onStart()
    }
    side.value = across < 0 ? 1 : -1
    place(canTurn() ? across : across / 4)
  }

  function release(event: PointerEvent) {
    if (press?.id !== event.pointerId) return
    const { isSwipe, time } = press
    press = undefined
    if (!isSwipe || !track.value) return
    const needed = event.timeStamp - time < FLICK.ms ? FLICK.px : track.value.offsetWidth * TURNING_POINT
    const turns = event.type === 'pointerup' && canTurn() && Math.abs(offset) > needed
    slide(track.value, turns ? side.value : 0)
  }

  function clickCapture(event: MouseEvent) {
    // A click made by the keyboard has no count and belongs to no swipe.
    if (swallowsClick && event.detail > 0) event.stopPropagation()
  }

  const dragstart = (event: DragEvent) =>
    press && event.target instanceof HTMLImageElement && event.preventDefault()

  return {
    side,
    listeners: {
      ...flingGuard,
      pointerdown,
      pointermove,
      pointerup: release,
      pointercancel: release,
      clickCapture,
      dragstart,
    },
  }
}
