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

async function press(locator: Locator, spot?: Spot) {
  const { mouse } = locator.page()
  const { x, y } = await aimAt(locator, spot)
  await mouse.move(x, y)
  await mouse.down()
}

export async function drag(locator: Locator, { from, to, hold, release = true }: DragOptions) {
  const page = locator.page()
  await press(locator, from)
  const goal = 'boundingBox' in to ? await pointIn(to) : await pointIn(locator, to)
  if (hold) await page.clock.runFor(hold)
  await page.mouse.move(goal.x, goal.y, { steps: 8 })
  if (release) await page.mouse.up()
}

export async function longPress(locator: Locator, duration = 1000) {
  await press(locator)
  await locator.page().clock.runFor(duration)
  await locator.page().mouse.up()
}
