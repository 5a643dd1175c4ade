/*
 * Checks the page stack when requests overlap. start loads a fresh copy of the modules, so no test
 * inherits pages from another, and registers pages that load at once, after 10 ms or not at all.
 * Each table row begins at entry a, fires its requests without waiting between them and names the
 * stack that remains once all have settled.
 */
import { expect, test, vi } from 'vitest'
import { watch } from 'vue'

async function start() {
  vi.resetModules()
  const stack = await import('@/platform/pageStack')
  const { pages } = await import('@/platform/pageStack/pages')
  const screen = { default: {} }
  const loads = {
    slow: () => new Promise<typeof screen>((resolve) => setTimeout(resolve, 10, screen)),
    broken: () => Promise.reject(new Error('offline')),
  }
  await stack.startPageStack([
    ...['entry', 'a', 'b'].map((path) => ({ path, window: {}, load: async () => screen })),
    { path: 'call', window: { urgent: true }, load: loads.slow },
    ...Object.entries(loads).map(([path, load]) => ({ path, window: {}, load })),
  ])
  return { ...stack, paths: () => pages.value.map((page) => page.route.path).join(' ') }
}

type Stack = Awaited<ReturnType<typeof start>>

test.each<[string, (stack: Stack) => Promise<void>[], string]>([
  [
    'a slow page keeps its place in the order',
    (s) => [s.openPage('/slow'), s.openPage('/b')],
    'entry a slow b',
  ],
  ['a double tap opens one page', (s) => [s.openPage('/slow'), s.openPage('/slow')], 'entry a slow'],
  ['the page in front is not opened again', (s) => [s.openPage('/a', { id: 1 })], 'entry a'],
  ['but it is for another record', (s) => [s.openPage('/a', { id: 2 })], 'entry a a'],
  ['and when it is closing', (s) => [s.goBack(), s.openPage('/a', { id: 1 })], 'entry a'],
  ['an unknown route changes nothing', (s) => [s.relaunch('/nowhere')], 'entry a'],
  ['a failed load holds nothing up', (s) => [s.replacePage('/broken'), s.openPage('/b')], 'entry a b'],
  ['a page is replaced once', (s) => [s.replacePage('/b'), s.replacePage('/slow')], 'entry b'],
  ['the last page stays', (s) => [s.goBack(), s.goBack(), s.goBack()], 'entry'],
  ['back spares a page still on its way', (s) => [s.openPage('/slow'), s.goBack()], 'entry slow'],
  ['a relaunch ends what came before it', (s) => [s.openPage('/slow'), s.relaunch('/b'), s.goBack()], 'b'],
  [
    'one below a call leaves the call in front',
    (s) => [s.openPage('/call'), s.relaunchBelow('/b')],
    'b call',
  ],
])('%s', async (_name, act, expected) => {
  const stack = await start()
  // Rows that open /a with id 1 meet this very page again, while id 2 counts as another page on
  // the same route.
  await stack.openPage('/a', { id: 1 })
  // None of the requests may reject, not even the one for the broken page, or the row fails here.
  await Promise.all(act(stack))
  expect(stack.paths()).toBe(expected)
  expect(stack.frontRoute()).toBe(`/${expected.split(' ').pop()}`)
})

test('the front route changes when a page is asked for, and never flickers', async () => {
  const stack = await start()
  const seen: string[] = []
  // A sync watcher sees each value at once; a batched one would hide a brief wrong route between
  // two steps.
  watch(stack.frontRoute, (route) => seen.push(route), { flush: 'sync' })
  const opening = stack.openPage('/slow')
  // The page has not loaded yet, but its route already counts as the front one.
  expect(seen).toEqual(['/slow'])
  await opening
  await stack.goBack()
  await stack.relaunch('/b')
  expect(seen).toEqual(['/slow', '/entry', '/b'])
})
