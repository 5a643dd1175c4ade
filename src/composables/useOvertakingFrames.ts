import type { SocketMessage } from '@/types/frames'
import { useLatest } from './useLatest'

/** A reply may be older than frames that arrive before it, so those are kept and applied again after it. */
export function useOvertakingFrames() {
  const beginLatest = useLatest()
  let kept: SocketMessage[] | undefined

  return {
    /** Call it with every frame. */
    note: (frame: SocketMessage) => void kept?.push(frame),

    /** Call it when a request starts. Its `end` returns the frames since, or nothing when the reply is stale. */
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
