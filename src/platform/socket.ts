import { openChannel } from './channel'
import { randomBytes } from './random'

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

type SocketEvent =
  | { type: 'open' }
  | { type: 'held' }
  | { type: 'message'; text: string }
  | { type: 'messages'; texts: string[] }

/** For each open socket, the function that asks the bridge to hold it. */
const holders = new Set<(ticket: string) => Promise<void>>()
let ownTicket: string | undefined
let formerTicket: string | undefined

/** Has the bridge keep all sockets and their frames from now on, for a page that resumes with the ticket. */
export async function holdSockets() {
  const ticket = (ownTicket ??= randomBytes(16).join('.'))
  await Promise.all([...holders].map((hold) => hold(ticket)))
  return ticket
}

/** A socket that is opened from now on takes over the one that was held for its address, if there is one. */
export const resumeSockets = (ticket: string) => void (formerTicket = ticket)

/** A websocket that sends headers when it connects. An attempt ends after 60 s. */
export function openSocket(url: string, headers: Record<string, string>, listener: SocketListener): Socket {
  let isClosed = false
  let onHeld: (() => void) | undefined
  function hold(ticket: string) {
    channel.send({ type: 'hold', ticket })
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
      for (const text of event.type === 'message' ? [event.text] : event.texts) {
        if (!isClosed) listener.onMessage(text)
      }
    },
    onClose() {
      forget()
      listener.onClose()
    },
  })
  channel.send({ type: 'connect', url, headers, ticket: formerTicket })
  holders.add(hold)

  return {
    send: (text) => channel.send({ type: 'send', text }),
    close() {
      isClosed = true
      forget()
      channel.close()
    },
  }
}
