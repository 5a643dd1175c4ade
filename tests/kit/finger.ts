// Real touch events, so that the browser itself decides what is a tap, a scroll or a fling. They need a window
// with `touch: true`, and wait for nothing that a finger wouldn't.
import { setTimeout as pause } from 'node:timers/promises'
import type { CDPSession, Locator, Page } from 'playwright-core'
import { aimAt, pointInBox, type Spot } from './gestures'
import { readUntil } from './patience'

export interface Point {
  x: number
  y: number
}

export interface SwipeOptions {
  from?: Spot
  /** The way, in pixels. */
  by: Partial<Point>
  /** Milliseconds from pressing to lifting; the finger lifts at full speed. */
  duration?: number
}

const FRAME_MS = 16
const TAP_MS = 30
/** Animations run this much slower during a double tap, so that a busy machine's delay doesn't end it. */
const SLOW_MOTION = 5

const sessions = new WeakMap<Page, Promise<CDPSession>>()

function screenOf(page: Page) {
  const session = sessions.get(page) ?? page.context().newCDPSession(page)
  sessions.set(page, session)
  return session
}

/** One finger, step by step. `time` is the event's own in milliseconds since 1970; by default now. */
export function fingerOn(page: Page) {
  async function touch(type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: Point[], time?: number) {
    const screen = await screenOf(page)
    await screen.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: time && time / 1000 })
  }
  return {
    down: (point: Point, time?: number) => touch('touchStart', [point], time),
    move: (point: Point, time?: number) => touch('touchMove', [point], time),
    up: (time?: number) => touch('touchEnd', [], time),
  }
}

/** Taps whatever lies at that point. */
export async function tapAt(page: Page, point: Point) {
  const finger = fingerOn(page)
  const time = Date.now()
  await Promise.all([finger.down(point, time - TAP_MS), finger.up(time)])
}

/** Taps where the element is right now, `times` in quick succession. */
export async function touchTap(locator: Locator, { at, times = 1 }: { at?: Spot; times?: number } = {}) {
  // Playwright's own ways to wait and to measure would skip the app's shields.
  const measure = () => locator.evaluateAll((all) => all.map((each) => each.getBoundingClientRect()))
  const [box, ...others] = await readUntil(measure, (boxes) => boxes.length === 1)
  if (!box || others.length > 0) throw new Error(`${locator} is not one element`)
  const point = pointInBox(box, at)
  for (let count = 0; count < times; count++) {
    if (count > 0) await pause(60)
    await tapAt(locator.page(), point)
  }
}

/** Taps the element, and `gap` milliseconds of the app's animations later whatever has come to lie there. */
export async function doubleTap(locator: Locator, { at, gap = 120 }: { at?: Spot; gap?: number } = {}) {
  const page = locator.page()
  const point = await aimAt(locator, at)
  const screen = await screenOf(page)
  await screen.send('Animation.setPlaybackRate', { playbackRate: 1 / SLOW_MOTION })
  await Promise.all([tapAt(page, point), pause(gap * SLOW_MOTION)])
  await tapAt(page, { x: point.x + 2, y: point.y + 2 })
  await screen.send('Animation.setPlaybackRate', { playbackRate: 1 })
}

/** The events bear their own times, so the swipe is as brisk on a busy machine. */
export async function swipe(locator: Locator, { from, by, duration = 100 }: SwipeOptions) {
  const start = await aimAt(locator, from)
  const finger = fingerOn(locator.page())
  const steps = Math.ceil(duration / FRAME_MS)
  const began = Date.now()
  await finger.down(start, began)
  for (let step = 1; step <= steps; step++) {
    const part = step / steps
    const point = { x: start.x + (by.x ?? 0) * part, y: start.y + (by.y ?? 0) * part }
    await Promise.all([finger.move(point, began + duration * part), pause(duration / steps)])
  }
  await finger.up(began + duration)
}

/** Stops the animations that are yet to start, and returns a function that moves them to a time of theirs. */
export async function holdAnimations(page: Page) {
  await (await screenOf(page)).send('Animation.setPlaybackRate', { playbackRate: 0 })
  return (time: number) =>
    page.evaluate((time) => document.getAnimations().forEach((each) => (each.currentTime = time)), time)
}
