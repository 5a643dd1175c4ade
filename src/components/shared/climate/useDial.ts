import { computed, ref } from 'vue'
import { usePointerDrag, type DragPoint } from '@/composables/usePointerDrag'
import type { Point } from '@/utils/geometry'
import { valueAfterKey } from '@/utils/sliderScale'

/** A dial's drawing surface in its own units, with the dial's centre at 0, 0. */
export type Surface = [left: number, top: number, width: number, height: number]

interface Dial {
  surface: () => Surface
  position: () => number
  last: () => number
  /** Whether a press there grabs the knob. Without it, the knob jumps to wherever the finger is. */
  grips?: (point: Point) => boolean
  /** Where a finger turns it by going up or down; by default wherever it grips. */
  keepsFinger?: (point: Point, pageScrolls: boolean) => boolean
  positionAt: (to: Point, from: Point, position: number) => number | undefined
  onChanging: (position: number) => void
  /** Without a position when the touch chose none. */
  onChanged: (position?: number) => void
  onCancel: () => void
}

/** The gesture of a dial with the positions 0 to `last`. While a finger holds the knob, reports don't move it. */
export function useDial(dial: Dial) {
  const held = ref<number>()
  const position = computed(() => held.value ?? dial.position())
  /** Where the finger was last seen; nothing while no gesture is under way. */
  let finger: Point | undefined

  function onSurface({ x, y, width }: DragPoint) {
    const [left, top, units] = dial.surface()
    return { x: left + (x * units) / width, y: top + (y * units) / width }
  }

  function follow(to: Point) {
    const next = dial.positionAt(to, finger ?? to, position.value)
    finger = to
    if (next === undefined) return
    held.value = next
    dial.onChanging(next)
  }

  function end(tell: (chosen?: number) => void) {
    tell(held.value)
    finger = held.value = undefined
  }

  const { listeners } = usePointerDrag({
    grips: (press) => dial.grips?.(onSurface(press)) ?? true,
    keepsFinger: (press, pageScrolls) => dial.keepsFinger?.(onSurface(press), pageScrolls) ?? true,
    onStart(press) {
      const point = onSurface(press)
      if (!dial.grips) return follow(point)
      finger = point
      held.value = dial.position()
    },
    // A thumb that lands on the knob jitters; that is not a turn yet.
    onMove: (point) => point.moved && follow(onSurface(point)),
    onEnd: () => end(dial.onChanged),
    onCancel: () => end(dial.onCancel),
  })

  function keydown(event: KeyboardEvent) {
    const next = valueAfterKey(event.key, position.value, { min: 0, max: dial.last(), step: 1 })
    if (next === undefined) return
    event.preventDefault()
    if (next !== position.value) dial.onChanged(next)
  }

  return { position, isHeld: computed(() => held.value !== undefined), listeners: { ...listeners, keydown } }
}

/** What a screen reader needs of a dial whose position 0 stands for `min`. */
export const dialRole = (label: string, min: number, position: number, last: number) => ({
  role: 'slider',
  tabindex: 0,
  'aria-label': label,
  'aria-valuemin': min,
  'aria-valuemax': min + Math.max(last, 0),
  'aria-valuenow': min + position,
})

/** The events of a dial that counts in positions. */
export interface DialEmit {
  (event: 'changing', position: number): void
  (event: 'changed', position?: number): void
  (event: 'cancel'): void
}

export const reportsTo = (emit: DialEmit) => ({
  onChanging: (position: number) => emit('changing', position),
  onChanged: (position?: number) => emit('changed', position),
  onCancel: () => emit('cancel'),
})
