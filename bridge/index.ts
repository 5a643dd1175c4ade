import { once } from 'node:events'
import { setDefaultAutoSelectFamilyAttemptTimeout } from 'node:net'
import { asksForCamera, relayCamera } from './cameras/relay'
import { loopbackEntrance, type Entrance } from './entrance'
import { serveFiles, type AppFiles } from './files'
import { serveBehind, type Routes } from './gate'
import { createChannels } from './channels'
import { createLines } from './lines'
import { createNotices, type KeptNotices } from './notices'
import { checkSettings } from './settings'

// By default Node leaves an address after 250 ms for the server's next one. Where IPv6 leads nowhere, a distant server
// could never be reached.
setDefaultAutoSelectFamilyAttemptTimeout(1000)

export interface BridgeOptions extends AppFiles {
  /** By default any free one. */
  port?: number
  /** By default this machine's loopback. */
  entrance?: Entrance
  /** Lets the phones' notifications outlive a restart. */
  keptNotices?: KeptNotices
}

/** Serves the app, and what a browser can't do for it, on one port. */
export async function startBridge({
  root,
  earlierRoots,
  settings,
  port = 0,
  entrance = loopbackEntrance(),
  keptNotices,
}: BridgeOptions) {
  checkSettings(settings)
  const { server, gate } = entrance
  const lines = createLines()
  const notices = createNotices(settings, lines, keptNotices)
  const channels = createChannels(server, { settings, lines, notices })
  const sendFile = serveFiles({ root, earlierRoots, settings }, entrance.dressPage)
  const routes: Routes = {
    answer: (request, response) => (asksForCamera(request) ? relayCamera : sendFile)(request, response),
    upgrade: channels.upgrade,
  }

  serveBehind(gate, routes, server)
  // One connection that can't be accepted, such as for want of memory, must not end the program.
  server.on('error', () => {})

  return {
    url: await entrance.listen(port),
    async close() {
      const closed = once(server, 'close')
      server.close()
      channels.cutAll()
      notices.close()
      lines.closeAll()
      server.closeAllConnections()
      await closed
    },
  }
}
