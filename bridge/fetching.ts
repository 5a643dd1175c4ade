import { Readable } from 'node:stream'
import type { ReadableStream } from 'node:stream/web'
import { tellDistrust } from './distrust'

/**
 * Asks a server of the settings. The signal ends the reply's bytes, too: `fetch` alone forgets it when Node collects
 * its garbage, and a cancelled request would stay open.
 */
export async function fetchFrom(target: URL, options: RequestInit & { signal: AbortSignal }) {
  // A redirect could lead the token anywhere.
  const reply = await fetch(target, { ...options, redirect: 'error' }).catch((error) => {
    tellDistrust(target, error)
    throw error
  })
  return {
    status: reply.status,
    headers: reply.headers,
    async *read(): AsyncGenerator<Uint8Array> {
      if (reply.body) yield* Readable.fromWeb(reply.body as ReadableStream, options)
    },
  }
}
