// The walk: leads one app along many trails of taps, and notes every fault with the name of its place.
import type { Control } from '../../../simulator'
import type { App } from '../../kit/app'
import { readUntil } from '../../kit/patience'
import { signIn } from '../../kit/signIn'
import type { Viewport } from '../../kit/window'
import { findCuts } from './cuts'
import type { Day } from './days'
import { failedRequests, flawsOf, lossesOf, namesIn, secretsIn } from './faults'
import { createWalker } from './inPage'
import { fillRipplePanel, setUpOf, widenTexts } from './setUp'
import { placeName, type Tap, type Trail } from './trail'

interface WalkOptions {
  /** By default all is well. */
  day?: Day
  /** Stored beside the user's set-up. */
  storage?: Record<string, unknown>
  /** Each place must also fit windows of these measures. */
  viewports?: Viewport[]
  /** Called once for each place, while it is on the screen. */
  onPlace?: (name: string) => Promise<unknown>
}

/** Does something at a trail's last place, and has it inspected again. */
type AtTheEnd = (inspect: (moment: string) => Promise<unknown>) => Promise<unknown>

/** Longer than any request's time-out. */
const LONGEST_WAIT = 65_000

export async function walkerOf(app: App, control: Control, options: WalkOptions = {}) {
  const { day, storage, viewports = [], onPlace } = options
  const { page } = app
  const script = `window.walker = (${createWalker})()`
  await page.addInitScript(script)
  await page.evaluate(script)
  fillRipplePanel(control)
  widenTexts(control)

  const names = namesIn(control)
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

  const isDamaged = (trail: Trail) => day !== undefined || trail.storage !== undefined

  /** Returns the function that inspects this trail's places. */
  async function startOver(trail: Trail) {
    control.heal()
    const setUp = setUpOf(control, trail.home)
    const stored = JSON.stringify({ ...setUp, ...sessionOf(trail), ...storage, ...trail.storage })
    await page.evaluate((stored) => window.testHook?.startOver(JSON.parse(stored)), stored)
    control.clearRequests()
    const kept = Object.entries(setUp).filter(([key]) => !(key in (trail.storage ?? {})))

    return async (place: string, isSpoiled = isDamaged(trail)) => {
      const sight = await look()
      const broken = isSpoiled ? [] : control.faults()
      note(place, [
        ...flawsOf(sight, trail, control, isSpoiled),
        ...(isSpoiled || visited.has(place) ? [] : await cutsInEachWindow()),
        ...lossesOf(sight, Object.fromEntries(kept)),
        ...(day?.message ? await untold(day.message, sight.toasts) : []),
        ...broken.map(({ path, reply }) => `Broken request to ${path}: ${reply?.msg}`),
      ])
      control.clearRequests()
      return sight
    }
  }

  async function tap(tap: Tap, isDue: boolean) {
    const attempt = () => page.evaluate((tap) => window.walker.tap(tap), tap)
    return isDue ? readUntil(attempt, Boolean) : attempt()
  }

  /** Waits for the screen's code and its replies, and winds the clock for as long as a mask shows. */
  async function look() {
    const toasts: string[] = []
    async function glance() {
      await app.settle()
      const sight = await page.evaluate(() => window.walker.look())
      toasts.push(...sight.toasts)
      return sight
    }

    let sight = await readUntil(glance, ({ isEmpty, route }) => !isEmpty || route === '/blank')
    for (let waited = 0; sight.isMasked && waited < LONGEST_WAIT; waited += waited + 1000) {
      await page.clock.fastForward(waited + 1000)
      sight = await glance()
    }
    // A busy machine may still owe a reply or a file.
    if (sight.isMasked) sight = await readUntil(glance, ({ isMasked }) => !isMasked)
    return { ...sight, toasts }
  }

  async function cuts() {
    const found = await readUntil(() => page.evaluate(findCuts, names), Boolean)
    return found ?? ['It never comes to rest']
  }

  async function cutsInEachWindow() {
    const own = page.viewportSize()!
    const found = await cuts()
    for (const viewport of viewports) {
      await page.setViewportSize(viewport)
      found.push(...(await cuts()).map((cut) => `At ${viewport.width} px: ${cut}`))
    }
    await page.setViewportSize(own)
    return found
  }

  async function untold(message: RegExp, toasts: string[]) {
    const failed = failedRequests(control)
    const isTold = (later: string[]) =>
      failed.length === 0 || [...toasts, ...later].some((text) => message.test(text))
    const later = isTold([]) ? [] : await readUntil(app.toasts, isTold)
    return [
      ...(isTold(later)
        ? []
        : [`The failure of ${failed} is told as ${JSON.stringify([...toasts, ...later])}`]),
      ...toasts.filter((text) => text.includes('成功')).map((text) => `A failure is told as "${text}"`),
    ]
  }

  async function leave(place: string) {
    const isOut = await readUntil(() => page.evaluate(() => window.walker.stepOut()), Boolean)
    note(place, isOut ? [] : [`It can't be left. It offers ${await offered()}`])
    if (!isOut) await app.restart('blank')
  }

  const offered = async () => (await page.evaluate(() => window.walker.controlNames())).join(' | ')

  /** The day turns bad at step `turn`. Returns the step that the bad day made impossible, if any. */
  async function follow(trail: Trail, turn: number, atTheEnd?: AtTheEnd) {
    const inspect = await startOver(trail)
    const routes = new Set<string>()
    let place = trail.name
    let stuckAt: number | undefined

    for (let step = 0; step <= trail.taps.length; step++) {
      const isBad = day !== undefined && step >= turn
      const isDue = !day || step <= turn
      const next = trail.taps[step - 1]
      if (day && step === turn) {
        // On a busy machine the place before may still be loading, and the bad day would break that too.
        if (next) await readUntil(() => page.evaluate((next) => window.walker.offers(next), next), Boolean)
        day.begin(control, trail.name)
      }
      if (next === undefined) {
        const start = JSON.stringify((isBad && day.damage?.(trail.start, trail.name)) || trail.start)
        await page.evaluate((start) => window.testHook?.begin(JSON.parse(start)), start)
      } else if (!(await tap(next, isDue))) {
        if (isDue) note(placeName(trail, step), [`Nothing to tap among ${await offered()}`])
        else stuckAt = step
        break
      }

      place = placeName(trail, step)
      if (day && !isBad) {
        await look()
        control.clearRequests()
        continue
      }
      routes.add((await inspect(place)).route)
      if (!visited.has(place)) await onPlace?.(place)
      visited.add(place)
    }

    for (const route of isDamaged(trail) ? [] : trail.routes) {
      const hasCome =
        routes.has(route) || (await readUntil(look, (sight) => sight.route === route)).route === route
      if (!hasCome) note(place, [`Never came to ${route}`])
    }
    await atTheEnd?.((moment) => inspect(`${place}, ${moment}`, true))
    await leave(place)
    return stuckAt
  }

  return {
    /**
     * Every step is taken on the bad day: where that blocks the way, the way there is walked again without faults.
     */
    async walk(trail: Trail, atTheEnd?: AtTheEnd) {
      let turn: number | undefined = 0
      while (turn !== undefined) turn = await follow(trail, turn, atTheEnd)
    },

    /** Starts the app anew with this very text under one key. */
    async restart(trail: Trail, key: string, text: string) {
      const inspect = await startOver(trail)
      await page.evaluate(([key, text]) => localStorage.setItem(key, text), [key, text] as const)
      await app.restart()
      await inspect(trail.name)
      await leave(trail.name)
    },

    /** Ends the walk, and fails with all its faults at once. */
    async finish() {
      await page.evaluate(() => window.testHook?.startOver({}))
      await app.settle()
      note('At the end')
      control.clearRequests()
      if (faults.length > 0) throw new Error(`The walk found faults:\n${[...new Set(faults)].join('\n')}`)
    },
  }
}
