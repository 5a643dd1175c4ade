import { openSocket, type Socket, type SocketOptions } from './socket'

const RETRY_PERIOD = 3000
/** On a slow network the handshake outlasts the period, and must not be ended by the next attempt. */
const LONGEST_ATTEMPT = 15_000

interface RetryingSocketOptions extends SocketOptions {
  /** Both are read anew for each attempt. */
  address(): string
  headers?(): Record<string, string>
  onOpen?(): void
  onMessage(text: string): void
  /** A connection dropped, or an attempt failed or took too long. Never follows the caller's own doing. */
  onClose(wasOpen: boolean): void
}

interface RetryOptions {
  mostAttempts?: number
  onAttempt?(isLast: boolean): void
}

/** One connection at a time, and the attempts to get it back. Its owner decides when to `retry`. */
export function createRetryingSocket(options: RetryingSocketOptions) {
  let socket: Socket | undefined
  let isOpen = false
  let timer: ReturnType<typeof setInterval> | undefined
  /** Counted in periods, so that a change of the system's clock ends no attempt. */
  let attemptAge = 0

  function drop() {
    socket?.close()
    socket = undefined
    isOpen = false
  }

  function stopRetrying() {
    clearInterval(timer)
    timer = undefined
  }

  function lose() {
    const wasOpen = isOpen
    drop()
    options.onClose(wasOpen)
  }

  function opened() {
    stopRetrying()
    isOpen = true
    options.onOpen?.()
  }

  function attempt() {
    attemptAge = 0
    const listener = {
      onOpen: () => socket === own && opened(),
      onMessage: (text: string) => socket === own && options.onMessage(text),
      onClose: () => socket === own && lose(),
    }
    const own: Socket = openSocket(options.address(), options.headers?.() ?? {}, listener, options)
    socket = own
  }

  function close() {
    stopRetrying()
    drop()
  }

  return {
    /** True while a connection is open or opening. */
    get isAlive() {
      return socket !== undefined
    },

    /** Ends whatever there is and makes one attempt. */
    connect() {
      close()
      attempt()
    },

    /** Tries every 3 s until a connection opens or `mostAttempts` are made. Changes nothing while it does. */
    retry({ mostAttempts = Infinity, onAttempt }: RetryOptions = {}) {
      if (isOpen || timer !== undefined) return
      let attempts = 0
      const own = setInterval(() => {
        attemptAge += RETRY_PERIOD
        if (socket && attemptAge >= LONGEST_ATTEMPT) lose()
        // The owner may have closed or reconnected in its callback.
        if (socket || timer !== own) return
        attempt()
        const isLast = ++attempts >= mostAttempts
        if (isLast) stopRetrying()
        onAttempt?.(isLast)
      }, RETRY_PERIOD)
      timer = own
    },

    /** Gives up the connection or attempt as if it had failed. */
    lose,
    close,

    /** Returns whether the text went out. */
    send(text: string) {
      if (isOpen) socket?.send(text)
      return isOpen
    },
  }
}
