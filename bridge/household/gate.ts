import type { X509Certificate } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { parseUrl } from '../addresses'
import type { Gate } from '../gate'
import { MANIFEST_PATH, opensIcon, serveManifest } from './homeScreen'
import type { Pairing } from './pairing'

export const AUTHORITY_PATH = '/authority.crt'
/** Phones lay out plain text, and pages without a viewport, for a wide screen: in letters of 5 px. */
const SCAN_THE_CODE = `<!doctype html>
<html lang="zh-CN">
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width, initial-scale=1">
  <title>请先配对</title>
  <style>
    :root { color-scheme: light dark }
    p { max-width: 20em; margin: 30vh auto 0; padding: 0 1em; font: 20px/1.6 system-ui, sans-serif }
  </style>
  <p>请用手机扫描家中电脑上显示的二维码，配对后即可使用。</p>
</html>
`

interface Household {
  root: string
  pairing: Pairing
  authority?: X509Certificate
  answersTo(host: string): boolean
}

function refuse(response: ServerResponse) {
  response.writeHead(403, { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' })
  response.end(SCAN_THE_CODE)
}

const isOwnOrigin = ({ headers }: IncomingMessage) => headers.origin === `https://${headers.host}`

/** A page on another port of this machine counts as the same site, and its requests carry the cookie. */
function comesFromForeignPage(request: IncomingMessage) {
  const { origin, 'sec-fetch-site': site = 'none', 'sec-fetch-dest': destination } = request.headers
  if (origin !== undefined && !isOwnOrigin(request)) return true
  return site !== 'none' && site !== 'same-origin' && destination !== 'document'
}

/** Admits paired phones. Anyone else gets only the CA certificate, which is public, and a short message. */
export function householdGate({ root, pairing, authority, answersTo }: Household): Gate {
  const sendManifest = serveManifest(root, pairing)

  function namesThisMachine({ headers }: IncomingMessage) {
    const [, address, name] = /^(?:\[([\da-f:]+)\]|([\w.-]+))(?::\d+)?$/i.exec(headers.host ?? '') ?? []
    const host = address ?? name
    // A leading dot would ask for any name below it.
    return host !== undefined && !host.startsWith('.') && answersTo(host)
  }

  return {
    admits(request, response) {
      response.setHeader('referrer-policy', 'same-origin')
      response.setHeader('cross-origin-resource-policy', 'same-origin')
      const url = parseUrl(`https://bridge${request.url}`)

      if (!url || !namesThisMachine(request)) refuse(response)
      else if (opensIcon(request, pairing)) return true
      else if (comesFromForeignPage(request)) refuse(response)
      else if (authority && url.pathname === AUTHORITY_PATH) {
        response.writeHead(200, { 'content-type': 'application/x-x509-ca-cert', 'cache-control': 'no-store' })
        response.end(authority.toString())
      } else if (!pairing.isPaired(request.headers) && !pairing.isSecret(url.searchParams.get('pair'))) {
        refuse(response)
      } else {
        if (url.pathname === '/') response.setHeader('set-cookie', pairing.cookie)
        // The redirect takes the secret out of the address bar before any script runs.
        if (url.searchParams.has('pair')) {
          response.writeHead(303, { location: '/', 'cache-control': 'no-store' }).end()
        } else if (url.pathname === MANIFEST_PATH) sendManifest(request, response)
        else return true
      }
      return false
    },
    admitsUpgrade: (request) =>
      namesThisMachine(request) && isOwnOrigin(request) && pairing.isPaired(request.headers),
  }
}
