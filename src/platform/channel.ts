import { readJson } from './json'

/** A websocket to one facility (HTTP, UDP, …) of the bridge, the local process that serves this page. */
export interface Channel {
  /** May be called at once: messages wait, in order, until the channel is open. */
  send(message: object): void
  close(): void
}

interface ChannelListener<Message> {
  onMessage(message: Message): void
  onBytes?(bytes: ArrayBuffer): void
  /** Called once, and never after the channel's own `close`. */
  onClose(): void
}

export function openChannel<Message>(facility: string, listener: ChannelListener<Message>): Channel {
  const line = new WebSocket(`${location.origin.replace('http', 'ws')}/bridge/${facility}`)
  const waiting: string[] = []

  line.binaryType = 'arraybuffer'
  line.onopen = () => waiting.splice(0).forEach((text) => line.send(text))
  line.onclose = () => listener.onClose()
  line.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
    if (typeof data === 'string') listener.onMessage(readJson(data))
    else listener.onBytes?.(data)
  }

  return {
    send(message) {
      const text = JSON.stringify(message)
      if (line.readyState === WebSocket.CONNECTING) waiting.push(text)
      else if (line.readyState === WebSocket.OPEN) line.send(text)
    },
    close() {
      line.onmessage = line.onclose = null
      line.close()
    },
  }
}
