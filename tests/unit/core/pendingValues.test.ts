/*
 * Checks that unanswered values are ranked by when they were sent, and that each add resolves,
 * once its own reply is in, to whether that value holds.
 */
import { expect, test } from 'vitest'
import { usePendingValues } from '@/composables/usePendingValues'

test('the newest of the unanswered values counts, in whatever order the replies come', async () => {
  const pending = usePendingValues<number>()
  // Sending 9 twice matters: comparing values alone could not tell the first command from the
  // third.
  const commands = [9, 10, 9].map((value) => {
    let answer: (isAccepted: boolean) => void = () => undefined
    const holds = pending.add(value, new Promise((resolve) => (answer = resolve)))
    return (isAccepted: boolean) => (answer(isAccepted), holds)
  })

  expect(pending.newest()).toBe(9)
  expect(await commands[1]!(true)).toBe(true)
  expect(await commands[0]!(true)).toBe(false) // It was overtaken, although it has the last one's value.
  expect(pending.newest()).toBe(9)
  expect(await commands[2]!(false)).toBe(false)
  expect(pending.newest()).toBeUndefined()
})
