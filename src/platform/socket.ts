import { openChannel } from './channel'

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
  { type: 'open' } | { type: 'message'; text: string } | { type: 'messages'; texts: string[] }

/** A websocket that sends headers when it connects. An attempt ends after 60 s. */
export function openSocket(url: string, headers: Record<string, string>, listener: SocketListener): Socket {
  let isClosed = false
  const channel = openChannel<SocketEvent>('socket', {
    onMessage(event) {
      if (event.type === 'open') return listener.onOpen?.()
      for (const text of event.type === 'message' ? [event.text] : event.texts) {
        if (!isClosed) listener.onMessage(text)
      }
    },
    onClose: () => listener.onClose(),
  })
  channel.send({ type: 'connect', url, headers })

  return {
    send: (text) => channel.send({ type: 'send', text }),
    close() {
      isClosed = true
      channel.close()
    },
  }
}
