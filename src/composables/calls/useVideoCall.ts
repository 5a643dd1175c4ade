/*
 * Runs the page of a video call by mapping each way a call can end to a notice and a delay. The
 * endings close over functions that the call itself hands back further down, so they can only be
 * looked up once setup has passed that point.
 */
import { useTimers } from '@/composables/useTimers'
import { toast } from '@/platform/feedback'
import { wsRTC } from '@/utils/websocketUntil'
import { useCall, type CallEnding } from './useCall'
import { useCallPage, useSignalling } from './useCallPage'

/** The call page of every system but iOS: each ending has its own notice and its own pace. */
export function useVideoCall() {
  const { call, doOver, endWithNotice, confirmDoor } = useCallPage()
  const { after } = useTimers()

  function finish() {
    close()
    doOver()
  }

  function tell(text: string, delay: number, next: () => void) {
    toast(text)
    after(delay, next)
  }

  const endings: Record<CallEnding, (text: string) => void> = {
    capture: (text) => tell(text, 3000, finish),
    connection: (text) => tell(text, 1500, hangUp),
    error: (text) => endWithNotice(text, close),
    // Two timers follow each other: the notice comes after 1000 ms and the page finishes 1500 ms
    // later, 2.5 seconds in all.
    left: (text) => after(1000, () => tell(text, 1500, finish)),
  }

  const { stream, handleSignal, hangUp, openDoor, close } = useCall(call, wsRTC, {
    onEnding: (ending, text) => endings[ending](text),
    onHungUp: doOver,
  })
  useSignalling(call, handleSignal)

  return { stream, hangUpCall: hangUp, openTheAccessControl: () => confirmDoor(openDoor) }
}
