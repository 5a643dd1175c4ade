import type { Locator } from 'playwright-core'
import { outwaitShields } from './shields'

/** A place in an element, as fractions of its width and height; it may lie outside. The middle by default. */
export interface Spot {
  x?: number
  y?: number
}

export interface DragOptions {
  from?: Spot
  /** A place in the same element, or the middle of another. */
  to: Spot | Locator
  /** Milliseconds on the app's clock between pressing and moving, as drag lists ask. */
  hold?: number
  /** False keeps the finger down, until `page.mouse.up()`. */
  release?: boolean
}

type Box = Record<'x' | 'y' | 'width' | 'height', number>

export const pointInBox = (box: Box, { x = 0.5, y = 0.5 }: Spot = {}) => ({
  x: box.x + box.width * x,
  y: box.y + box.height * y,
})

async function pointIn(locator: Locator, spot?: Spot) {
  const box = await locator.boundingBox()
  if (!box) throw new Error(`${locator} is not visible`)
  return pointInBox(box, spot)
}

/** Brings the element within reach, and returns the place to press. */
export async function aimAt(locator: Locator, spot?: Spot) {
  // Unlike a bare move, this waits until the element stands still.
  await locator.scrollIntoViewIfNeeded()
  await locator.page().locator('.feedback-layer [role="status"]').waitFor({ state: 'detached' })
  await outwaitShields(locator.page())
  // What is in view may still lie under a sticky bar.
  await locator.evaluate(
    (element, { x, y }) => {
      if (!element.contains(document.elementFromPoint(x, y))) element.scrollIntoView({ block: 'center' })
    },
    await pointIn(locator),
  )
  return pointIn(locator, spot)
}

export async function drag(locator: Locator, { from, to, hold, release = true }: DragOptions) {
  const { mouse, clock } = locator.page()
  const start = await aimAt(locator, from)
  const goal = 'boundingBox' in to ? await pointIn(to) : await pointIn(locator, to)
  await mouse.move(start.x, start.y)
  const pressed = mouse.down()
  if (hold) await pressed.then(() => clock.runFor(hold))
  // Sent together: after a wait on a busy machine, the app would take the press for a long one.
  await Promise.all([pressed, mouse.move(goal.x, goal.y, { steps: 8 })])
  if (release) await mouse.up()
}

export async function longPress(locator: Locator, duration = 1000) {
  const { mouse, clock } = locator.page()
  const { x, y } = await aimAt(locator)
  await mouse.move(x, y)
  await mouse.down()
  await clock.runFor(duration)
  await mouse.up()
}
