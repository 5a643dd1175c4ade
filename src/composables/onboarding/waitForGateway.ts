import type { ApiReply } from '@/types/records'
import { log } from '@/utils/log'
import { HANDOVER_FAILED, type Attempt } from './useAttempts'

interface GatewayWait {
  /** Asks the cloud; 200 means that the gateway is online. */
  poll(): Promise<ApiReply<unknown>>
  /** The first poll goes out one period after this delay. */
  delay: number
  period: number
  /** From the start of the wait. Without it, `onNotYet` must end the attempt. */
  giveUpAfter?: number
  /** Called once, with the attempt ended; also for a reply that comes after the time-out. */
  onOnline(): void
  onNotYet?(): void
  onUnanswered?(): void
}

/** Polls until the gateway is online or the attempt ends. Returns a function to stop the wait alone. */
export function waitForGateway(attempt: Attempt, wait: GatewayWait) {
  let isOnline = false
  let isWaiting = true
  attempt.onEnd(() => (isWaiting = false))

  function handleReply(reply: ApiReply<unknown>) {
    log('[gateway_online]', reply)
    if (reply.code !== 200) return isWaiting && wait.onNotYet?.()
    if (isOnline || !attempt.isLatest()) return
    isOnline = true
    attempt.end()
    wait.onOnline()
  }

  function miss(failure: unknown) {
    log('[gateway_online]', failure)
    if (isWaiting) wait.onUnanswered?.()
  }

  const timers: (() => void)[] = []
  const startPolling = () =>
    timers.push(attempt.every(wait.period, () => wait.poll().then(handleReply, miss)))
  if (wait.giveUpAfter) timers.push(attempt.after(wait.giveUpAfter, () => attempt.endWith(HANDOVER_FAILED)))
  timers.push(attempt.after(wait.delay, startPolling))
  return () => timers.forEach((cancel) => cancel())
}
