/*
 * Answers the app's question for the newest version and serves a made-up package to download. The
 * `release` command raises the stored version codes, which the next question then reports together
 * with the package address.
 */
import { defaultSettings } from '../../src/settings'
import { defineService, defineStore, type State } from '../kit'

const PIECES = 16
/**
 * The text is repeated to fill 64 KiB, so 16 pieces make 1,048,576 bytes, the length announced in
 * the header.
 */
const PIECE = Buffer.alloc(64 * 1024, 'simulated package ')

/** The newest version codes, which start as the app's own: `newestVersions(world.state).androidversion++`. */
export const newestVersions = defineStore<State, { androidversion: number; iosversion: number }>(() => ({
  androidversion: 40,
  iosversion: 40,
}))

const get = (url: string) => `GET ${new URL(url).pathname}`

export default defineService({
  routes: {
    [get(defaultSettings.updateUrl)]: ({ world }) => ({
      ...newestVersions(world.state),
      url: world.settings.packageUrl,
    }),

    // In pieces, so that there is a progress to watch.
    [get(defaultSettings.packageUrl)]({ world, response }) {
      response.writeHead(200, {
        'content-type': 'application/vnd.android.package-archive',
        'content-length': PIECES * PIECE.length,
      })
      // Piece 0 goes out at once and piece 15 after 1.5 seconds; the response ends at 1.6.
      function sendFrom(piece: number) {
        if (piece === PIECES) return void response.end()
        response.write(PIECE)
        world.after(100, () => sendFrom(piece + 1))
      }
      sendFrom(0)
    },
  },

  commands: {
    release: {
      help: ': publish a newer version of the app',
      run({ world }) {
        newestVersions(world.state).androidversion++
        newestVersions(world.state).iosversion++
      },
    },
  },
})
