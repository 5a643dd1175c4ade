// What was asked, and what is to go wrong with the next replies.
import { EventEmitter } from 'node:events'
import type { ServerResponse } from 'node:http'
import { operationPaths } from '../../src/types/operationPaths'
import type { FieldsOf, OperationName } from '../../src/types/operations'
import type { ServerName } from './world'

/** An operation's name, or any path such as "/weather". */
export type Target = OperationName | `/${string}`

export interface Received<Of extends Target = Target> {
  server: ServerName
  path: string
  token: string
  fields: Of extends OperationName ? FieldsOf<Of> : Record<string, unknown>
  /** Missing while the request is unanswered, and where the answer was not a record. */
  reply?: { code?: number; msg?: string; content?: unknown }
}

interface Exchange {
  response: ServerResponse
  /** Carries the request out and returns the reply, without sending it. */
  perform(): Promise<unknown>
  /** Sends a text as it is, anything else as JSON. */
  send(reply: unknown): void
}

type Mishap = (exchange: Exchange) => unknown

export class Traffic {
  received: Received[] = []
  readonly events = new EventEmitter().setMaxListeners(0)
  private next: { path: string; mishap: Mishap }[] = []
  private lasting = new Map<string, Mishap>()

  constructor(private readonly joinPath: string) {}

  pathOf(target: Target) {
    if (target === 'qrcodeAPI') return this.joinPath
    const path = target.startsWith('/') ? target : operationPaths[target as keyof typeof operationPaths]
    if (!path) throw new Error(`There is no operation ${target}`)
    return path
  }

  note(request: Received) {
    // A simulator may run for days.
    if (this.received.push(request) > 10_000) this.received.shift()
    this.events.emit('change')
  }

  once(target: Target, mishap: Mishap) {
    this.next.push({ path: this.pathOf(target), mishap })
  }

  always(target: Target | '*', mishap: Mishap) {
    const path = target === '*' ? target : this.pathOf(target)
    this.lasting.set(path, mishap)
    return () => void this.lasting.delete(path)
  }

  takeMishap(path: string) {
    const at = this.next.findIndex((entry) => entry.path === path)
    return at >= 0 ? this.next.splice(at, 1)[0]?.mishap : (this.lasting.get(path) ?? this.lasting.get('*'))
  }

  heal() {
    this.next = []
    this.lasting.clear()
  }
}
