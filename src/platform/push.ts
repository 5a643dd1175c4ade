import { settings } from '@/settings'
import { readJson } from './json'
import { randomBytes } from './random'
import { createRetryingSocket } from './retryingSocket'
import { storage } from './storage'

export interface PushNotice {
  payload?: unknown
}

type PushHandler = (notice: PushNotice) => void

const CLIENT_ID_KEY = 'push-client-id'

const handlers = { click: new Set<PushHandler>(), receive: new Set<PushHandler>() }
let isListening = false

function clientId() {
  const kept = storage.get(CLIENT_ID_KEY)
  if (typeof kept === 'string' && kept !== '') return kept

  const bytes = randomBytes(16)
  const id = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
  storage.set(CLIENT_ID_KEY, id)
  return id
}

function deliver(text: string) {
  let message: { type?: unknown; payload?: unknown } | null
  try {
    message = readJson(text)
  } catch {
    return
  }
  if (message?.type !== 'click' && message?.type !== 'receive') return
  for (const handler of handlers[message.type]) handler({ payload: message.payload })
}

function listen() {
  const socket = createRetryingSocket({
    address: () => `${settings.pushUrl}?cid=${encodeURIComponent(clientId())}`,
    onMessage: deliver,
    onClose: () => socket.retry(),
  })
  socket.connect()
  socket.retry()
}

function subscribe(type: keyof typeof handlers, handler: PushHandler) {
  handlers[type].add(handler)
  if (isListening || settings.pushUrl === '') return
  isListening = true
  listen()
}

export const push = {
  /** The text "null" while the id is unknown; a browser makes its own and so always knows it. */
  getClientId: async () => clientId(),

  onClick: (handler: PushHandler) => subscribe('click', handler),

  onReceive: (handler: PushHandler) => subscribe('receive', handler),

  setBadge(count: number) {
    // Only an installed page has an icon to carry the badge; elsewhere the browser refuses.
    navigator.setAppBadge?.(count).catch(() => {})
  },

  /** Empties the notification area. A browser hands every notice straight to the page, so it is always empty. */
  clear() {},
}
