import { readJson } from './json'
import { keepPulse } from './pulse'

/** A websocket to one facility (HTTP, UDP, …) of the bridge, the local process that serves this page. */
export interface Channel {
  /** May be called at once: messages wait, in order, until the channel is open. */
  send(message: object): void
  close(): void
}

interface ChannelListener<Message> {
  onMessage(message: Message): void
  onBytes?(bytes: ArrayBuffer): void
  /** Called once, also when the bridge has fallen silent, and never after the channel's own `close`. */
  onClose(): void
}

/** An unused socket may die unnoticed, as when the phone sleeps. */
const EARLY_LIFETIME = 5000

// index.html has opened these.
const { earlyChannels: early = [] } = globalThis as { earlyChannels?: WebSocket[] }
if (early.length > 0) setTimeout(() => early.splice(0).forEach((socket) => socket.close()), EARLY_LIFETIME)

function socketTo(facility: string) {
  const address = `${location.origin.replace('http', 'ws')}/bridge/${facility}`
  const index = early.findIndex(({ url, readyState }) => url === address && readyState <= WebSocket.OPEN)
  return index < 0 ? new WebSocket(address) : early.splice(index, 1)[0]!
}

export function openChannel<Message>(facility: string, listener: ChannelListener<Message>): Channel {
  const socket = socketTo(facility)
  const waiting: string[] = []

  function say(text: string) {
    const isOpen = socket.readyState === WebSocket.OPEN
    if (isOpen) socket.send(text)
    return isOpen
  }
  const pulse = keepPulse(() => say('"ping"'), lose)

  function close() {
    pulse.stop()
    socket.onmessage = socket.onclose = null
    socket.close()
  }
  function lose() {
    close()
    listener.onClose()
  }

  socket.binaryType = 'arraybuffer'
  socket.onopen = () => waiting.splice(0).forEach(say)
  socket.onclose = lose
  socket.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
    pulse.heard()
    if (typeof data !== 'string') return listener.onBytes?.(data)
    const message = readJson(data)
    if (message !== 'pong') listener.onMessage(message)
  }

  return {
    send(message) {
      const text = JSON.stringify(message)
      if (socket.readyState === WebSocket.CONNECTING) waiting.push(text)
      else say(text)
    },
    close,
  }
}
