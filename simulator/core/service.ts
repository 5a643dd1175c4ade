import type { IncomingMessage, ServerResponse } from 'node:http'
import type { WebSocket } from 'ws'
import type { Control } from './control'
import type { World } from './world'

interface ServiceCall {
  world: World
  request: IncomingMessage
  url: URL
}

/** Something beside the cloud's operations, served on the production cloud's port. */
export interface Service {
  /** By "METHOD /path". What is returned goes out as JSON, unless the route has answered by itself. */
  routes?: Record<string, (call: ServiceCall & { body: unknown; response: ServerResponse }) => unknown>
  /** By path. */
  sockets?: Record<string, (socket: WebSocket, call: ServiceCall) => void>
  /** Further commands for `npm run sim`. */
  commands?: Record<string, { help: string; run(control: Control, ...words: string[]): unknown }>
}

export const defineService = (service: Service) => service

/** Changes the usual state into a named one. */
export const defineState = (change: (world: World) => void) => change
