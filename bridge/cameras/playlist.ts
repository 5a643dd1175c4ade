import { limits } from '../limits'

/** An address is a line of its own, or a tag's attribute: a key, a header, another rendition. */
const ADDRESSES = /^[^#\s].*|(?<=[:,] ?URI=")[^"\n]+/gm

/** The two ways in which a server may mark an HLS playlist. */
export const isPlaylist = (url: URL, contentType = '') =>
  /\.m3u8?$/i.test(url.pathname) || /mpegurl/i.test(contentType)

/** The playlist with `pathOf` each plain http address in its place; a secure page may load the others itself. */
export async function rewritePlaylist(body: AsyncIterable<Buffer>, base: URL, pathOf: (url: URL) => string) {
  let size = 0
  function count(bytes: number) {
    if ((size += bytes) > limits.playlist) throw new Error('The playlist is too long')
  }

  const parts: Buffer[] = []
  for await (const part of body) {
    count(part.length)
    parts.push(part)
  }
  const text = new TextDecoder().decode(Buffer.concat(parts)).trimStart()
  if (!text.startsWith('#EXTM3U')) throw new Error('Not a playlist')

  return text.replace(ADDRESSES, (address) => {
    const url = new URL(address, base)
    const written = url.protocol === 'http:' ? pathOf(url) : url.href
    // A short address in a playlist can stand for a very long one.
    count(written.length)
    return written
  })
}
