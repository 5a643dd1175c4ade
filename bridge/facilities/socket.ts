import * as v from 'valibot'
import { WebSocket } from 'ws'
import { permittedUrl } from '../addresses'
import { tellDistrust } from '../distrust'
import { defineFacility } from '../facility'
import { holdSocket, takeHeldSocket } from '../heldSockets'
import { keepAlive } from '../keepAlive'
import { limits } from '../limits'
import { outbox } from '../outbox'

const CONNECT_TIME_OUT = 60_000
/** Few enough for a slow page to handle between two animation frames. */
const MOST_IN_A_PARCEL = 20

const Connect = v.object({
  type: v.literal('connect'),
  url: v.string(),
  headers: v.record(v.string(), v.string()),
  /** Takes over the socket that was held under this ticket, with the same address and headers. */
  ticket: v.optional(v.string()),
})
const Message = v.variant('type', [
  Connect,
  v.object({ type: v.literal('hold'), ticket: v.string() }),
  v.object({ type: v.literal('send'), text: v.string() }),
])

/** One websocket with headers. Address and token come in the first message, where no log of addresses sees them. */
export const socket = defineFacility(Message, (channel) => {
  let server: WebSocket | undefined
  let post: ((text: string) => void) | undefined
  let keyOf: ((ticket: string) => string) | undefined
  let isHeld = false
  const letGo = () => channel.ended.aborted && !isHeld && server?.close()
  channel.ended.addEventListener('abort', letGo)

  // Each message on the channel costs the page a task, so those of a burst travel together.
  const waiting: string[] = []
  function passOn() {
    while (waiting.length > 1) channel.send({ type: 'messages', texts: waiting.splice(0, MOST_IN_A_PARCEL) })
    if (waiting.length === 1) channel.send({ type: 'message', text: waiting.pop() })
  }
  function end() {
    passOn()
    channel.close()
  }

  function listenTo(socket: WebSocket) {
    server = socket
    post = outbox(socket)
    socket
      .on('message', (data) => waiting.push(String(data)) === 1 && setImmediate(passOn))
      .on('error', end)
      .on('close', end)
  }

  function connect({ url, headers, ticket }: v.InferOutput<typeof Connect>) {
    const target = permittedUrl(url, 'ws', channel.settings)
    keyOf = (ticket) => JSON.stringify([ticket, url, headers])

    const held = ticket ? takeHeldSocket(keyOf(ticket)) : undefined
    if (held) {
      held.socket.removeAllListeners('message')
      channel.send({ type: 'open' })
      for (const text of held.texts) waiting.push(text)
      passOn()
      return held.socket.readyState === WebSocket.OPEN ? listenTo(held.socket) : end()
    }

    const socket = new WebSocket(target, {
      headers,
      handshakeTimeout: CONNECT_TIME_OUT,
      maxPayload: limits.frame,
    })
    socket.on('open', () => {
      keepAlive(socket)
      channel.send({ type: 'open' })
    })
    socket.on('error', (error) => tellDistrust(target, error))
    listenTo(socket)
  }

  function hold(ticket: string) {
    if (keyOf && server?.readyState === WebSocket.OPEN) {
      isHeld = true
      holdSocket(keyOf(ticket), server, () => {
        isHeld = false
        letGo()
      })
    }
    passOn()
    channel.send({ type: 'held' })
  }

  return (message) => {
    if (message.type === 'send') post?.(message.text)
    else if (message.type === 'hold') hold(message.ticket)
    else if (!keyOf) connect(message)
  }
})
