const KB = 1024
const MB = 1024 * KB

/**
 * What the bridge holds for others, in bytes and after any unpacking. Past a limit, that one request or channel
 * fails. The largest thing in a real home is its device list: 1 MB for 1,000 devices.
 */
export const limits = {
  /** One frame of a server. */
  frame: 4 * MB,
  /** One message of a page. */
  message: 4 * MB,
  /** One reply of a server. */
  reply: 16 * MB,
  /** Not bytes: the lists and records in one reply. An empty one takes twenty times its length once parsed. */
  records: 1_000_000,
  /** All unfinished requests of one page, with what has come of their replies. */
  requests: 96 * MB,
  /** What waits for one page or server that doesn't read. */
  unread: 64 * MB,
  /** The frames that wait for one page while it restarts. */
  held: 8 * MB,
  /** One downloaded file, which the page must hold. */
  download: 512 * MB,
  /** A camera's playlist, as it came and as it is rewritten together. */
  playlist: 8 * MB,
  /** Not bytes: connections that may be anybody's. Even a phone's count until the first request on each. */
  strangers: 200,
  /** The requests on one of them. A browser that isn't paired yet asks for the page, its icons, and the authority. */
  strangersRequests: 20,
  /** All that one of them may send, for he has nothing to upload. */
  strangersBytes: 64 * KB,
  /** New connections from one address in a second, a phone's own included. */
  newcomers: 100,
}

/** What a thing costs beyond its bytes, or a flood of empty ones would count as nothing. */
export const overhead = { piece: 256, request: 32 * KB }

export class LimitError extends Error {}

export type Allowance = ReturnType<typeof allowance>

/** Counts bytes against a limit, and against a larger allowance that it is part of. */
export function allowance(limit: number, whole?: { take(bytes: number): void; free(bytes: number): void }) {
  let taken = 0
  return {
    /** Throws when they don't fit. */
    take(bytes: number) {
      if (taken + bytes > limit) throw new LimitError('Past a limit of the bridge')
      whole?.take(bytes)
      taken += bytes
    },
    /** By default all that was taken. */
    free(bytes = taken) {
      whole?.free(bytes)
      taken -= bytes
    },
  }
}

/** The whole of a body as text, if it fits. */
export async function readText(body: AsyncIterable<Uint8Array>, room: Allowance) {
  const parts: Uint8Array[] = []
  for await (const part of body) {
    room.take(part.length + overhead.piece)
    parts.push(part)
  }
  return new TextDecoder().decode(Buffer.concat(parts))
}
