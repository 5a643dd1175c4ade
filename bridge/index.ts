import { once } from 'node:events'
import { asksForCamera, relayCamera } from './cameras/relay'
import { loopbackEntrance, type Entrance } from './entrance'
import { serveFiles, type AppFiles } from './files'
import { serveBehind, type Routes } from './gate'
import { createChannels } from './channels'
import { checkSettings } from './settings'

export interface BridgeOptions extends AppFiles {
  /** By default any free one. */
  port?: number
  /** By default this machine's loopback. */
  entrance?: Entrance
}

/** Serves the app, and what a browser can't do for it, on one port. */
export async function startBridge({
  root,
  earlierRoots,
  settings,
  port = 0,
  entrance = loopbackEntrance(),
}: BridgeOptions) {
  checkSettings(settings)
  const { server, gate } = entrance
  const channels = createChannels(settings, server)
  const sendFile = serveFiles({ root, earlierRoots, settings }, entrance.dressPage)
  const routes: Routes = {
    answer: (request, response) => (asksForCamera(request) ? relayCamera : sendFile)(request, response),
    upgrade: channels.upgrade,
  }

  serveBehind(gate, routes, server)

  return {
    url: await entrance.listen(port),
    async close() {
      const closed = once(server, 'close')
      server.close()
      channels.cutAll()
      server.closeAllConnections()
      await closed
    },
  }
}
