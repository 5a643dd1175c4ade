// A camera in the garden: one short film, as a file and as an HLS playlist.
import { readFileSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { defineService } from '../kit'

const film = readFileSync(new URL('./camera/garden.mp4', import.meta.url))
/** The film is a fragmented MP4: what comes before its first fragment is the playlist's header. */
const firstFragment = film.indexOf('moof') - 4

const PLAYLIST = `#EXTM3U
#EXT-X-VERSION:7
#EXT-X-TARGETDURATION:4
#EXT-X-MAP:URI="header.mp4"
#EXTINF:4,
garden.m4s
#EXT-X-ENDLIST
`

const LOGIN = `Basic ${btoa('admin:home1234')}`

const serve =
  (type: string, content: Buffer | string, login?: string) =>
  ({ request, response }: { request: IncomingMessage; response: ServerResponse }) => {
    if (login && request.headers.authorization !== login) {
      return response.writeHead(401, { 'www-authenticate': 'Basic' }).end()
    }
    const length = Buffer.byteLength(content)
    response.writeHead(200, {
      'content-type': type,
      'content-length': length,
      'access-control-allow-origin': '*',
    })
    return response.end(content)
  }

export default defineService({
  routes: {
    'GET /camera/garden.mp4': serve('video/mp4', film),
    'GET /camera/locked.mp4': serve('video/mp4', film, LOGIN),
    'GET /camera/garden.m3u8': serve('application/vnd.apple.mpegurl', PLAYLIST),
    'GET /camera/header.mp4': serve('video/mp4', film.subarray(0, firstFragment)),
    'GET /camera/garden.m4s': serve('video/mp4', film.subarray(firstFragment)),
  },
})
