// The bridge fetches the home's cameras where a page can't: see src/platform/cameraRelay.ts.
import type { IncomingMessage, ServerResponse } from 'node:http'
import { pipeline } from 'node:stream/promises'
import { isMedia, mediaType, peek } from './media'
import { isPlaylist, rewritePlaylist } from './playlist'
import { askCamera } from './request'
import { CAMERA_PATH, readRelayPath, relayPath, type Viewing } from './viewings'

/** What a camera sends arrives under the app's own origin, and must never run there. */
const INERT = {
  'content-security-policy': "sandbox; default-src 'none'",
  'x-content-type-options': 'nosniff',
  'cross-origin-resource-policy': 'same-origin',
  'cache-control': 'no-store',
}
const PASSED_HEADERS = ['content-length', 'content-range', 'accept-ranges', 'width', 'height']

/**
 * Without a known content type, the first bytes decide. They come from the reply itself, or, for a
 * 206, from a second request for the start, and a body that isn't recognised throws before any
 * header is written.
 */
async function sendMedia(
  reply: IncomingMessage,
  response: ServerResponse,
  askForStart: () => Promise<IncomingMessage>,
) {
  const { 'content-type': given = '' } = reply.headers
  const type = mediaType(given)
  let body: AsyncIterable<Buffer> = reply
  if (!type) {
    // A piece from the middle of a film tells nothing.
    const isPiece = reply.statusCode === 206
    const { head, whole } = await peek(isPiece ? await askForStart() : reply)
    if (!isMedia(head, given)) throw new Error('Not a film')
    // Peeking has used up the beginning of this reply, and `whole` plays it back first. A piece
    // was judged by another reply, so its own is still unread.
    if (!isPiece) body = whole
  }

  const passed = Object.entries(reply.headers).filter(([name]) => PASSED_HEADERS.includes(name))
  // The status is passed on, so a 206 still matches its content-range.
  response.writeHead(reply.statusCode ?? 200, {
    ...Object.fromEntries(passed),
    'content-type': type ?? 'application/octet-stream',
    ...INERT,
  })
  return pipeline(body, response)
}

async function carry(request: IncomingMessage, response: ServerResponse, viewing: Viewing, address: URL) {
  const leaving = new AbortController()
  const cut = () => response.destroy()
  // One viewing serves many requests, so this listener goes when its response closes.
  viewing.ended.addEventListener('abort', cut, { signal: leaving.signal })
  // Runs after a finished response too, and so also ends camera requests whose replies were not
  // read to the end.
  response.on('close', () => leaving.abort())

  const { signal } = leaving
  // For a playlist, method and range are left out, which makes it a plain GET of the whole.
  const asked = isPlaylist(address) ? {} : { method: request.method, range: request.headers.range }
  let { reply, url } = await askCamera(address, viewing, { signal, ...asked })
  const status = reply.statusCode ?? 0
  // An error status such as 404 is passed on without its body; anything else, such as 304, becomes
  // 502.
  if (status !== 200 && status !== 206)
    return void response.writeHead(status >= 400 ? status : 502, INERT).end()
  if (!isPlaylist(address) && !isPlaylist(url, reply.headers['content-type'])) {
    // Asks where the redirects ended, for the 1024 bytes that `peek` wants.
    const askForStart = async () => (await askCamera(url, viewing, { signal, range: 'bytes=0-1023' })).reply
    return sendMedia(reply, response, askForStart)
  }

  // Only a whole playlist can be rewritten.
  if (status === 206 || asked.method === 'HEAD') ({ reply, url } = await askCamera(url, viewing, { signal }))
  const playlist = await rewritePlaylist(reply, url, (part) => relayPath(viewing, part))
  // Counted in bytes after rewriting, as the longer paths make the camera's own length wrong.
  const length = Buffer.byteLength(playlist)
  response.writeHead(200, {
    'content-type': 'application/vnd.apple.mpegurl',
    'content-length': length,
    ...INERT,
  })
  response.end(playlist)
}

export const asksForCamera = ({ url = '' }: IncomingMessage) => url.startsWith(CAMERA_PATH)

/** Answers at the paths that the facility `camera` hands out. Failures may quote a password, and are not logged. */
export function relayCamera(request: IncomingMessage, response: ServerResponse) {
  const found = readRelayPath(request.url ?? '')
  if (!found) response.writeHead(404).end()
  else if (request.method !== 'GET' && request.method !== 'HEAD') response.writeHead(405).end()
  else {
    // Once headers are sent the status can't change, so cutting the connection is what tells the
    // player of a failure.
    carry(request, response, found.viewing, found.url).catch(() =>
      response.headersSent ? response.destroy() : response.writeHead(502).end(),
    )
  }
}
