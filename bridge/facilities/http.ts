import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import * as v from 'valibot'
import { permittedUrl } from '../addresses'
import { defineFacility } from '../facility'
import { fetchFrom } from '../fetching'
import { allowance, LimitError, limits, overhead, readText, type Allowance } from '../limits'

const Request = v.object({
  type: v.literal('request'),
  id: v.number(),
  url: v.string(),
  method: v.picklist(['GET', 'POST']),
  headers: v.record(v.string(), v.string()),
  body: v.optional(v.string()),
  onlyOk: v.optional(v.boolean()),
  /** The page can decompress a reply. */
  unpacks: v.optional(v.boolean()),
})
const Cancel = v.object({ type: v.literal('cancel'), id: v.number() })

const WORTH_PACKING = 16 * 1024

/** Four bytes of id, then the reply in gzip. A device list shrinks to a fifteenth. */
async function packed(id: number, reply: string) {
  const head = Buffer.alloc(4)
  head.writeUInt32BE(id)
  return Buffer.concat([head, await promisify(gzip)(reply)])
}

/** Throws unless the text is JSON that a page can be asked to parse. */
function checkedJson(text: string) {
  const room = allowance(limits.records)
  for (const opening = /[[{]/g; opening.test(text);) room.take(1)
  JSON.parse(text)
  return text
}

/** The app's requests, many at a time. The page keeps the time-out and cancels. */
export const http = defineFacility(v.variant('type', [Request, Cancel]), (channel) => {
  const running = new Map<number, AbortController>()
  const allRequests = allowance(limits.requests)
  channel.ended.addEventListener('abort', () => running.forEach((request) => request.abort()))

  async function perform(
    { url, method, headers, body, onlyOk }: v.InferOutput<typeof Request>,
    signal: AbortSignal,
    room: Allowance,
  ) {
    room.take(overhead.request + (body?.length ?? 0))
    const target = permittedUrl(url, 'http', channel.settings)
    const contentType: Record<string, string> = body ? { 'content-type': 'application/json' } : {}
    const options = { method, headers: { ...contentType, ...headers }, body, signal }
    const reply = await fetchFrom(target, options).catch(() => {
      // The error's own message may quote a secret.
      throw new Error('The server did not answer')
    })
    if (onlyOk && reply.status !== 200) throw new Error(`The reply (${reply.status}) is not a success`)
    try {
      return checkedJson(await readText(reply.read(), room))
    } catch (error) {
      throw new Error(
        `The reply (${reply.status}) is ${error instanceof LimitError ? 'too long' : 'not JSON'}`,
      )
    }
  }

  return async (message) => {
    const { id } = message
    if (message.type === 'cancel') return running.get(id)?.abort()

    const request = new AbortController()
    const room = allowance(limits.reply, allRequests)
    running.set(id, request)
    try {
      // Checked to be JSON, the reply goes on as it was written: parsing would round long ids.
      const reply = await perform(message, request.signal, room)
      if (message.unpacks && reply.length >= WORTH_PACKING) void channel.sendBytes(await packed(id, reply))
      else channel.send(`{"id":${id},"body":${reply}}`)
    } catch (error) {
      channel.send({ id, error: (error as Error).message })
    } finally {
      running.delete(id)
      room.free()
      // A reply that was not read to its end would keep its connection.
      request.abort()
    }
  }
})
