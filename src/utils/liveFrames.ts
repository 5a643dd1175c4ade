import type { SocketMessage } from '@/types/frames'
import { appEvents, tellEach } from './appEvents'
import { asRecord, isRecord, parseJson } from './values'

export type FrameHandler = (frame: SocketMessage) => void

/** How long a screen waits for the frame that answers its request. */
export const FRAME_TIMEOUT = 10_000

/** The last one is the owner. */
let owners: FrameHandler[] = []
const listeners = new Set<FrameHandler>()

/** The frame that a text holds, or nothing when it holds none. */
export function parseFrame(text: string) {
  const sent = parseJson(text)
  if (!isRecord(sent) || typeof sent.action !== 'string') return undefined
  return {
    action: sent.action,
    topic: asRecord(sent.topic),
    payload: asRecord(sent.payload),
  } as SocketMessage
}

appEvents.on('socketResule', ({ data }) => {
  const frame = parseFrame(data)
  // The owner writes the records, so it is called first.
  if (frame) tellEach([...owners.slice(-1), ...listeners], frame)
})

/**
 * Routes the live-update frames, the messages that the server pushes. Screens use `useLiveFrames` and
 * `useFrameListener`.
 */
export const liveFrames = {
  /** Makes a screen the sole owner. The returned function gives the frames back to the screen below. */
  claim(handler: FrameHandler) {
    const release = () => void (owners = owners.filter((owner) => owner !== handler))
    release()
    owners.push(handler)
    return release
  },

  /** Adds a listener that gets every frame, whoever the owner is. */
  join(handler: FrameHandler) {
    listeners.add(handler)
    return () => void listeners.delete(handler)
  },

  /** Passes on a frame that the app made itself. */
  tell(frame: SocketMessage) {
    appEvents.emit('socketResule', { data: JSON.stringify(frame) })
  },
}
