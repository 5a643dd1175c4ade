import * as v from 'valibot'
import { permittedUrl } from '../addresses'
import { defineFacility } from '../facility'
import { allowance, limits } from '../limits'

/**
 * One file: `{ type: 'start', size }` (0 when unknown), its bytes, `{ type: 'done' }`; or else
 * `{ type: 'refused', status }`. Any other failure just closes the channel.
 */
export const download = defineFacility(v.object({ url: v.string() }), (line) => async ({ url }) => {
  const reply = await fetch(permittedUrl(url, 'http', line.settings), {
    // Uncompressed, so that the announced size is that of the bytes.
    headers: { 'accept-encoding': 'identity' },
    redirect: 'error',
    signal: line.ended,
  })
  if (reply.status !== 200 || !reply.body) {
    line.send({ type: 'refused', status: reply.status })
    return line.close()
  }

  line.send({ type: 'start', size: Number(reply.headers.get('content-length')) })
  const room = allowance(limits.download)
  for await (const part of reply.body) {
    room.take(part.length)
    await line.sendBytes(part)
  }
  line.send({ type: 'done' })
  line.close()
})
