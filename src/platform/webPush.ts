// Notifications while no page of the app runs, through the push service of the browser's maker. Loaded once the app
// stands, since no screen needs it.
import { openChannel } from './channel'
import { phoneId } from './socket'
import { storage } from './storage'

const ASKED_KEY = 'push-asked'

type Answer = { key: string } | { isDone: true }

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

/** Nothing where the browser offers no push service, or the user has said no. */
export async function openWebPush() {
  const isOffered = 'serviceWorker' in navigator && 'PushManager' in window && 'Notification' in window
  if (!isOffered || Notification.permission === 'denied') return undefined
  // Without an answer to the question, the browser would ask again and again.
  if (Notification.permission === 'default' && storage.get(ASKED_KEY)) return undefined

  const answer = await tellBridge({ type: 'key' })
  if (!answer || !('key' in answer)) return undefined
  const applicationServerKey = bytesOf(answer.key)
  // Before the question: an iPhone asks it only while the tap is fresh.
  await navigator.serviceWorker.register('/notifications.js')
  const { pushManager } = await navigator.serviceWorker.ready

  const kept = await pushManager.getSubscription()
  const isOurs = kept && isSame(kept.options.applicationServerKey, applicationServerKey)
  if (kept && !isOurs) await kept.unsubscribe()
  let subscription = isOurs ? kept : undefined
  let subscribing: Promise<void> | undefined

  const ask = async () =>
    void (subscription = await pushManager.subscribe({ userVisibleOnly: true, applicationServerKey }))

  /** Browsers ask the user only in answer to a tap. */
  function askAtNextTap() {
    return new Promise<void>((resolve) => {
      function handleTap() {
        storage.set(ASKED_KEY, true)
        ask().then(resolve, () => {})
      }
      document.addEventListener('click', handleTap, { capture: true, once: true })
    })
  }

  return {
    get isSubscribed() {
      return subscription !== undefined
    },

    /** Settles when the phone is subscribed, and never if the user says no. */
    subscribe: () =>
      (subscribing ??= Notification.permission === 'granted' ? ask().catch(askAtNextTap) : askAtNextTap()),

    /** Says what the bridge is to listen to from now on, if anything. Returns whether it has heard. */
    async tell(listening: Listening | undefined) {
      const phone = phoneId()
      const watch = listening && { ...listening, phone, subscription: subscription?.toJSON() }
      return Boolean(await tellBridge(watch ? { type: 'listen', watch } : { type: 'forget', phone }))
    },
  }
}
