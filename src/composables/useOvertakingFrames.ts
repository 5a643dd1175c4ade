import type { SocketMessage } from '@/types/frames'
import { useLatest } from './useLatest'
import { useFrameListener } from './useLiveFrames'

/**
 * A reply may be older than frames that arrive before it, so those are kept and applied again after it. Call what
 * it returns when a request starts. Its `end` returns the frames since, or nothing when the reply is stale.
 */
export function useOvertakingFrames() {
  const beginLatest = useLatest()
  let kept: SocketMessage[] | undefined
  useFrameListener((frame) => void kept?.push(frame))

  return function begin(frames: SocketMessage[] = []) {
    const isCurrent = beginLatest()
    kept = frames
    return function end() {
      if (!isCurrent()) return undefined
      kept = undefined
      return frames
    }
  }
}
