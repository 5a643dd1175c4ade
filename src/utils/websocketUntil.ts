import { openSocket, type Socket } from '@/platform/socket'
import { appEvents } from './appEvents'
import { log } from './log'
import { session } from './session'

const KEEPALIVE_PERIOD = 5000
const RETRY_PERIOD = 3000
const MOST_ATTEMPTS = 10

export type SignallingSocket = ReturnType<typeof createSignallingSocket>

/** A line to the door stations' signalling service, which comes back when it drops. */
export function createSignallingSocket(token: () => string, onText: (text: string) => void) {
  let socketTask: Socket | undefined
  let isOpen = false
  /** What was sent while the first connection opens; there is no such list at any other time. */
  let waiting: string[] | undefined
  let onSettled: (() => void)[] = []
  let keepalive: ReturnType<typeof setInterval> | undefined
  let reconnection: ReturnType<typeof setInterval> | undefined

  function send(text: string) {
    if (isOpen) socketTask?.send(text)
    else waiting?.push(text)
  }

  /** Sends what waited, or drops it when there is no connection. */
  function endWaiting() {
    const texts = waiting ?? []
    waiting = undefined
    texts.forEach(send)
    onSettled.forEach((tell) => tell())
    onSettled = []
  }

  function stopTimers() {
    clearInterval(keepalive)
    clearInterval(reconnection)
  }

  function opened() {
    log('RTC服务连接成功')
    stopTimers()
    isOpen = true
    keepalive = setInterval(() => {
      log('ping')
      send(JSON.stringify('ping'))
    }, KEEPALIVE_PERIOD)
    endWaiting()
  }

  function closed(address: string) {
    const wasOpen = isOpen
    log(wasOpen ? 'WebRTC与服务器断开' : 'WebRTC连接失败')
    isOpen = false
    endWaiting()
    if (!wasOpen) return

    stopTimers()
    let attempts = 0
    reconnection = setInterval(() => {
      log('正在尝试重连')
      connect(address)
      if (++attempts < MOST_ATTEMPTS) return
      stopTimers()
      log('网络异常或服务器错误')
    }, RETRY_PERIOD)
  }

  function connect(address: string) {
    log('webrtc:', address)
    // An attempt that still hangs must not open beside its successor. Once closed, it reports nothing.
    socketTask?.close()
    socketTask = openSocket(
      address,
      { token: token() },
      { onOpen: opened, onMessage: onText, onClose: () => closed(address) },
    )
  }

  function completeClose() {
    stopTimers()
    socketTask?.close()
    socketTask = undefined
    isOpen = false
    endWaiting()
  }

  return {
    init(address: string) {
      completeClose()
      waiting = []
      connect(address)
    },
    send,
    completeClose,
    /** Settles once no frame waits for the opening any more, and after `limit` ms at the latest. */
    whenSent: (limit: number) =>
      new Promise<void>((resolve) => {
        if (!waiting?.length) return resolve()
        onSettled.push(resolve)
        setTimeout(resolve, limit)
      }),
  }
}

/** Connected only while a call page is open. */
export const wsRTC = createSignallingSocket(
  () => session.token,
  (text) => appEvents.emit('webrtcdata', text),
)
