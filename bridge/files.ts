/*
 * Serves the built app over HTTP, reading each file whole into memory. The request's path becomes
 * a file under the root, an asset missing there is sought in earlier builds, and index.html is
 * filled in before its tag is computed. The reply then takes the first form that fits: 304 for a
 * matching tag, a byte range, the plain content, or gzip. A bad path or a missing file rejects
 * that chain and ends as a 404.
 */
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { basename, extname, join, resolve, sep } from 'node:path'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import type { Settings } from '../src/settings'
import { keepForGood, keepForThisBuild, stampPage, tagOf } from './caching'
import { withSettings } from './settings'

const contentTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.mp4': 'video/mp4',
  '.webm': 'video/webm',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
}

const compress = promisify(gzip)
/** Only for files under assets/, whose names change with their content. */
const compressedAssets = new Map<string, Promise<Buffer>>()

function fileAt(root: string, address = '/') {
  const path = decodeURIComponent(new URL(address, 'http://localhost').pathname)
  const file = join(root, path === '/' ? 'index.html' : path)
  // Decoding can bring back separators, as in `..%2f`, which `join` then resolves, so the check
  // comes after both. With `sep`, a sibling such as `/app-old` doesn't pass for `/app`.
  if (!file.startsWith(root + sep)) throw new Error('Outside the app')
  return file
}

/** Safari plays no film from a server that can't send a part of it. */
function sendRange(response: ServerResponse, content: Buffer, first: number, last: number) {
  // Both ends are inclusive: of 10 bytes, `bytes=4-` arrives as 4 and Infinity and becomes 4-9,
  // six bytes. A start of 10 is past the end and gets 416.
  const end = Math.min(last, content.length - 1)
  if (first > end) return response.writeHead(416, { 'content-range': `bytes */${content.length}` }).end()
  response.statusCode = 206
  response.setHeader('content-range', `bytes ${first}-${end}/${content.length}`)
  response.end(content.subarray(first, end + 1))
}

/** A page that was opened before an update still asks for the scripts of its own build. */
async function readAsset(file: string, earlierRoots: string[]) {
  const earlier = earlierRoots.map((root) => join(root, 'assets', basename(file)))
  // With no earlier builds `Promise.any` gets an empty list and rejects, as it does when none has
  // the file.
  return readFile(file).catch(() => Promise.any(earlier.map((other) => readFile(other))))
}

export interface AppFiles {
  /** The folder of the built app. */
  root: string
  /** The folders of builds that were served before it. */
  earlierRoots?: string[]
  settings: Settings
}

/** Answers with the files of the built app; the page itself is given the settings. */
export function serveFiles(
  { root: folder, earlierRoots = [], settings }: AppFiles,
  dressPage = (html: string) => html,
) {
  const root = resolve(folder)

  async function send(request: IncomingMessage, response: ServerResponse) {
    const file = fileAt(root, request.url)
    const isAsset = file.startsWith(join(root, 'assets', sep))
    let content = await (isAsset ? readAsset(file, earlierRoots) : readFile(file))

    response.setHeader('vary', 'accept-encoding')
    if (file === join(root, 'index.html')) {
      content = Buffer.from(stampPage(withSettings(dressPage(String(content)), settings), response))
    } else if (isAsset) keepForGood(response)
    else keepForThisBuild(request, response)

    const type = contentTypes[extname(file)] ?? 'application/octet-stream'
    const tag = `"${tagOf(content)}"`
    response.setHeader('content-type', type).setHeader('etag', tag)
    response.setHeader('x-frame-options', 'SAMEORIGIN')
    if (request.headers['if-none-match'] === tag) return response.writeHead(304).end()

    // Other forms, such as `bytes=-500` or several ranges, don't match and get the whole content.
    const range = /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '')
    if (range) return sendRange(response, content, Number(range[1]), Number(range[2] || Infinity))
    if (!/text|json|svg/.test(type) || !request.headers['accept-encoding']?.includes('gzip')) {
      return response.end(content)
    }

    // The map holds promises, so requests that arrive during the first compression share it. The
    // page and other unhashed files are compressed anew each time.
    const compressed = compressedAssets.get(file) ?? compress(content)
    if (isAsset) compressedAssets.set(file, compressed)
    response.setHeader('content-encoding', 'gzip').end(await compressed)
  }

  return (request: IncomingMessage, response: ServerResponse) => {
    // HEAD takes the same path as GET, and Node leaves out the body.
    if (request.method !== 'GET' && request.method !== 'HEAD') response.writeHead(405).end()
    else send(request, response).catch(() => response.writeHead(404).end())
  }
}
