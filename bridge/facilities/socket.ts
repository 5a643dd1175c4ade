import * as v from 'valibot'
import { WebSocket } from 'ws'
import { permittedUrl } from '../addresses'
import { defineFacility } from '../facility'
import { limits } from '../limits'
import { outbox } from '../outbox'

const CONNECT_TIME_OUT = 60_000
const KEEP_ALIVE_AFTER = 15_000
/** Few enough for a slow page to take them between two pictures. */
const MOST_IN_A_PARCEL = 20

const Message = v.variant('type', [
  v.object({ type: v.literal('connect'), url: v.string(), headers: v.record(v.string(), v.string()) }),
  v.object({ type: v.literal('send'), text: v.string() }),
])

/** One websocket with headers. Address and token come in the first message, where no log of addresses sees them. */
export const socket = defineFacility(Message, (line) => {
  let server: WebSocket | undefined
  let post: ((text: string) => void) | undefined
  line.ended.addEventListener('abort', () => server?.close())

  // Each message on the line costs the page a task, so those of a burst travel together.
  const waiting: string[] = []
  function passOn() {
    while (waiting.length > 1) line.send({ type: 'messages', texts: waiting.splice(0, MOST_IN_A_PARCEL) })
    if (waiting.length === 1) line.send({ type: 'message', text: waiting.pop() })
  }
  function end() {
    passOn()
    line.close()
  }

  function connect(url: string, headers: Record<string, string>) {
    const target = permittedUrl(url, 'ws', line.settings)
    const socket = new WebSocket(target, {
      headers,
      handshakeTimeout: CONNECT_TIME_OUT,
      maxPayload: limits.frame,
    })
    post = outbox(socket)
    return (
      socket
        // The app sends nothing on the live socket, so only the system can notice that it died.
        .on('upgrade', (reply) => reply.socket.setKeepAlive(true, KEEP_ALIVE_AFTER))
        .on('open', () => line.send({ type: 'open' }))
        .on('message', (data) => waiting.push(String(data)) === 1 && setImmediate(passOn))
        .on('error', end)
        .on('close', end)
    )
  }

  return (message) => {
    if (message.type === 'connect') server ??= connect(message.url, message.headers)
    else post?.(message.text)
  }
})
