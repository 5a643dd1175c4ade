import { setTimeout as pause } from 'node:timers/promises'

export const isWholeSuite = Boolean(process.env.WHOLE_SUITE)

/** How long anything is waited for. Only a failing test ever waits it out. */
export const PATIENCE = isWholeSuite ? 25_000 : 10_000

/** Reads until the value is good or the time is up, and returns the last value read. */
export async function readUntil<Value>(
  read: () => Value | Promise<Value>,
  isGood: (value: Value) => unknown,
  timeout = PATIENCE,
) {
  const deadline = Date.now() + timeout
  for (let wait = 10; ; wait = Math.min(wait * 1.5, 100)) {
    const value = await read()
    if (isGood(value) || Date.now() > deadline) return value
    await pause(wait)
  }
}
