import { settings } from '@/settings'
import { readJson } from './json'
import { randomId } from './random'
import { createRetryingSocket } from './retryingSocket'
import { storage } from './storage'

export interface PushNotice {
  payload?: unknown
}

type PushHandler = (notice: PushNotice) => void

const CLIENT_ID_KEY = 'push-client-id'
/** The worker answers at once, unless the phone is busy. */
const LONGEST_WAIT = 1000

const handlers = { click: new Set<PushHandler>(), receive: new Set<PushHandler>() }
let isListening = false

function clientId() {
  const kept = storage.get(CLIENT_ID_KEY)
  if (typeof kept === 'string' && kept !== '') return kept
  const id = randomId()
  storage.set(CLIENT_ID_KEY, id)
  return id
}

/** The socket that brings notifications, where there is one. */
export const pushAddress = () =>
  settings.pushUrl && `${settings.pushUrl}?cid=${encodeURIComponent(clientId())}`

function deliver(message: { type?: unknown; payload?: unknown } | null) {
  if (message?.type !== 'click' && message?.type !== 'receive') return
  for (const handler of handlers[message.type]) handler({ payload: message.payload })
}

function deliverText(text: string) {
  try {
    deliver(readJson(text))
  } catch {
    // No notification.
  }
}

export const workers = globalThis.navigator?.serviceWorker as ServiceWorkerContainer | undefined

/** Of the worker that shows notifications while no page can: see public/notifications.js. */
export const registration = async () => workers?.getRegistration().catch(() => undefined)

/** Takes the notification whose tap has started the app, or has brought this window to the front. */
async function takeTapped() {
  const worker = (await registration())?.active
  if (!worker) return
  const { port1, port2 } = new MessageChannel()
  await new Promise<void>((resolve) => {
    port1.onmessage = ({ data: payload }) => {
      if (payload) deliver({ type: 'click', payload })
      resolve()
    }
    worker.postMessage('tapped?', [port2])
    setTimeout(resolve, LONGEST_WAIT)
  })
}

async function listen() {
  workers?.addEventListener('message', ({ data }) => void (data === 'tapped' && takeTapped()))
  // First, so that a ring which the user has tapped isn't shown as one that just comes in.
  await takeTapped()
  if (settings.pushUrl === '') return
  const socket = createRetryingSocket({
    address: pushAddress,
    isKept: true,
    onMessage: deliverText,
    onClose: () => socket.retry(),
  })
  socket.connect()
  socket.retry()
}

function subscribe(type: keyof typeof handlers, handler: PushHandler) {
  handlers[type].add(handler)
  if (isListening) return
  isListening = true
  void Promise.resolve().then(listen)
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

  /** Empties the notification area of what this app has put there. */
  async clear() {
    const shown = await (await registration())?.getNotifications()
    shown?.forEach((notification) => notification.close())
  },
}
