/*
 * Times a home of 1,000 devices from inside the page, with the processor slowed four times except
 * for the swipe. One path starts at the splash and yields both a time and a script size; the
 * others go through a shared start that waits until the app is at rest before it slows the
 * processor. After that, a watcher is placed in the page first, then the tap, burst or swipe is
 * made, and the watcher is read last. Figures share no state: two that read the same scenario run
 * it separately.
 */
import type { Control } from '../../simulator/core/control'
import { optionNamed } from '../../src/utils/deviceFunctions'
import {
  aimAt,
  muteLog,
  slowProcessor,
  stopwatch,
  watchLongTasks,
  watchScripts,
  type Figure,
  type Run,
} from '../kit'

const SLOWER = 4
const CARDS_IN_A_ROOM = 25
/** How long a person looks at the splash before tapping it away. */
const SKIPS_AFTER = 1000
const BURST = 1000
const PICTURE_MS = 1000 / 60
const LAMP = 'article [role="switch"]'

async function skipSplash({ prepare }: Run) {
  const app = await prepare({ state: 'large', motion: true })
  // The script watch must be in place before the page is opened. The stopwatch below must come
  // after it, since a listener set in the old document would be lost with it.
  const loaded = watchScripts(app.page)
  await slowProcessor(app.page, SLOWER)
  await app.page.addInitScript(muteLog)
  await app.page.goto(app.url, { waitUntil: 'commit' })
  const time = await stopwatch(app.page, 'article', CARDS_IN_A_ROOM)
  // Tapped from inside: on a busy machine the button may be gone before a click from outside arrives.
  await app.page.evaluate(async (reactionTime) => {
    const find = () => [...document.querySelectorAll('button')].find((each) => /跳过/.test(each.innerText))
    while (!find()) await new Promise(requestAnimationFrame)
    await new Promise((resolve) => setTimeout(resolve, reactionTime))
    // This click is what the stopwatch's listener waits for, so the reaction time before it isn't
    // counted.
    find()!.click()
  }, SKIPS_AFTER)
  // Read in this order, the sizes cover what was loaded until the first room was drawn.
  return { time: await time(), kilobytes: await loaded() }
}

/**
 * A `slower` of 1 leaves the processor at full speed, as the swipe needs.
 */
async function largeHome({ start, simulator }: Run, slower = SLOWER) {
  const app = await start({ state: 'large', motion: true })
  await app.css(LAMP).first().waitFor()
  await simulator.control.waitForSocket()
  await app.text('北京·东城').waitFor()
  // The start is over once both neighbouring rooms are laid out.
  await app.page.locator('.room-page.unseen').nth(1).waitFor({ state: 'attached' })
  await app.settle()
  await app.page.evaluate(muteLog)
  // Slowed only after the app has settled, so that the start itself doesn't take four times as
  // long.
  await slowProcessor(app.page, slower)
  return app
}

/**
 * Names the devices whose 开关 function offers both 开 and 关. Others are left out, as the burst sends
 * both values.
 */
const switchesOf = (control: Control) =>
  control.home().devices.flatMap((device) => {
    const power = device.equipment_act.find((fn) => fn.act_name === '开关')
    return optionNamed(power, '开') && optionNamed(power, '关') ? [device.equipment_name] : []
  })

/** Turns every switch of the home, round and round; the first room's come last and all end up on. */
function sendBurst(control: Control, switches: string[]) {
  // With 400 switches, `left` runs from 999 to 400 sending 关, then from 399 to 0 sending 开. Each
  // switch thus gets 开 as its last value, and `switches[0]` gets the final frame.
  for (let left = BURST - 1; left >= 0; left--)
    control.report(switches[left % switches.length]!, '开关', left < switches.length ? '开' : '关')
}

async function burst(run: Run) {
  const { control } = run.simulator
  const { page, within, css } = await largeHome(run)
  const lamp = within(css('article').first()).role('switch')
  // Turned off and seen to be off before the watch begins, so that the page can't count as all on
  // before the burst.
  control.report((await lamp.getAttribute('aria-label'))!, '开关', '关')
  await lamp.and(css('[aria-checked="false"]')).waitFor()

  // The first lamp's frame is the very last, so the cards can't all be on any sooner.
  const switches = switchesOf(control)
  // The promise is wrapped in an object because `evaluateHandle` waits for a promise that is
  // returned bare, and this one can't resolve until the burst has been sent.
  const end = await page.evaluateHandle(
    ([selector, names]) => {
      const keys = [...document.querySelectorAll(selector)].filter((key) => names.includes(key.ariaLabel!))
      async function whenAllAreDrawnOn() {
        while (keys.some((key) => key.ariaChecked !== 'true')) await new Promise(requestAnimationFrame)
        // A timer set after the frame's callback lets that frame be drawn before the time is
        // taken.
        await new Promise((resolve) => setTimeout(resolve))
        return Date.now()
      }
      return { time: whenAllAreDrawnOn() }
    },
    [LAMP, switches] as const,
  )
  const pauses = await watchLongTasks(page)
  // Both ends use `Date.now()`, since `performance.now()` counts from a different origin in the
  // page than in this process.
  const begun = Date.now()
  sendBurst(control, switches)
  const time = (await end.evaluate(({ time }) => time)) - begun
  // The 0 stands in for an empty list, for which `Math.max` would give -Infinity.
  return { time, longestPause: Math.max(0, ...(await pauses())) }
}

export default [
  {
    name: 'From the end of the splash to the first room of 1,000 devices',
    unit: 'ms',
    limit: 1000,
    measure: async (run) => (await skipSplash(run)).time,
  },
  {
    name: 'JavaScript loaded until the first room shows',
    unit: 'KB',
    limit: 120,
    runs: 1,
    measure: async (run) => (await skipSplash(run)).kilobytes,
  },
  {
    name: 'From a burst of 1,000 frames to the last card being right',
    unit: 'ms',
    limit: 1000,
    measure: async (run) => (await burst(run)).time,
  },
  {
    name: 'The longest pause during that burst (0: none above 50 ms)',
    unit: 'ms',
    limit: 50,
    measure: async (run) => (await burst(run)).longestPause,
  },
  {
    name: 'From a tap on a switch to the changed card',
    unit: 'ms',
    limit: 100,
    // So short a time scatters widely.
    runs: 9,
    async measure(run) {
      const app = await largeHome(run)
      const off = `${LAMP}[aria-checked="false"]`
      const click = await aimAt(app.css(LAMP).first())
      // The tap must turn a lamp off: with 7 off before it, the time ends at the frame that shows
      // 8. This relies on the first lamp being on.
      const time = await stopwatch(app.page, off, (await app.page.locator(off).count()) + 1)
      await click()
      return time()
    },
  },
  {
    name: 'Pictures missed, of 60 a second, in a swipe to the next room',
    unit: 'pictures',
    limit: 0,
    async measure(run) {
      const { page, role, css } = await largeHome(run, 1)
      const next = await role('tab', '102室').elementHandle()
      const film = await next!.evaluateHandle((tab) => ({
        gaps: new Promise<number[]>((resolve) =>
          addEventListener('pointerdown', async () => {
            const times: number[] = []
            while (tab.getAttribute('aria-selected') !== 'true')
              times.push(await new Promise<number>(requestAnimationFrame))
            // Turns frame times into the gaps between them: 0, 17 and 50 give 17 and 33.
            resolve(times.slice(1).map((time, index) => time - times[index]!))
          }),
        ),
      }))
      const { y } = (await css('article').first().boundingBox())!
      await page.mouse.move(340, y + 100)
      await page.mouse.down()
      // Twenty small moves spread the swipe over several events, as a finger would.
      await page.mouse.move(60, y + 100, { steps: 20 })
      await page.mouse.up()
      const gaps = await film.evaluate(({ gaps }) => gaps)
      // A gap of 33 ms rounds to 2 pictures, so 1 was missed; one of 17 ms misses none. A gap of 5
      // ms rounds to 0, and the lower bound keeps it from counting as -1.
      return gaps.reduce((missed, gap) => missed + Math.max(Math.round(gap / PICTURE_MS) - 1, 0), 0)
    },
  },
] satisfies Figure[]
