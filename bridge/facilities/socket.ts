import * as v from 'valibot'
import { permittedUrl } from '../addresses'
import { defineFacility } from '../facility'
import type { LineAddress, LineListener, Lines, Presence } from '../lines'
import { recordLine } from '../recording'

/** Few enough for a slow page to handle between two animation frames. */
const MOST_IN_A_PARCEL = 20

const Message = v.variant('type', [
  v.object({
    type: v.literal('connect'),
    url: v.string(),
    headers: v.record(v.string(), v.string()),
    phone: v.optional(v.string()),
  }),
  v.object({ type: v.literal('hold') }),
  v.object({ type: v.literal('send'), text: v.string() }),
  v.object({ type: v.literal('here'), isInFront: v.boolean() }),
])

/** One websocket with headers. Address and token come in the first message, where no log of addresses sees them. */
export const socket = defineFacility(Message, (channel) => {
  let address: LineAddress | undefined
  let line: ReturnType<Lines['join']> | undefined
  const questions: ((presence: Presence) => void)[] = []
  channel.ended.addEventListener('abort', () => {
    line?.leave()
    questions.forEach((answer) => answer(undefined))
  })

  // Each message on the channel costs the page a task, so those of a burst travel together.
  const waiting: string[] = []
  function passOn() {
    while (waiting.length > 1) channel.send({ type: 'messages', texts: waiting.splice(0, MOST_IN_A_PARCEL) })
    if (waiting.length === 1) channel.send({ type: 'message', text: waiting.pop() })
  }

  const page: LineListener = {
    onOpen: () => channel.send({ type: 'open' }),
    onText: (text) => waiting.push(text) === 1 && setImmediate(passOn),
    onClose() {
      passOn()
      channel.close()
    },
    ask() {
      passOn()
      channel.send({ type: 'ask' })
      return new Promise((resolve) => questions.push(resolve))
    },
  }

  return (message) => {
    if (message.type === 'send') line?.send(message.text)
    else if (message.type === 'here') questions.shift()?.(message.isInFront ? 'front' : 'away')
    else if (message.type === 'hold') {
      if (address?.phone) recordLine(channel.lines, address)
      passOn()
      channel.send({ type: 'held' })
    } else if (!address) {
      permittedUrl(message.url, 'ws', channel.settings)
      address = message
      line = channel.lines.join(address, page)
    }
  }
})
