import { shallowRef } from 'vue'
import { useTimers } from '@/composables/useTimers'

/** A press that lasts longer is no tap. */
const RECOGNISED_AFTER = 500
const HELD_FOR = 1500
const SLOP_PX = 10

interface LongPressOptions<Item> {
  onTap: (item: Item) => void
  /** The press has turned out to be a long one. False when holding on will lead nowhere. */
  onRecognised: (item: Item) => boolean
  onHeld: (item: Item) => void
}

/** Tells taps from long presses on the items of a list: `<li v-on="listenersFor(item)">`. */
export function useLongPress<Item>({ onTap, onRecognised, onHeld }: LongPressOptions<Item>) {
  /** The item that is on its way to `onHeld`. */
  const held = shallowRef<Item>()
  const timers = useTimers()
  let start: { x: number; y: number } | undefined
  let wasLong = false

  function end() {
    timers.cancelAll()
    start = held.value = undefined
  }

  function recognise(item: Item) {
    wasLong = true
    if (!onRecognised(item)) return
    held.value = item
    timers.after(HELD_FOR, () => {
      end()
      onHeld(item)
    })
  }

  function begin(item: Item, event: PointerEvent) {
    end()
    wasLong = false
    // A finger that rests on a slider is choosing a value.
    const isOnSlider = event.target instanceof Element && event.target.closest('[role="slider"]')
    if (!event.isPrimary || event.button !== 0 || isOnSlider) return
    start = { x: event.clientX, y: event.clientY }
    timers.after(RECOGNISED_AFTER, () => recognise(item))
  }

  function pointermove({ clientX, clientY }: PointerEvent) {
    if (start && Math.hypot(clientX - start.x, clientY - start.y) > SLOP_PX) end()
  }

  const listenersFor = (item: Item) => ({
    pointerdown: (event: PointerEvent) => begin(item, event),
    pointermove,
    pointerup: end,
    // A touch that turns into scrolling is cancelled by the browser; a wheel has to be heard.
    pointercancel: end,
    pointerleave: end,
    wheelPassive: end,
    contextmenu: (event: Event) => event.preventDefault(),
    // A click made by the keyboard has no count and follows no press.
    click: (event: MouseEvent) => (wasLong && event.detail > 0) || onTap(item),
  })

  return { held, listenersFor }
}
