import * as v from 'valibot'
import { defineFacility } from '../facility'
import { Watch } from '../notices/subscriber'

const Message = v.variant('type', [
  v.object({ type: v.literal('key') }),
  v.object({ type: v.literal('listen'), watch: Watch, isInFront: v.optional(v.boolean()) }),
  v.object({ type: v.literal('forget'), phone: v.string() }),
])

/** Notifications for this phone while its page can't listen: each message is answered once it holds. */
export const notices = defineFacility(Message, ({ notices, send }) => (message) => {
  if (message.type === 'key') return send({ key: notices.publicKey })
  if (message.type === 'listen') return send({ isDone: notices.listenFor(message.watch, message.isInFront) })
  notices.forget(message.phone)
  send({ isDone: true })
})
