import { setTimeout as sleep } from 'node:timers/promises'
import { queryObjects } from 'node:v8'
import type { Page } from 'playwright-core'
import { WebSocket } from 'ws'

export const MB = 1024 * 1024
/** Longer than a toast shows or a page waits for the browser's history. */
const COMING_TO_REST = 4000

/** What the page holds after collection. The browser counts what has left the document too. */
export async function censusOf(page: Page) {
  await sleep(COMING_TO_REST)
  const tools = await page.context().newCDPSession(page)
  // What one collection frees may let go of more in the next.
  for (let pass = 0; pass < 3; pass++) await tools.send('HeapProfiler.collectGarbage')
  const { usedSize } = await tools.send('Runtime.getHeapUsage')
  const { nodes, jsEventListeners } = await tools.send('Memory.getDOMCounters')
  await tools.detach()
  const timers = await page.evaluate(() => window.soak.timers())
  // The bridge runs in this process, beside the simulator. Counting collects first.
  const sockets = queryObjects(WebSocket, { format: 'count' })
  return { heap: usedSize / MB, elements: nodes, listeners: jsEventListeners, timers, sockets }
}

export type Census = Awaited<ReturnType<typeof censusOf>>
