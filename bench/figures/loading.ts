// The shipped build over Wi-Fi: 1,000 devices, a slow phone, and the splash tapped away at its first instant.
import { gzipSync } from 'node:zlib'
import { muteLog, slowProcessor, type Figure, type Run } from '../kit'
import { overWifi } from '../wifi'

const CARDS_IN_A_ROOM = 25

declare global {
  interface Window {
    /** When the first room was drawn, counted from opening the address. */
    firstRoom: Promise<number>
  }
}

/** Runs in the page before the app. */
function skipSplashAndTime(cards: number) {
  performance.setResourceTimingBufferSize(2000)
  window.firstRoom = new Promise((resolve) => {
    const observer = new MutationObserver(() => {
      document.querySelector<HTMLElement>('.launch-film button')?.click()
      if (document.querySelectorAll('article').length < cards) return
      observer.disconnect()
      // A timer set in a frame's callback runs once that frame has been drawn.
      requestAnimationFrame(() => setTimeout(() => resolve(performance.now())))
    })
    observer.observe(document, { childList: true, subtree: true })
  })
}

async function phone({ prepare }: Run) {
  const app = await prepare({ state: 'large', through: overWifi })
  const { page } = app
  await slowProcessor(page, 4)
  await page.addInitScript(muteLog)
  await page.addInitScript(skipSplashAndTime, CARDS_IN_A_ROOM)

  /** Returns the time to the first room, and every file asked for until the app is idle. */
  return async function open() {
    await page.goto('about:blank')
    await page.goto(app.url, { waitUntil: 'commit' })
    const time = await page.evaluate(() => window.firstRoom)
    await app.text('北京·东城').waitFor()
    await app.settle()
    const files = await page.evaluate(() =>
      (performance.getEntriesByType('resource') as PerformanceResourceTiming[]).map(
        ({ name, startTime, transferSize }) => ({ name, startTime, transferSize }),
      ),
    )
    return { time, files: files.filter(({ name }) => /\/(assets|static)\//.test(name)) }
  }
}

async function firstStart(run: Run) {
  const { time, files } = await (await phone(run))()
  const early = files.filter(({ name, startTime }) => startTime <= time && /\.(js|css)$/.test(name))
  return { time, code: [...new Set(early.map(({ name }) => name))] }
}

const kilobytesOf = async (address: string) =>
  gzipSync(await (await fetch(address)).arrayBuffer()).length / 1024
const sum = (numbers: number[]) => numbers.reduce((total, each) => total + each, 0)

export default [
  {
    name: 'Scripts and style sheets fetched until the first room, over Wi-Fi',
    unit: 'files',
    limit: 12,
    runs: 1,
    measure: async (run) => (await firstStart(run)).code.length,
  },
  {
    name: 'Their JavaScript, compressed',
    unit: 'KB',
    limit: 105,
    runs: 1,
    async measure(run) {
      const scripts = (await firstStart(run)).code.filter((name) => name.endsWith('.js'))
      return sum(await Promise.all(scripts.map(kilobytesOf)))
    },
  },
  {
    name: 'From opening the address to the first room of 1,000 devices, over Wi-Fi',
    unit: 'ms',
    limit: 1600,
    measure: async (run) => (await firstStart(run)).time,
  },
  {
    name: 'Scripts, styles, pictures and film fetched at the second start',
    unit: 'bytes',
    limit: 0,
    runs: 1,
    async measure(run) {
      const open = await phone(run)
      await open()
      return sum((await open()).files.map(({ transferSize }) => transferSize))
    },
  },
] satisfies Figure[]
