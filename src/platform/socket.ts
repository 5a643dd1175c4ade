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

/** A websocket that sends headers when it connects. An attempt ends after 60 s. */
export function openSocket(url: string, headers: Record<string, string>, listener: SocketListener): Socket {
  const channel = openChannel<{ type: 'open' } | { type: 'message'; text: string }>('socket', {
    onMessage: (event) => (event.type === 'open' ? listener.onOpen?.() : listener.onMessage(event.text)),
    onClose: () => listener.onClose(),
  })
  channel.send({ type: 'connect', url, headers })

  return { send: (text) => channel.send({ type: 'send', text }), close: channel.close }
}
