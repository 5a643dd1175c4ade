import type { SocketMessage } from '@/types/frames'
import { useLatest } from './useLatest'

/** A reply may be older than the frames that overtake it, so these are kept, to be written again after it. */
export function useOvertakingFrames() {
  const beginLatest = useLatest()
  let kept: SocketMessage[] | undefined

  return {
    /** Is given every frame. */
    note: (frame: SocketMessage) => void kept?.push(frame),

    /** Starts a reading. Its `end` gives the frames since, or nothing when the reply is no longer wanted. */
    begin(frames: SocketMessage[] = []) {
      const isCurrent = beginLatest()
      kept = frames
      return function end() {
        if (!isCurrent()) return undefined
        kept = undefined
        return frames
      }
    },
  }
}
