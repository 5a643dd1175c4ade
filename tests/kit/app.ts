import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Browser, Locator } from 'playwright-core'
import { startBridge, type BridgeOptions } from '../../bridge'
import { projectRoot } from '../../scripts/builds'
import type { Simulator } from '../../simulator'
import type { TestEntry } from '../../src/testHook'
import { locatorsIn, type Text } from './locators'
import { findDevice, signIn, type DeviceChoice, type SignInOptions } from './signIn'
import { skipBlockingToasts, watchToasts } from './toasts'
import { watchProblems, watchTraffic } from './watch'
import { openWindow, type WindowOptions } from './window'

export interface AppOptions extends WindowOptions, SignInOptions {
  /** A named state of the simulator, which replaces whatever was done to it before. */
  state?: string
  signedOut?: boolean
  /** Opens this route over an empty page, in place of the main frame. */
  route?: string
  parameters?: object
  /** Opens this device's control screen over an empty page. */
  device?: DeviceChoice
  /** By default the splash is skipped. */
  entry?: TestEntry
  /** False leaves the browser's own clock in place, for measuring. */
  clock?: boolean
  /** Is given the bridge's address, and returns the one by which the window reaches it. */
  through?: (url: string) => Promise<string>
}

/** What an app runs on. `build` is a folder. */
export interface Stage {
  browser: Browser
  build: string
  simulator: Simulator
  /** By default each app gets a bridge of its own on loopback. */
  serve?: () => ReturnType<typeof startBridge>
}

type Operation = Parameters<Simulator['control']['waitForRequest']>[0]

export type App = Awaited<ReturnType<typeof prepareApp>>

/** How far the app's clock may be wound at once. */
const LONGEST_STEP = 20_000

/** A window that is ready for the app, which `launch` then loads. */
export async function prepareApp({ browser, build, simulator, serve }: Stage, options: AppOptions = {}) {
  const { control } = simulator
  if (options.state) control.setState(options.state)
  const session = options.signedOut ? {} : signIn(control, options)
  const served = { root: build, settings: simulator.settings }
  let bridge = await (serve?.() ?? startBridge(served))
  const url = (await options.through?.(bridge.url)) ?? bridge.url
  const page = await openWindow(browser, url, {
    ...options,
    storage: { ...session, ...options.storage },
  })
  const problems: string[] = []
  watchProblems(page, problems)
  const rest = await watchTraffic(page)
  const hasClock = options.clock !== false
  if (hasClock) await page.clock.install()
  const stopSkipping = hasClock ? await skipBlockingToasts(page) : undefined

  const settle = () => rest({ replies: true })
  const stored = (key: string) =>
    page.evaluate((key): unknown => JSON.parse(localStorage.getItem(key) ?? 'null') ?? undefined, key)

  async function load(entry: TestEntry) {
    await page.addInitScript((entry) => void (window.testEntry = entry), entry)
    await page.goto(url, { waitUntil: 'commit' })
    await page
      .waitForFunction(() => window.testHook, undefined, { polling: 20 })
      .catch((error: Error) => {
        throw new Error(`The app did not start.\n${problems.join('\n')}`, { cause: error })
      })
    await rest({ replies: false })
  }

  async function open(route: string, parameters: object = {}) {
    const path = route.replace(/^\/?/, '/')
    const isKnown = await page.evaluate(([path, parameters]) => window.testHook?.open(path, parameters), [
      path,
      parameters,
    ] as const)
    if (!isKnown) throw new Error(`There is no route ${path}`)
    await rest({ replies: false })
  }

  async function openDevice(choice: DeviceChoice) {
    const { record } = findDevice(control, choice, options.home)
    await page.evaluate((text) => window.testHook?.openDevice(JSON.parse(text)), JSON.stringify(record))
    await rest({ replies: false })
    return record
  }

  const locators = locatorsIn(page)
  const tap = (name: Text) => tapTopmost(locators.tappable(name), locators.text(name))
  async function tapEach(...names: Text[]) {
    for (const name of names) await tap(name)
  }

  /** Answers the open question with "取消", after which this operation must never have been asked for. */
  async function decline(operation?: Operation) {
    const question = locators.role('dialog', '提示').last()
    await question.getByRole('button', { name: '取消', exact: true }).click()
    await question.waitFor({ state: 'hidden' })
    await settle()
    if (operation && control.requests(operation).length > 0) throw new Error(`"取消" sent ${operation}`)
  }

  return {
    page,
    url,
    /** What went wrong so far. A test that provokes something takes it out again. */
    problems,

    ...locators,
    within: (scope: Locator) => locatorsIn(page, scope),
    front: page.locator('[data-front]'),
    dialog: page.getByRole('dialog'),
    mask: page.locator('.feedback-layer').getByRole('status'),
    toast: page.locator('.feedback-layer').getByRole('alert'),
    ...(await watchToasts(page)),
    /** Taps the topmost control of that name, or else that text. */
    tap,
    tapEach,
    decline,
    /** Declines the open question, raises it again by these taps, and confirms it: only that may send. */
    async declineThenConfirm(operation: Operation, ...taps: Text[]) {
      await decline(operation)
      await tapEach(...taps)
      await locators.role('dialog', '提示').last().getByRole('button', { name: '确定', exact: true }).click()
      await control.waitForRequest(operation)
    },

    async launch() {
      const opensSomething = options.route !== undefined || options.device !== undefined
      await load(options.entry ?? (opensSomething ? 'blank' : 'afterSplash'))
      if (options.device !== undefined) await openDevice(options.device)
      if (options.route !== undefined) await open(options.route, options.parameters)
    },
    /** A new start with all that was stored. */
    restart: (entry: TestEntry = 'afterSplash') => load(entry),
    stopBridge: () => bridge.close(),
    /** Starts the stopped bridge on its port again, with another build if one is given. */
    async restartBridge(changes: Partial<BridgeOptions> = {}) {
      bridge = await startBridge({ ...served, port: Number(new URL(bridge.url).port), ...changes })
    },
    open,
    openDevice,
    /** The browser's or the phone's back key. */
    back: () => page.evaluate(() => history.back()),
    /** Puts the app away, or brings it back to the front. */
    cover: (isHidden: boolean) =>
      page.evaluate((isHidden) => {
        Object.defineProperty(document, 'hidden', { value: isHidden, configurable: true })
        document.dispatchEvent(new Event('visibilitychange'))
      }, isHidden),
    stored,
    store: (key: string, value: unknown) =>
      page.evaluate(([key, value]) => window.testHook?.storage.set(key, value), [key, value] as const),

    /** Waits until nothing is loading and every request is answered. */
    settle,
    /** Moves the app's clock on, firing every timer on the way. Between windings it runs as usual. */
    async wind(milliseconds: number) {
      for (let left = milliseconds; left > 0; left -= LONGEST_STEP) {
        await page.clock.runFor(Math.min(left, LONGEST_STEP))
        // The bridge's clock isn't wound: it needs a moment to answer, or the app takes it for dead.
        if (left > LONGEST_STEP) await page.request.head(bridge.url).catch(() => {})
      }
    },
    /** From now on only `wind` moves the clock. Stopping it skips one second. */
    async stopClock() {
      await stopSkipping?.()
      // A busy machine can pass the chosen moment before the browser is told of it.
      const stop = async () => page.clock.pauseAt((await page.evaluate(() => Date.now())) + 1000)
      await stop().catch(stop).catch(stop)
    },

    /** Saves `screenshots/<name>.png` and returns its path. */
    async shot(name: string) {
      await settle()
      const path = join(projectRoot, 'screenshots', `${name}.png`)
      mkdirSync(join(path, '..'), { recursive: true })
      await page.screenshot({ path, animations: 'disabled' })
      return path
    },
    async close() {
      if (page.isClosed()) return
      await page.context().close()
      await bridge.close()
    },
  }
}

async function tapTopmost(controls: Locator, texts: Locator) {
  await controls.or(texts).first().waitFor()
  await ((await controls.count()) > 0 ? controls : texts).last().click()
}
