import * as v from 'valibot'
import { permittedUrl } from '../addresses'
import { defineFacility } from '../facility'
import { fetchFrom } from '../fetching'
import { allowance, limits } from '../limits'

/**
 * One file: `{ type: 'start', size }` (0 when unknown), its bytes, `{ type: 'done' }`; or else
 * `{ type: 'refused', status }`. Any other failure just closes the channel.
 */
export const download = defineFacility(v.object({ url: v.string() }), (channel) => async ({ url }) => {
  const reply = await fetchFrom(permittedUrl(url, 'http', channel.settings), {
    // Uncompressed, so that the announced size is that of the bytes.
    headers: { 'accept-encoding': 'identity' },
    signal: channel.ended,
  })
  if (reply.status !== 200) {
    channel.send({ type: 'refused', status: reply.status })
    return channel.close()
  }

  channel.send({ type: 'start', size: Number(reply.headers.get('content-length')) })
  const room = allowance(limits.download)
  for await (const part of reply.read()) {
    room.take(part.length)
    await channel.sendBytes(part)
  }
  channel.send({ type: 'done' })
  channel.close()
})
