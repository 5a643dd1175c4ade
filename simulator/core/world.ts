import type { WebSocket } from 'ws'
import type { Settings } from '../../src/settings'
import type { FrameAction, SocketMessage } from '../../src/types/frames'
import type { EquipmentAct, Id } from '../../src/types/records'
import type { HomeKind } from '../homes'
import { Refusal } from './refusal'
import type { Home, State } from './state'
import { withTextIds, type IdForm } from './textIds'

export type ServerName = 'cloud' | 'testCloud' | 'gateway'

export interface Gateway {
  kind: HomeKind
  gwid: string
  address: string
}

interface LiveConnection {
  socket: WebSocket
  server: ServerName
  homeId: Id
  userId: Id
}

/** One running simulator: its state, who listens to it, and its timers. */
export class World {
  state: State = { accounts: [], homes: [] }
  gateways: Gateway[] = []
  readonly connections = new Set<LiveConnection>()
  /** The open push sockets, each with its client id. */
  readonly phones = new Map<WebSocket, string>()
  /** Listeners for a function's new value. */
  onChange?: (home: Home, fn: EquipmentAct, before: string) => void
  /** How ids are written on the wire; as numbers unless this is set. */
  idForm?: IdForm
  private readonly timers = new Set<NodeJS.Timeout>()
  private lastId = 0

  /** @param pace How long the devices take: 1 as in life, 0 no time at all. */
  constructor(
    readonly settings: Settings,
    public pace: number,
  ) {}

  /** Ids are unique across all kinds of record, so that one sent in place of another is noticed. */
  nextId = () => ++this.lastId

  /** Runs once, unless it is cancelled, the state is replaced or the simulator ends. Returns its cancel function. */
  after = (ms: number, run: () => void) => {
    const timer = setTimeout(() => {
      this.timers.delete(timer)
      try {
        run()
      } catch (error) {
        // No caller is left to catch a late refusal, and one device's fault must not end the simulator.
        if (!(error instanceof Refusal)) console.error(error)
      }
    }, ms * this.pace)
    this.timers.add(timer)
    return () => {
      clearTimeout(timer)
      this.timers.delete(timer)
    }
  }

  /** Forgets the state and whatever was about to happen to it. */
  clear() {
    this.timers.forEach(clearTimeout)
    this.timers.clear()
    this.state = { accounts: [], homes: [] }
    this.lastId = 100
  }

  /** Sends a frame to everybody who listens to the home. */
  push(home: Home, action: FrameAction, topic: SocketMessage['topic'], payload: object) {
    this.pushText(JSON.stringify(withTextIds({ action, topic, payload }, this.idForm)), home)
  }

  pushText(text: string, home?: Home) {
    const listeners = [...this.connections].filter(({ homeId }) => !home || homeId === home.home_id)
    // A frame follows the reply to the request that caused it.
    setImmediate(() => listeners.forEach(({ socket }) => socket.send(text)))
  }
}
