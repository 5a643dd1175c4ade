import { once } from 'node:events'
import { createServer } from 'node:net'
import { readUntil } from './patience'

const LOCK_PORT = 9683

async function tryLock() {
  const lock = createServer().listen(LOCK_PORT, '127.0.0.1')
  return once(lock, 'listening').then(
    () => lock,
    () => undefined,
  )
}

/**
 * The search for gateways has fixed UDP ports, so one test on the machine may use it at a time.
 * The lock is a TCP port: it holds across processes, and one that dies leaves nothing locked.
 */
export async function lockSearch() {
  const lock = await readUntil(tryLock, Boolean, 100_000)
  if (!lock) throw new Error(`Another test holds the search, or something else TCP port ${LOCK_PORT}`)
  return () => void lock.close()
}
