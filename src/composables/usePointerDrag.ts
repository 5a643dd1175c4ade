import { computed, shallowRef } from 'vue'
import { flingGuard } from '@/platform/flingGuard'
import { usePage } from '@/platform/pageStack'

/** A pointer that has moved less is still tapping. */
export const TAP_SLOP_PX = 8
/** How far beside a knob a thumb may land and still mean it. */
export const THUMB_PX = 32

/** Where the pointer is, measured in the element as it was when it was pressed. */
export interface DragPoint {
  x: number
  y: number
  /** The distance from the press. */
  dx: number
  dy: number
  width: number
  height: number
  /** False as long as the gesture is a tap. */
  moved: boolean
}

interface DragOptions {
  onStart?: (point: DragPoint) => unknown
  onMove?: (point: DragPoint) => unknown
  onEnd?: (point: DragPoint) => unknown
  /** A started gesture was cancelled by the system, or its control was disabled. */
  onCancel?: (point: DragPoint) => unknown
  /** A finger that goes up or down is scrolling, so a touch starts only once its direction is known. */
  axis?: 'x'
  /** Whether a finger that lands there may move the control up or down; if not, it acts as with `axis`. */
  keepsFinger?: (press: DragPoint, pageScrolls: boolean) => boolean
  enabled?: () => boolean
  /** Whether a press there takes the control; by default any does. Elsewhere a finger scrolls. */
  grips?: (press: DragPoint) => boolean
  /** For an element with buttons in it: the pointer is captured only once it moves, so taps reach them. */
  leavesTaps?: boolean
}

interface Press {
  id: number
  box: DOMRect
  origin: DragPoint
  latest: DragPoint
  hasStarted: boolean
}

function isOnScrollingPage({ parentElement: parent }: Element): boolean {
  if (!parent) return false
  const scrolls = parent.scrollHeight > parent.clientHeight + 1
  return (scrolls && /auto|scroll/.test(getComputedStyle(parent).overflowY)) || isOnScrollingPage(parent)
}

/** One gesture of a finger, a pen or the mouse on the element that has the listeners. */
export function usePointerDrag(options: DragOptions) {
  const { onStart, onMove, onEnd, onCancel, axis, keepsFinger, enabled, grips, leavesTaps } = options
  const press = shallowRef<Press>()
  /** A touch that has come and gone in one place, and may have been a tap. */
  let touched: Press | undefined
  const isEnabled = () => enabled?.() ?? true
  const { isFront } = usePage()
  const pressOf = (event: PointerEvent) => (press.value?.id === event.pointerId ? press.value : undefined)

  function start(held: Press) {
    held.hasStarted = true
    onStart?.(held.origin)
  }

  function cancel() {
    const held = press.value
    press.value = undefined
    if (held?.hasStarted) onCancel?.(held.latest)
  }

  function pointerdown(event: PointerEvent) {
    touched = undefined
    if (press.value || event.button !== 0 || !isEnabled()) return
    const element = event.currentTarget as Element
    const box = element.getBoundingClientRect()
    const [x, y] = [event.clientX - box.left, event.clientY - box.top]
    const origin = { x, y, dx: 0, dy: 0, width: box.width, height: box.height, moved: false }
    if (grips && !grips(origin)) return
    if (!leavesTaps) element.setPointerCapture(event.pointerId)
    press.value = { id: event.pointerId, box, origin, latest: origin, hasStarted: false }
    const mayBeScrolling = axis || keepsFinger?.(origin, isOnScrollingPage(element)) === false
    if (!mayBeScrolling || event.pointerType === 'mouse') start(press.value)
  }

  function pointermove(event: PointerEvent) {
    const held = pressOf(event)
    // What an alarm has covered stays as it was last seen, wherever the finger goes.
    if (!held || !isFront.value) return
    if (!isEnabled()) return cancel()
    const [x, y] = [event.clientX - held.box.left, event.clientY - held.box.top]
    if (x === held.latest.x && y === held.latest.y) return
    const [dx, dy] = [x - held.origin.x, y - held.origin.y]
    const moved = held.latest.moved || Math.hypot(dx, dy) >= TAP_SLOP_PX
    held.latest = { ...held.origin, x, y, dx, dy, moved }
    if (!held.hasStarted) {
      if (!moved) return
      if (Math.abs(dx) <= Math.abs(dy)) return cancel()
      start(held)
    }
    if (leavesTaps && moved) (event.currentTarget as Element).setPointerCapture(event.pointerId)
    onMove?.(held.latest)
  }

  function pointerup(event: PointerEvent) {
    const held = pressOf(event)
    if (!held) return
    if (!isEnabled()) return cancel()
    press.value = undefined
    if (held.hasStarted) onEnd?.(held.latest)
    else touched = held
  }

  /** A tap moves the control with its click: a finger that stops a page in momentum scrolling makes none. */
  function clickCapture() {
    const tap = touched
    touched = undefined
    if (!tap || !isEnabled()) return
    start(tap)
    onEnd?.(tap.latest)
  }

  /** Newer browsers tell sooner, by a touch that can't be prevented. */
  function touchstart(event: TouchEvent) {
    flingGuard.touchstart(event)
    if (!event.cancelable) cancel()
  }

  /** Once the gesture is the control's, the browser makes neither a scroll nor a fling of it. */
  function touchmove(event: TouchEvent) {
    if (!press.value?.hasStarted) flingGuard.touchmove(event)
    else if (event.cancelable) event.preventDefault()
  }

  const pointercancel = (event: PointerEvent) => pressOf(event) && cancel()
  const lostpointercapture = (event: PointerEvent) =>
    event.target === event.currentTarget && pointercancel(event)
  /** A long press on a control has no click, and must not open the browser's context menu. */
  function contextmenu(event: Event) {
    if (!press.value) return
    event.preventDefault()
    if (!press.value.hasStarted && isEnabled()) start(press.value)
  }

  return {
    /** True from the press on. */
    isDragging: computed(() => !!press.value),
    listeners: {
      touchstart,
      touchmove,
      pointerdown,
      pointermove,
      pointerup,
      pointercancel,
      lostpointercapture,
      contextmenu,
      clickCapture,
    },
  }
}
