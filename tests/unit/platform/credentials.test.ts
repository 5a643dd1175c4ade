/*
 * Checks that reading and writing credentials still settle when opening IndexedDB fires no event,
 * and that the written value is then kept in memory.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { credentials } from '@/platform/credentials'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('a store that never opens holds nobody up, and what it should have kept lasts while the app runs', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('indexedDB', { open: () => ({}) })
  const answers = Promise.all([credentials.get('wifi'), credentials.set('login', 'secret')])
  await vi.advanceTimersByTimeAsync(6000)
  expect(await answers).toEqual(['', undefined])
  // The fake clock stands still here, so a second wait for the store would hang.
  expect(await credentials.get('login')).toBe('secret')
})
