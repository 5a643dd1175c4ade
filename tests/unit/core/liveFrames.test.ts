/*
 * Checks who hears a live frame and how records follow commands given elsewhere. The screens,
 * owners and listeners here only write their names into `heard`, and `whoHears` empties it, sends
 * one frame and returns the names in the order of hearing. `liveFrames` and `pages` are shared by
 * the tests, so each test has to release its claims before the next one starts.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { createRenderer, defineComponent, effectScope, nextTick } from 'vue'
import { useAcceptedValues, useLiveFrames } from '@/composables/useLiveFrames'
import { pageKey } from '@/platform/pageStack/hooks'
import { pages, type Page } from '@/platform/pageStack/pages'
import { readDevice } from '@/utils/deviceRecord'
import { expectReport } from '@/utils/lateReports'
import { liveFrames } from '@/utils/liveFrames'
import { sent } from './records'

let heard: string[] = []
const hearer = (name: string) => () => void heard.push(name)

function whoHears() {
  heard = []
  liveFrames.tell({ action: 'login', topic: {}, payload: {} })
  return heard.join(' ')
}

test('only the last to claim gets frames, and each releases only its own claim', () => {
  const [home, lamp, settings] = [hearer('home'), hearer('lamp'), hearer('settings')]
  const leave = liveFrames.join(hearer('listener'))
  const releaseHome = liveFrames.claim(home)
  const releaseLamp = liveFrames.claim(lamp)
  const releaseSettings = liveFrames.claim(settings)
  // The second call must do nothing; it may not take away the claim of another owner.
  releaseLamp()
  releaseLamp()
  expect(whoHears()).toBe('settings listener')

  leave()
  // Claiming again with the same function moves it to the front and adds no second claim: the
  // first release still ends it, and nobody is left once settings lets go.
  liveFrames.claim(home)
  expect(whoHears()).toBe('home')
  releaseHome()
  expect(whoHears()).toBe('settings')
  releaseSettings()
  expect(whoHears()).toBe('')
})

test('an owner that throws is reported and stops no listener', () => {
  // The fault is expected to end in `Promise.reject`. A real rejection that nobody handles would
  // fail the run, so the spy returns a resolved promise.
  const reported = vi.spyOn(Promise, 'reject').mockResolvedValue(undefined as never)
  onTestFinished(() => reported.mockRestore())
  const fault = new Error('broken screen')
  onTestFinished(
    liveFrames.claim(() => {
      throw fault
    }),
  )
  onTestFinished(liveFrames.join(hearer('listener')))
  expect(whoHears()).toBe('listener')
  expect(reported).toHaveBeenCalledWith(fault)
})

/** Mounts a screen that draws nothing, and returns a function to close it. */
function mountScreen(name: string, page: Page) {
  const nothing = () => null
  // Vue draws null as a comment node, so creating, inserting and removing one is all that this
  // renderer has to offer.
  const { createApp } = createRenderer({
    createComment: () => ({}),
    insert: nothing,
    remove: nothing,
  } as never)
  const screen = defineComponent(() => {
    useLiveFrames(hearer(name))
    return nothing
  })
  const app = createApp(screen).provide(pageKey, page)
  app.mount({})
  return () => app.unmount()
}

test('a screen that arrives on a covered page waits for its page to come to the front', async () => {
  const [below, above] = [{ id: 1 }, { id: 2 }] as [Page, Page]
  pages.value = [below, above]
  const closeLamp = mountScreen('lamp', above)
  // Home mounts last but lies underneath, so the order of mounting alone must not decide who
  // hears.
  const closeHome = mountScreen('home', below)
  expect(whoHears()).toBe('lamp')

  pages.value = [below]
  await nextTick()
  expect(whoHears()).toBe('home')
  closeLamp()
  expect(whoHears()).toBe('home')
  closeHome()
  expect(whoHears()).toBe('')
})

test('the records of a screen follow commands from elsewhere until it closes', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const [shown, other] = [0, 1].map(() => readDevice(sent.device(8, [sent.power('0')])))
  const screen = effectScope()
  screen.run(() => useAcceptedValues(() => [shown!]))
  // The command goes to the other record and is accepted at once; the value is read from the one
  // on the screen.
  function valueAfter(command: string) {
    expectReport(other!, other!.equipment_act[0]!, command)(true)
    return shown!.equipment_act[0]!.value
  }
  expect(valueAfter('1')).toBe('1')
  screen.stop()
  expect(valueAfter('0')).toBe('1')
})
