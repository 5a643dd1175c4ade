import { randomUUID } from 'node:crypto'
import * as v from 'valibot'
import { parseUrl } from '../addresses'
import { cameraHost } from '../cameras/request'
import { addViewing, relayPath } from '../cameras/viewings'
import { defineFacility } from '../facility'

/**
 * One camera. The answer is `{ path }`, where it plays as long as the channel is open, or `{}` when the bridge
 * may not fetch it. The address comes in a message, so that its password appears in no request.
 */
export const camera = defineFacility(v.object({ url: v.string() }), ({ send, ...channel }) => {
  let isAsked = false
  return async ({ url }) => {
    if (isAsked) throw new Error('One camera to a channel')
    isAsked = true
    const camera = parseUrl(url)
    if (!camera || !(await cameraHost(camera, channel))) return send({})

    const viewing = { ...channel, ticket: randomUUID(), camera }
    addViewing(viewing)
    send({ path: relayPath(viewing) })
  }
})
