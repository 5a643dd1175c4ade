import { allowance, limits, overhead, readText } from '../limits'

/** An address is a line of its own, or a tag's attribute: a key, a header, another rendition. */
const ADDRESSES = /^[^#\s].*|(?<=[:,] ?URI=")[^"\n]+/gm

/** The two ways in which a server may mark an HLS playlist. */
export const isPlaylist = (url: URL, contentType = '') =>
  /\.m3u8?$/i.test(url.pathname) || /mpegurl/i.test(contentType)

/** The playlist with `pathOf` each plain http address in its place; a secure page may load the others itself. */
export async function rewritePlaylist(body: AsyncIterable<Buffer>, base: URL, pathOf: (url: URL) => string) {
  const room = allowance(limits.playlist)
  const text = (await readText(body, room)).trimStart()
  if (!text.startsWith('#EXTM3U')) throw new Error('Not a playlist')

  // One by one: `replace` would gather millions of matches before the first is counted.
  let written = ''
  let done = 0
  for (const { 0: address, index } of text.matchAll(ADDRESSES)) {
    const url = new URL(address, base)
    const path = url.protocol === 'http:' ? pathOf(url) : url.href
    // A short address in a playlist can stand for a very long one.
    room.take(path.length + overhead.piece)
    written += text.slice(done, index) + path
    done = index + address.length
  }
  return written + text.slice(done)
}
