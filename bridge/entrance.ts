import { once } from 'node:events'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { loopbackGate, type Gate } from './gate'

/** Where the bridge is reached, and by whom. The home's network has its own in `household/`. */
export interface Entrance {
  server: Server
  gate: Gate
  /** What the page's head needs in addition behind this gate. */
  dressPage?(html: string): string
  /** Returns the app's origin. */
  listen(port: number): Promise<string>
}

/** For this machine alone. Takes any free port when the wanted one is taken. */
export function loopbackEntrance(): Entrance {
  const server = createServer()
  const listen = (port: number) => once(server.listen(port, '127.0.0.1'), 'listening')
  return {
    server,
    gate: loopbackGate,
    async listen(port) {
      await listen(port).catch(() => listen(0))
      return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
    },
  }
}
