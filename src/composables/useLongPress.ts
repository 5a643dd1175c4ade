import { onScopeDispose } from 'vue'
import { onPageHide } from '@/platform/pageStack'
import { TAP_SLOP_PX } from './usePointerDrag'
import { useTimers } from './useTimers'

interface LongPressOptions<Item> {
  delay?: number
  /** A long press has ended, in whatever way: also when its screen has gone. */
  onRelease?: (item: Item) => unknown
}

/** Acts when a finger or the mouse is held on an element; the right button and the menu key act at once. */
export function useLongPress<Item = void>(
  action: (item: Item) => unknown,
  { delay = 500, onRelease }: LongPressOptions<Item> = {},
) {
  const timers = useTimers()
  let endPress: (() => void) | undefined

  function pointerdown(down: PointerEvent, item: Item) {
    if (!down.isPrimary || down.button !== 0) return
    endPress?.()
    let isLong = false
    const stopWaiting = timers.after(delay, () => {
      isLong = true
      swallowNextClick()
      action(item)
    })
    const move = (event: PointerEvent) => {
      const distance = Math.hypot(event.clientX - down.clientX, event.clientY - down.clientY)
      if (distance >= TAP_SLOP_PX) stopWaiting()
    }
    const end = (event: PointerEvent) => event.pointerId === down.pointerId && endPress?.()
    // Listens on the window: what the action opens may cover or remove the element.
    const unlisten = [listen('pointermove', move), listen('pointerup', end), listen('pointercancel', end)]
    endPress = () => {
      endPress = undefined
      stopWaiting()
      unlisten.forEach((stop) => stop())
      if (isLong) onRelease?.(item)
    }
  }

  function contextmenu(event: MouseEvent, item: Item) {
    event.preventDefault()
    if (endPress) return
    action(item)
    onRelease?.(item)
  }

  const on = (item: Item) => ({
    pointerdown: (event: PointerEvent) => pointerdown(event, item),
    contextmenu: (event: MouseEvent) => contextmenu(event, item),
  })

  onScopeDispose(() => endPress?.())
  // The finger may still be down, but what it holds is covered, maybe by an alarm.
  onPageHide(() => endPress?.())
  return { on, listeners: on(undefined as Item) }
}

function listen<Name extends keyof WindowEventMap>(
  name: Name,
  listener: (event: WindowEventMap[Name]) => void,
) {
  window.addEventListener(name, listener, true)
  return () => window.removeEventListener(name, listener, true)
}

/** The finger that lifts must press neither the element nor the mask that has opened under it. */
function swallowNextClick() {
  const stop = () => unlisten.forEach((each) => each())
  const swallow = (event: MouseEvent) => {
    stop()
    // A click made by the keyboard has no count and belongs to no press.
    if (event.detail === 0) return
    event.stopPropagation()
    event.preventDefault()
  }
  const unlisten = [listen('click', swallow), listen('pointerdown', stop)]
}
