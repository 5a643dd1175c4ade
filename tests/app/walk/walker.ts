// Leads one app along many trails, and notes every fault with the name of its place.
import type { Control } from '../../../simulator'
import type { App } from '../../kit/app'
import { readUntil } from '../../kit/patience'
import { signIn } from '../../kit/signIn'
import type { Day } from './days'
import { flawsOf, lossesOf, secretsIn } from './faults'
import { createWalker } from './inPage'
import { setUpOf } from './setUp'
import { placeName, type Tap, type Trail } from './trail'

export interface WalkOptions {
  /** By default all is well. */
  day?: Day
  /** Stored beside the user's set-up. */
  storage?: Record<string, unknown>
  /** Called once for each place, while it is on the screen. */
  onPlace?: (name: string, trail: Trail) => Promise<unknown>
}

/** Longer than any request's time-out. */
const LONGEST_WAIT = 65_000

export async function walkerOf(app: App, control: Control, { day, storage, onPlace }: WalkOptions = {}) {
  const { page } = app
  const script = `window.walker = (${createWalker})()`
  await page.addInitScript(script)
  await page.evaluate(script)

  const faults: string[] = []
  const visited = new Set<string>()
  const sessions = new Map<string, object>()
  const logged: string[] = []
  page.on('console', (message) => logged.push(message.text()))

  function note(place: string, found: string[] = []) {
    const leaks = secretsIn(logged.splice(0).join('\n'), control).map(
      (secret) => `The console shows ${secret}`,
    )
    for (const fault of new Set([...found, ...leaks, ...app.problems.splice(0)]))
      faults.push(`${place}: ${fault}`)
  }

  function sessionOf({ signedOut, account, home = 'wifi' }: Trail) {
    const key = `${account} ${home}`
    if (!sessions.has(key))
      sessions.set(key, signIn(control, { account, home: account === 'newcomer' ? undefined : home }))
    return signedOut ? {} : sessions.get(key)
  }

  async function startOver(trail: Trail) {
    control.heal()
    const setUp = setUpOf(control, trail.home)
    const stored = JSON.stringify({ ...setUp, ...sessionOf(trail), ...storage })
    await page.evaluate((stored) => window.testHook?.startOver(JSON.parse(stored)), stored)
    return setUp
  }

  async function tap(tap: Tap, isDue: boolean) {
    const attempt = () => page.evaluate((tap) => window.walker.tap(tap), tap)
    return isDue ? readUntil(attempt, Boolean, 1500) : attempt()
  }

  async function look() {
    await app.settle()
    const glance = () => page.evaluate(() => window.walker.look())
    const toasts: string[] = []
    let sight = await glance()
    for (let waited = 0; sight.isMasked && waited < LONGEST_WAIT; waited += waited + 1000) {
      toasts.push(...sight.toasts)
      await page.clock.fastForward(waited + 1000)
      await app.settle()
      sight = await glance()
    }
    return { ...sight, toasts: [...toasts, ...sight.toasts] }
  }

  async function leave(place: string) {
    const isOut = await readUntil(() => page.evaluate(() => window.walker.stepOut()), Boolean, 2000)
    note(place, isOut ? [] : [`It can't be left. It offers ${await offered()}`])
    if (!isOut) await app.restart('blank')
  }

  const offered = async () => (await page.evaluate(() => window.walker.controlNames())).join(' | ')

  /** The day turns bad at step `turn`. Gives the step that the bad day made impossible, if any. */
  async function follow(trail: Trail, turn: number, beforeLeaving?: () => Promise<unknown>) {
    const setUp = await startOver(trail)
    const routes = new Set<string>()
    let place = trail.name
    let stuckAt: number | undefined

    for (let step = 0; step <= trail.taps.length; step++) {
      const isBad = day !== undefined && step >= turn
      if (step === turn) day?.begin(control, trail.name)
      control.clearRequests()
      const next = trail.taps[step - 1]
      if (next === undefined) {
        const start = JSON.stringify((isBad && day.damage?.(trail.start, trail.name)) || trail.start)
        await page.evaluate((start) => window.testHook?.begin(JSON.parse(start)), start)
      } else if (!(await tap(next, !day || step <= turn))) {
        if (day && step > turn) stuckAt = step
        else note(placeName(trail, step), [`Nothing to tap. The place before offers ${await offered()}`])
        break
      }

      place = placeName(trail, step)
      const sight = await look()
      routes.add(sight.route)
      note(place, [
        ...flawsOf(sight, trail, control, isBad),
        ...lossesOf(sight, setUp),
        ...(isBad ? (day.judge?.(sight, control.requests()) ?? []) : []),
        ...(day ? [] : control.faults().map(({ path, reply }) => `Broken request to ${path}: ${reply?.msg}`)),
      ])
      if (!visited.has(place) && (isBad || !day)) {
        visited.add(place)
        await onPlace?.(place, trail)
      }
    }

    if (!day)
      note(
        place,
        trail.routes.filter((route) => !routes.has(route)).map((route) => `Never came to ${route}`),
      )
    await beforeLeaving?.()
    await leave(place)
    return stuckAt
  }

  return {
    /** Every step is taken on the bad day: where that blocks the way, the way there is walked again in health. */
    async walk(trail: Trail, beforeLeaving?: () => Promise<unknown>) {
      let turn: number | undefined = 0
      while (turn !== undefined) turn = await follow(trail, turn, beforeLeaving)
    },
    look,
    note,
    /** Ends the walk and gives its faults. */
    async finish() {
      await page.evaluate(() => window.testHook?.startOver({}))
      await app.settle()
      note('At the end')
      control.clearRequests()
      return [...new Set(faults)]
    },
  }
}
