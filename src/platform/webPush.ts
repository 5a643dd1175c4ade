// Notifications while no page of the app runs, through the push service of the browser's maker. Loaded once the app
// stands, since no screen needs it.
import { openChannel } from './channel'
import { registration, workers } from './push'
import { phoneId } from './socket'
import { storage } from './storage'
import { isAppInFront } from './system'

const ASKED_KEY = 'push-asked'

interface Answer {
  key?: string
  /** False when the push service no longer knows the subscription. */
  isDone?: boolean
}

/** One question to the bridge. Nothing comes back when it is away. */
function tellBridge(message: object) {
  return new Promise<Answer | undefined>((resolve) => {
    const channel = openChannel<Answer>('notices', {
      onMessage(answer) {
        channel.close()
        resolve(answer)
      },
      onClose: () => resolve(undefined),
    })
    channel.send(message)
  })
}

const bytesOf = (base64url: string) =>
  Uint8Array.from(atob(base64url.replaceAll('-', '+').replaceAll('_', '/')), (letter) => letter.charCodeAt(0))

const isSame = (one: ArrayBuffer | null, other: Uint8Array) =>
  one !== null && String(new Uint8Array(one)) === String(other)

/** What the bridge is to listen to. */
export interface Listening {
  live: { url: string; headers: Record<string, string> }
  push?: { url: string; headers: Record<string, string> }
  cid: string
  silenced: string[]
}

const isOffered = 'serviceWorker' in navigator && 'PushManager' in window && 'Notification' in window

/** A question that was left without an answer counts as a "no", too: the browser would ask again and again. */
const isRefused = () =>
  Notification.permission === 'denied' ||
  (Notification.permission === 'default' && Boolean(storage.get(ASKED_KEY)))

/** Browsers ask the user only in answer to a tap. */
const askAtNextTap = (ask: () => Promise<unknown>) =>
  new Promise<unknown>((resolve) => {
    function handleTap() {
      storage.set(ASKED_KEY, true)
      resolve(ask())
    }
    document.addEventListener('click', handleTap, { capture: true, once: true })
  })

/**
 * Subscribes the phone, or renews what has lapsed. Rejects when that can't be done now, and does nothing where the
 * browser has no push service or the user has said no.
 */
export async function subscribe() {
  if (!isOffered || isRefused()) return
  const { key } = (await tellBridge({ type: 'key' })) ?? {}
  if (!key) return
  const applicationServerKey = bytesOf(key)
  // Before the question: an iPhone asks it only while the tap is fresh.
  await navigator.serviceWorker.register('/notifications.js')
  const { pushManager } = await navigator.serviceWorker.ready

  const kept = await pushManager.getSubscription()
  if (kept && isSame(kept.options.applicationServerKey, applicationServerKey)) return
  await kept?.unsubscribe()
  const ask = () => pushManager.subscribe({ userVisibleOnly: true, applicationServerKey })
  await (Notification.permission === 'granted' ? ask() : askAtNextTap(ask))
}

/** Calls `handler` each time a notification has just been shown. */
export const onNotification = (handler: () => void) =>
  workers?.addEventListener('message', ({ data }) => void (data === 'shown' && handler()))

const keptSubscription = async () => (await registration())?.pushManager.getSubscription().catch(() => null)

/** Says what the bridge is to listen to from now on, if anything. Returns whether it knows all that it must. */
export async function tellListening(listening: Listening | undefined) {
  const subscription = await keptSubscription()
  // A phone that has ended it by itself must still be forgotten.
  if (!subscription && (listening || !(await registration()))) return true
  const phone = phoneId()
  const identity = { phone, subscription: subscription?.toJSON(), address: location.origin }
  const watch = listening && { ...listening, ...identity }
  const message = watch ? { type: 'listen', watch, isInFront: isAppInFront.value } : { type: 'forget', phone }
  const { isDone } = (await tellBridge(message)) ?? {}
  if (isDone === false) await subscription?.unsubscribe().catch(() => {})
  return isDone === true
}

/** For a phone out of the bridge's reach: the push service refuses the next message, and the bridge gives up. */
export const unsubscribe = async () => void (await (await keptSubscription())?.unsubscribe())
