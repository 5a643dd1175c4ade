/*
 * Checks with a fake clock how long toasts last, and that loading masks are told apart by call and
 * not by text.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { showLoading, toast } from '@/platform/feedback'
import { loadings, shownToast } from '@/platform/feedback/state'

afterEach(() => vi.useRealTimers())

test('a toast gets its full time after another, and an empty one changes nothing', () => {
  vi.useFakeTimers()
  toast('first')
  vi.advanceTimersByTime(1500)
  toast('second')
  toast('')
  // The timer of the first toast would have ended 500 ms into this span.
  vi.advanceTimersByTime(1999)
  expect(shownToast.value?.text).toBe('second')
  vi.advanceTimersByTime(1)
  expect(shownToast.value).toBeUndefined()
})

test('a loading mask is ended by its owner alone', () => {
  const hideFirst = showLoading('loading...')
  const hideSecond = showLoading('loading...')
  hideFirst()
  // Hiding twice must not take away the second mask.
  hideFirst()
  toast('done')
  expect(loadings.value).toHaveLength(1)
  hideSecond()
  expect(loadings.value).toHaveLength(0)
})
