import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Settings } from '../src/settings'
import { asksForCamera, relayCamera } from './cameras/relay'
import { serveFiles } from './files'
import { loopbackGate, serveBehind, type Routes } from './gate'
import { createLines } from './lines'
import { checkSettings } from './settings'

export interface BridgeOptions {
  /** The folder of the built app. */
  root: string
  settings: Settings
  /** Taken when it is free; any free port otherwise. */
  port?: number
}

/** Serves the app, and what a browser can't do for it, on one port of loopback. */
export async function startBridge({ root, settings, port = 0 }: BridgeOptions) {
  checkSettings(settings)
  const lines = createLines(settings)
  const sendFile = serveFiles(root, settings)
  const routes: Routes = {
    answer: (request, response) => (asksForCamera(request) ? relayCamera : sendFile)(request, response),
    upgrade: lines.upgrade,
  }

  const server = createServer()
  serveBehind(loopbackGate, routes, server)

  const listen = (port: number) => once(server.listen(port, '127.0.0.1'), 'listening')
  await listen(port).catch(() => listen(0))

  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    async close() {
      const closed = once(server.close(), 'close')
      lines.cutAll()
      server.closeAllConnections()
      await closed
    },
  }
}
