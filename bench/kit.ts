import { gzipSync } from 'node:zlib'
import type { Locator, Page, Response } from 'playwright-core'
import type { Simulator } from '../simulator'
import type { App, AppOptions } from '../tests/kit/app'

/** What one run of a figure is given. All of it is made anew for each run. */
export interface Run {
  simulator: Simulator
  /** The app as the tests start it, built as for production but with their hook, on the real clock. */
  start(options?: AppOptions): Promise<App>
  /**
   * A window for the exact build that is shipped, not yet loaded: `app.page.goto(app.url)` starts it.
   * The build with the hook is started by `app.launch()`.
   */
  prepare(options?: AppOptions, build?: 'shipped' | 'hooked'): Promise<App>
}

export interface Figure {
  name: string
  unit: string
  /** The highest median that passes. */
  limit: number
  /** Five unless given. */
  runs?: number
  measure(run: Run): Promise<number>
}

/** Makes the page's processor slower by this factor, as that of a cheap phone. */
export async function slowProcessor(page: Page, rate: number) {
  const tools = await page.context().newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate })
}

/** Returns a reader of the JavaScript loaded from now until it is read, in KB compressed with gzip. */
export function watchScripts(page: Page) {
  // By address: a script that is fetched and then imported is transferred once.
  const sizes = new Map<string, Promise<number>>()
  const weigh = (response: Response) => {
    if (!response.headers()['content-type']?.includes('javascript')) return
    const size = response.body().then((body) => gzipSync(body).length)
    sizes.set(response.url(), size)
  }
  page.on('response', weigh)
  return async () => {
    page.off('response', weigh)
    return (await Promise.all(sizes.values())).reduce((sum, size) => sum + size, 0) / 1024
  }
}

/** Returns a reader of the durations, in ms, of all tasks above 50 ms from now on. The app must be loaded. */
export async function watchLongTasks(page: Page) {
  const reader = await page.evaluateHandle(() => {
    const seen: PerformanceEntry[] = []
    const observer = new PerformanceObserver((list) => seen.push(...list.getEntries()))
    observer.observe({ type: 'longtask' })
    return () => {
      seen.push(...observer.takeRecords())
      return seen.map(({ duration }) => duration)
    }
  })
  return () => reader.evaluate((read) => read())
}

/** How many milliseconds something takes, seen from outside the page. */
export async function timeOf(action: () => Promise<unknown>) {
  const begun = performance.now()
  await action()
  return performance.now() - begun
}

/**
 * Returns a reader of the time from the next click to the first painted frame in which `count` elements fit the
 * selector. It is taken inside the page, so the round trip to the browser isn't measured.
 */
export async function stopwatch(page: Page, selector: string, count: number) {
  const result = await page.evaluateHandle(
    ([selector, count]) => ({
      time: new Promise<number>((resolve) =>
        addEventListener(
          'click',
          async ({ timeStamp }) => {
            while (document.querySelectorAll(selector).length < count)
              await new Promise(requestAnimationFrame)
            // A timer set in a frame's callback runs once that frame has been drawn.
            setTimeout(() => resolve(performance.now() - timeStamp))
          },
          { capture: true, once: true },
        ),
      ),
    }),
    [selector, count] as const,
  )
  return () => result.evaluate(({ time }) => time)
}

/** A finger rests a moment before it lifts, which is when the tap counts. */
const FINGER_DOWN = 100

/**
 * Returns a bare click on the target: a locator's own would run its search and checks inside the time that is
 * measured.
 */
export async function aimAt(target: Locator) {
  const { x, y, width, height } = (await target.boundingBox())!
  return () => target.page().mouse.click(x + width / 2, y + height / 2, { delay: FINGER_DOWN })
}

/**
 * With an inspector attached, as here, each log line also has its stack described and sent away, which no
 * phone pays for. Masking the line and turning it into text are the app's work, and are still measured.
 */
export const muteLog = () => void (console.log = () => {})
