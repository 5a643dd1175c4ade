/*
 * Gives each test its own simulator and a `start` for apps on it, while the tests of a worker
 * share one browser. Vitest sets up what a test asks for and takes it down in reverse, so the apps
 * close before the simulator they talk to.
 */
import type { Browser } from 'playwright-core'
import { test as plainTest, inject } from 'vitest'
import { startSimulator, type Control, type Simulator } from '../../simulator'
import { launchBrowser } from './browser'
import './matchers'
import { lockSearch } from './searchLock'
import { appsOn, type Start } from './stage'

export { describe, expect } from 'vitest'
export type { App, AppOptions } from './app'
export { doubleTap, fingerOn, holdAnimations, swipe, tapAt, touchTap } from './finger'
export { aimAt, drag, longPress } from './gestures'
export type { Size } from './window'

interface Fixtures {
  browser: Browser
  hearsSearch: boolean
  simulator: Simulator
  control: Control
  start: Start
}

export const test = plainTest.extend<Fixtures>({
  browser: [
    // eslint-disable-next-line no-empty-pattern -- the pattern tells Vitest that no other fixture is needed
    async ({}, use) => {
      const browser = await launchBrowser()
      await use(browser)
      await browser.close()
    },
    { scope: 'worker' },
  ],

  hearsSearch: false,

  simulator: async ({ hearsSearch }, use) => {
    // Taken before the simulator starts and released in `finally`, so a failed start or test can't
    // keep other search tests waiting.
    const unlock = hearsSearch ? await lockSearch() : undefined
    try {
      const simulator = await startSimulator({ search: hearsSearch })
      await use(simulator)
      await simulator.close()
    } finally {
      unlock?.()
    }
  },

  control: ({ simulator }, use) => use(simulator.control),

  start: async ({ browser, simulator, task }, use) => {
    const { apps, start, close } = appsOn({ browser, simulator, build: inject('buildFolder') })
    await use(start)
    // The picture has to come before `close`, which ends the windows. Only the last app is shown,
    // and a failed shot is merely printed.
    if (task.result?.state === 'fail') {
      // "dims: 50%" becomes "failed/dims-50-"; letters of any script stay.
      const name = `failed/${task.name.replace(/[^\p{L}\p{N}]+/gu, '-').slice(0, 70)}`
      await apps.at(-1)?.shot(name).then(console.error, console.error)
    }
    const problems = await close()
    if (problems.length > 0) throw new Error(`The app had problems:\n${problems.join('\n')}`)
  },
})

/** For tests of the search for gateways: only their simulator answers it, and one runs at a time. */
export const searchTest = test.extend({ hearsSearch: true })
