// Of all that an address may send, a page gets films, pictures and sound, and the parts of a playlist.
import type { IncomingMessage } from 'node:http'

const MEDIA_TYPE = /^((video|audio)\/[\w.-]+|image\/(jpeg|png)|text\/vtt)(?=\s*(;|$))/i
/** Says nothing, or is what many servers take every ".ts" or ".key" for. */
const EMPTY_TYPE = /^$|\/octet-stream|^text\/vnd\.trolltech\.linguist|^application\/pgp-keys/i

/** MP4 and its parts, an MPEG transport stream, WebM, packed sound, subtitles. */
const BEGINNING =
  /^(\0...(ftyp|styp|sidx|moov|moof|emsg|prft|free|mdat)|G.{187}G|.E\xdf\xa3|ID3|(\xef\xbb\xbf)?WEBVTT)/s
/** ZIP, gzip, bzip2, 7z, xz, Zstandard, RAR, PDF. */
const PACKED = /^(504b0304|1f8b08|425a68|377abcaf|fd377a58|28b52ffd|52617221|25504446)/

const HEAD_LENGTH = 1024
const KEY_LENGTH = 16

/** Noise, in which hardly any of the 256 bytes is missing. */
const isEncrypted = (head: Buffer) => new Set(head).size > 230 && !PACKED.test(head.toString('hex'))

/** The type, if it is a film's, a picture's or a sound's. */
export const mediaType = (type: string) => MEDIA_TYPE.exec(type)?.[0]

/** Judges what has another type by its first bytes. */
export const isMedia = (head: Buffer, type: string) =>
  BEGINNING.test(head.toString('latin1')) ||
  (EMPTY_TYPE.test(type) && (head.length === KEY_LENGTH || isEncrypted(head)))

/** The first bytes of a reply, and all of it with them. */
export async function peek(reply: IncomingMessage) {
  const parts = reply[Symbol.asyncIterator]() as AsyncGenerator<Buffer>
  let read = Buffer.alloc(0)
  while (read.length < HEAD_LENGTH) {
    const { done, value } = await parts.next()
    if (done) break
    read = Buffer.concat([read, value])
  }
  async function* whole() {
    yield read
    yield* parts
  }
  return { head: read.subarray(0, HEAD_LENGTH), whole: whole() }
}
