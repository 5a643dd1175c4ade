import { useTimers } from '@/composables/useTimers'
import type { SocketMessage } from '@/types/frames'
import type { FrameHandler } from '@/utils/liveFrames'
import { asList } from '@/utils/values'

const MEMBERS_AT_ONCE = 3

function piecesOf(frame: SocketMessage) {
  const members = frame.action === 'control_groups' ? asList(frame.payload.groupsList) : []
  if (members.length <= MEMBERS_AT_ONCE) return [frame]
  return Array.from({ length: Math.ceil(members.length / MEMBERS_AT_ONCE) }, (_, piece) => {
    const groupsList = members.slice(piece * MEMBERS_AT_ONCE, (piece + 1) * MEMBERS_AT_ONCE)
    return { ...frame, payload: { ...frame.payload, groupsList } } as SocketMessage
  })
}

/**
 * One frame can switch hundreds of devices. It is handed on a few devices at a time, so that the page
 * stays responsive. Later frames queue behind it, so that the newest value wins.
 */
export function usePacedFrames(handler: FrameHandler): FrameHandler {
  const timers = useTimers()
  const waiting: SocketMessage[] = []

  function handOn() {
    const frame = waiting.shift()
    if (waiting.length > 0) timers.after(0, handOn)
    if (frame) handler(frame)
  }

  return (frame) => {
    const isIdle = waiting.length === 0
    waiting.push(...piecesOf(frame))
    if (!isIdle) return
    // Parsing a large frame was enough work for this task.
    if (waiting.length > 1) timers.after(0, handOn)
    else handOn()
  }
}
