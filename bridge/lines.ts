import { WebSocket } from 'ws'
import { asRecord, parseJson } from '../src/utils/values'
import { tellDistrust } from './distrust'
import { keepAlive } from './keepAlive'
import { limits } from './limits'
import { outbox } from './outbox'

/** As long as a page waits. One that was begun without the internet may hang on after it is back. */
const CONNECT_TIME_OUT = 15_000
const LONGEST_ANSWER = 5000
/** A server says them once to each connection, and a switch of mode waits for one. */
const GREETINGS: unknown[] = ['login', 'login2']

export interface LineAddress {
  url: string
  headers: Record<string, string>
  /** The phone's own secret. Its pages, and what stands in for them, share one line to an address. */
  phone?: string
}

/** Whether a page has all that came before the question, and whether anybody can see it. */
export type Presence = 'front' | 'away' | undefined

export interface LineListener {
  onOpen?(send: (text: string) => void): void
  onText(text: string): void
  /** The line was refused or has ended. Called once, and never after the listener has left. */
  onClose(): void
  /** Only pages can be asked. One that sleeps answers when it wakes, and one that has left with nothing. */
  ask?(): Promise<Presence>
  /** A page joins the line. Returns the texts that were kept for it. */
  onPage?(): string[]
  onPageGone?(): void
  /** A page has sent this. */
  onSent?(text: string): void
}

export type Lines = ReturnType<typeof createLines>

/** What was kept for a page. Several may have kept the same alarm, but a text that one of them has twice came twice. */
function keptBy(listeners: LineListener[]) {
  return listeners.reduce<string[]>((kept, listener) => {
    const known = new Set(kept)
    return kept.concat(listener.onPage?.().filter((text) => !known.has(text)) ?? [])
  }, [])
}

/** The connections to servers, each for as long as somebody listens to it. */
export function createLines() {
  const lines = new Map<string | symbol, Line>()

  function openLine({ url, headers }: LineAddress, key: string | symbol) {
    const listeners = new Set<LineListener>()
    const socket = new WebSocket(url, {
      headers,
      handshakeTimeout: CONNECT_TIME_OUT,
      maxPayload: limits.frame,
    })
    const line = { socket, listeners, send: outbox(socket), end, greeting: '' }
    lines.set(key, line)

    function end() {
      if (lines.get(key) === line) lines.delete(key)
      socket.close()
      for (const listener of listeners) {
        listeners.delete(listener)
        listener.onClose()
      }
    }

    socket
      .on('open', () => {
        keepAlive(socket)
        listeners.forEach((listener) => listener.onOpen?.(line.send))
      })
      .on('message', (data) => {
        const text = String(data)
        if (!line.greeting && GREETINGS.includes(asRecord(parseJson(text)).action)) line.greeting = text
        listeners.forEach((listener) => listener.onText(text))
      })
      .on('error', (error) => {
        tellDistrust(new URL(url), error)
        end()
      })
      .on('close', end)
    return line
  }
  type Line = ReturnType<typeof openLine>

  return {
    /** Opens the line, unless the phone has it already: then the listener is called at once. */
    join(address: LineAddress, listener: LineListener) {
      const key = address.phone ? JSON.stringify([address.phone, address.url, address.headers]) : Symbol()
      const line = lines.get(key) ?? openLine(address, key)
      const others = [...line.listeners]
      line.listeners.add(listener)
      if (line.socket.readyState === WebSocket.OPEN) listener.onOpen?.(line.send)
      if (listener.ask) {
        if (line.greeting) listener.onText(line.greeting)
        keptBy(others).forEach(listener.onText)
      }

      return {
        send(text: string) {
          line.send(text)
          line.listeners.forEach((other) => other.onSent?.(text))
        },
        leave() {
          if (!line.listeners.delete(listener)) return
          if (line.listeners.size === 0) line.end()
          if (listener.ask) line.listeners.forEach((other) => other.onPageGone?.())
        },
        /** The best answer of all pages on the line within 5 s. `onAnswer` is called for each, also later. */
        async askPages(onAnswer?: () => void): Promise<Presence> {
          // Whoever asks on hearing a text may have heard it before the pages.
          await undefined
          const answers = [...line.listeners].flatMap(({ ask }) => (ask ? [ask()] : []))
          return new Promise((resolve) => {
            let best: Presence
            setTimeout(() => resolve(best), LONGEST_ANSWER).unref()
            for (const answer of answers) {
              void answer.then((presence) => {
                if (!presence) return
                onAnswer?.()
                best = presence
                if (presence === 'front') resolve(presence)
              })
            }
            void Promise.all(answers).then(() => resolve(best))
          })
        },
      }
    },

    closeAll: () => lines.forEach(({ socket }) => socket.terminate()),
  }
}
