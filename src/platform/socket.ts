import { openChannel } from './channel'
import { randomId } from './random'
import { storage } from './storage'
import { isAppInFront } from './system'

export interface SocketListener {
  onOpen?(): void
  onMessage(text: string): void
  /** Called once for any error, refusal or close, and never after the app's own `close`. */
  onClose(): void
}

export interface Socket {
  /** What is sent while the socket is not open is lost. */
  send(text: string): void
  close(): void
}

export interface SocketOptions {
  /** For a socket whose frames must reach the phone also while no page listens: the bridge keeps it for us. */
  isKept?: boolean
}

type SocketEvent =
  | { type: 'open' }
  | { type: 'held' }
  | { type: 'ask' }
  | { type: 'message'; text: string }
  | { type: 'messages'; texts: string[] }

const PHONE_KEY = 'bridge-client-id'

/** By which the bridge knows this phone again. Whoever has it could take its frames, so it goes nowhere else. */
export function phoneId() {
  const kept = storage.get(PHONE_KEY)
  if (typeof kept === 'string' && kept !== '') return kept
  const id = randomId()
  storage.set(PHONE_KEY, id)
  return id
}

/** For each open socket, the function that asks the bridge to hold it. */
const holders = new Set<() => Promise<void>>()

/** Has the bridge hold the frames of kept sockets from now on, for the page that follows. */
export const holdSockets = () => Promise.all([...holders].map((hold) => hold()))

/** A websocket that sends headers when it connects. An attempt ends after 15 s. */
export function openSocket(
  url: string,
  headers: Record<string, string>,
  listener: SocketListener,
  { isKept = false }: SocketOptions = {},
): Socket {
  let isClosed = false
  let onHeld: (() => void) | undefined
  function hold() {
    channel.send({ type: 'hold' })
    return new Promise<void>((resolve) => (onHeld = resolve))
  }
  function forget() {
    holders.delete(hold)
    onHeld?.()
  }

  const channel = openChannel<SocketEvent>('socket', {
    onMessage(event) {
      if (event.type === 'open') return listener.onOpen?.()
      if (event.type === 'held') return onHeld?.()
      if (event.type === 'ask') return channel.send({ type: 'here', isInFront: isAppInFront.value })
      for (const text of event.type === 'message' ? [event.text] : event.texts) {
        if (!isClosed) listener.onMessage(text)
      }
    },
    onClose() {
      forget()
      listener.onClose()
    },
  })
  channel.send({ type: 'connect', url, headers, phone: isKept ? phoneId() : undefined })
  if (isKept) holders.add(hold)

  return {
    send: (text) => channel.send({ type: 'send', text }),
    close() {
      isClosed = true
      forget()
      channel.close()
    },
  }
}
