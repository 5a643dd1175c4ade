import type { Plugin } from 'vite'
import { fingerprintOf } from '../fingerprint.ts'

/** Tells the bridge, through the page, which state of public/ a build holds: see bridge/caching.ts. */
export function picturesVersion(): Plugin {
  let folder = ''
  return {
    name: 'pictures-version',
    apply: 'build',
    configResolved: ({ publicDir }) => void (folder = publicDir),
    transformIndexHtml: () =>
      folder
        ? [{ tag: 'meta', attrs: { name: 'pictures', content: fingerprintOf(folder) }, injectTo: 'head' }]
        : [],
  }
}
