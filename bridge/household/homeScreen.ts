// What a home screen needs, although it doesn't share the browser's cookies.
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { join } from 'node:path'
import type { Pairing } from './pairing'

export const MANIFEST_PATH = '/manifest.webmanifest'
const ICON = /\/static\/appIcons\/[\w-]+\.png/g

/** Phones fetch an app's icon without cookies, so its address carries a key of its own. */
export const withIconKeys = (text: string, { iconKey }: Pairing) => text.replace(ICON, `$&?key=${iconKey}`)

/** By the address as it was sent: one that only resolves to an icon's could lead a route elsewhere. */
export function opensIcon({ url = '' }: IncomingMessage, pairing: Pairing) {
  const [path = '', key = ''] = url.split(/\?key=(.*)/)
  return path.match(ICON)?.[0] === path && pairing.isIconKey(key)
}

/** For paired phones only: an icon on iOS has a storage of its own, and pairs itself by its start address. */
export function serveManifest(root: string, pairing: Pairing) {
  async function manifestFor({ headers }: IncomingMessage) {
    const manifest = JSON.parse(withIconKeys(await readFile(join(root, MANIFEST_PATH), 'utf8'), pairing))
    // Elsewhere an icon has the browser's cookies, and an Android tablet, which may call itself a Linux computer,
    // sends the manifest to an outside service that packs the app. An iPad calls itself a Macintosh.
    const needsPairing = /iphone|ipad|ipod|macintosh/i.test(headers['user-agent'] ?? '')
    const isForScript = headers['sec-fetch-dest'] === 'empty'
    return JSON.stringify(
      needsPairing && !isForScript ? { ...manifest, start_url: pairing.iconPath } : manifest,
    )
  }

  const headers = { 'content-type': 'application/manifest+json', 'cache-control': 'no-store' }
  return (request: IncomingMessage, response: ServerResponse) =>
    void manifestFor(request).then(
      (manifest) => response.writeHead(200, headers).end(manifest),
      () => response.writeHead(404).end(),
    )
}
