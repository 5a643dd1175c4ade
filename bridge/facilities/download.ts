import * as v from 'valibot'
import { permittedUrl } from '../addresses'
import { tellDistrust } from '../distrust'
import { defineFacility } from '../facility'
import { allowance, limits } from '../limits'

/**
 * One file: `{ type: 'start', size }` (0 when unknown), its bytes, `{ type: 'done' }`; or else
 * `{ type: 'refused', status }`. Any other failure just closes the channel.
 */
export const download = defineFacility(v.object({ url: v.string() }), (channel) => async ({ url }) => {
  const target = permittedUrl(url, 'http', channel.settings)
  const reply = await fetch(target, {
    // Uncompressed, so that the announced size is that of the bytes.
    headers: { 'accept-encoding': 'identity' },
    redirect: 'error',
    signal: channel.ended,
  }).catch((error) => {
    tellDistrust(target, error)
    throw error
  })
  if (reply.status !== 200 || !reply.body) {
    channel.send({ type: 'refused', status: reply.status })
    return channel.close()
  }

  channel.send({ type: 'start', size: Number(reply.headers.get('content-length')) })
  const room = allowance(limits.download)
  for await (const part of reply.body) {
    room.take(part.length)
    await channel.sendBytes(part)
  }
  channel.send({ type: 'done' })
  channel.close()
})
