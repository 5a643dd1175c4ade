// Serves the sources with hot reload. Vite is in front and passes /bridge/ on to the usual bridge.
import { join } from 'node:path'
import { createServer } from 'vite'
import { startBridge } from '../bridge'
import { withSettings } from '../bridge/settings'
import { drawPictures } from '../pictures/draw'
import { startBackend } from './backend'
import { projectRoot } from './builds'
import { givenPort } from './environment'

const port = givenPort(8161)
await drawPictures()
const { settings, hints } = await startBackend()
const bridge = await startBridge({ root: join(projectRoot, 'public'), settings })

const vite = await createServer({
  root: projectRoot,
  clearScreen: false,
  plugins: [{ name: 'app-settings', transformIndexHtml: (html) => withSettings(html, settings) }],
  server: {
    host: '127.0.0.1',
    port,
    // A build made meanwhile is none of the page's sources.
    watch: { ignored: ['**/.cache/**', '**/dist/**'] },
    // The page carries keys, so no other site may read it.
    cors: false,
    // Host and Origin go on unchanged, so the bridge still refuses foreign pages.
    proxy: { '/bridge/': { target: bridge.url, ws: true } },
  },
})
await vite.listen()

console.log(['', `Open      ${vite.resolvedUrls?.local[0]}`, ...hints, 'Ctrl+C stops it.', ''].join('\n  '))
