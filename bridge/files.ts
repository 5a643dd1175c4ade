import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join, resolve, sep } from 'node:path'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import type { Settings } from '../src/settings'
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
  if (!file.startsWith(root + sep)) throw new Error('Outside the app')
  return file
}

/** Safari plays no film from a server that can't send a part of it. */
function sendRange(response: ServerResponse, content: Buffer, first: number, last: number) {
  const end = Math.min(last, content.length - 1)
  if (first > end) return response.writeHead(416, { 'content-range': `bytes */${content.length}` }).end()
  response.statusCode = 206
  response.setHeader('content-range', `bytes ${first}-${end}/${content.length}`)
  response.end(content.subarray(first, end + 1))
}

/** Answers with the files of the built app; the page itself is given the settings. */
export function serveFiles(folder: string, settings: Settings, dressPage = (html: string) => html) {
  const root = resolve(folder)

  async function send(request: IncomingMessage, response: ServerResponse) {
    const file = fileAt(root, request.url)
    let content = await readFile(file)
    if (file === join(root, 'index.html'))
      content = Buffer.from(withSettings(dressPage(String(content)), settings))

    const type = contentTypes[extname(file)] ?? 'application/octet-stream'
    const isAsset = file.startsWith(join(root, 'assets', sep))
    response.setHeader('content-type', type)
    response.setHeader('cache-control', isAsset ? 'max-age=31536000, immutable' : 'no-cache')
    response.setHeader('vary', 'accept-encoding')
    response.setHeader('x-frame-options', 'SAMEORIGIN')

    const range = /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '')
    if (range) return sendRange(response, content, Number(range[1]), Number(range[2] || Infinity))
    if (!/text|json|svg/.test(type) || !request.headers['accept-encoding']?.includes('gzip')) {
      return response.end(content)
    }

    const compressed = compressedAssets.get(file) ?? compress(content)
    if (isAsset) compressedAssets.set(file, compressed)
    response.setHeader('content-encoding', 'gzip').end(await compressed)
  }

  return (request: IncomingMessage, response: ServerResponse) => {
    if (request.method !== 'GET' && request.method !== 'HEAD') response.writeHead(405).end()
    else send(request, response).catch(() => response.writeHead(404).end())
  }
}
