import { createRetryingSocket } from '@/platform/retryingSocket'
import { appEvents } from './appEvents'
import { log } from './log'
import { session } from './session'

const KEEPALIVE_PERIOD = 5000
const MOST_ATTEMPTS = 10

export type SignallingSocket = ReturnType<typeof createSignallingSocket>

/** A socket to the door stations' signalling service, which comes back when it drops. */
export function createSignallingSocket(token: () => string, onText: (text: string) => void) {
  let address = ''
  let tellReturn: (() => void) | undefined
  /** What was sent while the first connection opens; there is no such list at any other time. */
  let waiting: string[] | undefined
  let onSettled: (() => void)[] = []
  let keepalive: ReturnType<typeof setInterval> | undefined

  const socketTask = createRetryingSocket({
    address: () => address,
    headers: () => ({ token: token() }),
    isKept: true,
    onMessage: onText,
    onOpen() {
      log('RTC服务连接成功')
      keepalive = setInterval(() => {
        log('ping')
        send(JSON.stringify('ping'))
      }, KEEPALIVE_PERIOD)
      const isBack = !waiting
      endWaiting()
      if (isBack) tellReturn?.()
    },
    onClose(wasOpen) {
      log(wasOpen ? 'WebRTC与服务器断开' : 'WebRTC连接失败')
      clearInterval(keepalive)
      endWaiting()
      if (wasOpen) socketTask.retry({ mostAttempts: MOST_ATTEMPTS, onAttempt: logAttempt })
    },
  })

  function logAttempt(isLast: boolean) {
    log('正在尝试重连')
    log('webrtc:', address)
    if (isLast) log('网络异常或服务器错误')
  }

  function send(text: string) {
    if (!socketTask.send(text)) waiting?.push(text)
  }

  /** Sends what waited, or drops it when there is no connection. */
  function endWaiting() {
    const texts = waiting ?? []
    waiting = undefined
    texts.forEach(send)
    onSettled.forEach((tell) => tell())
    onSettled = []
  }

  function completeClose() {
    clearInterval(keepalive)
    socketTask.close()
    endWaiting()
  }

  return {
    /** `onReturn` is called whenever a dropped connection is back. */
    init(to: string, onReturn?: () => void) {
      completeClose()
      address = to
      tellReturn = onReturn
      waiting = []
      log('webrtc:', address)
      socketTask.connect()
    },
    send,
    /** For what must never arrive late. Returns whether it went out. */
    sendNow: socketTask.send,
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
