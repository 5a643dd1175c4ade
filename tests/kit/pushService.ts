import { createDecipheriv, createECDH, hkdfSync, randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { buffer } from 'node:stream/consumers'
import type { CDPSession, Page } from 'playwright-core'

interface Reception {
  headers: Record<string, unknown>
  notice: Record<string, unknown>
}

/** Opens a message as a browser does: salt, record size and the sender's key, then what is sealed for the phone. */
function open(message: Buffer, phone: ReturnType<typeof createECDH>, auth: Buffer) {
  const salt = message.subarray(0, 16)
  const keyEnd = 21 + message[20]!
  const senderKey = message.subarray(21, keyEnd)
  const info = Buffer.concat([Buffer.from('WebPush: info\0'), phone.getPublicKey(), senderKey])
  const secret = Buffer.from(hkdfSync('sha256', phone.computeSecret(senderKey), auth, info, 32))
  const derive = (purpose: string, length: number) =>
    Buffer.from(hkdfSync('sha256', secret, salt, `Content-Encoding: ${purpose}\0`, length))
  const decipher = createDecipheriv('aes-128-gcm', derive('aes128gcm', 16), derive('nonce', 12))
  decipher.setAuthTag(message.subarray(-16))
  const text = Buffer.concat([decipher.update(message.subarray(keyEnd, -16)), decipher.final()])
  return String(text.subarray(0, text.lastIndexOf(2)))
}

/**
 * The push service of a browser's maker, which can't be reached from a test. The page subscribes here, and what the
 * bridge sends wakes the page's real worker.
 */
export async function startPushService() {
  const phone = createECDH('prime256v1')
  phone.generateKeys()
  const auth = randomBytes(16)
  const received: Reception[] = []
  let status = 201
  let wake: ((text: string) => Promise<unknown>) | undefined

  const server = createServer(async (request, response) => {
    const text = open(await buffer(request), phone, auth)
    received.push({ headers: request.headers, notice: JSON.parse(text) })
    response.writeHead(status).end()
    if (status === 201) await wake?.(text)
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const endpoint = `http://127.0.0.1:${(server.address() as AddressInfo).port}/phone`
  const keys = { p256dh: phone.getPublicKey('base64url'), auth: auth.toString('base64url') }

  return {
    server,
    received,
    subscription: { endpoint, keys },
    /** From now on it answers with this status, such as 410 for a subscription that has ended. */
    answerWith: (other: number) => void (status = other),

    /** Lets the page subscribe, once a user who is asked says yes. Call it before the app is loaded. */
    async serve(page: Page) {
      const context = page.context()
      // Any other state would refuse all that the window wasn't granted.
      await context.clearPermissions()
      await page.exposeFunction('sayYes', () => context.grantPermissions(['notifications']))
      await page.addInitScript(
        ([endpoint, keys]) => {
          const { sayYes } = window as unknown as { sayYes(): Promise<void> }
          function kept() {
            const { key, id } = JSON.parse(sessionStorage.subscribed)
            return {
              options: { applicationServerKey: Uint8Array.from(key).buffer },
              toJSON: () => ({ endpoint: `${endpoint}/${id}`, keys }),
              unsubscribe: async () => delete sessionStorage.subscribed,
            } as unknown as PushSubscription
          }
          PushManager.prototype.subscribe = async (options) => {
            if (sessionStorage.isPushAway) throw new Error('No push service')
            const mayAsk = Notification.permission === 'granted' || navigator.userActivation.isActive
            if (!mayAsk) throw new Error('No tap')
            await sayYes()
            const key = [...(options!.applicationServerKey as Uint8Array)]
            sessionStorage.subscribed = JSON.stringify({ key, id: crypto.randomUUID() })
            return kept()
          }
          PushManager.prototype.getSubscription = async () => (sessionStorage.subscribed ? kept() : null)
        },
        [endpoint, keys] as const,
      )

      const devTools: CDPSession = await context.newCDPSession(await context.newPage())
      const workers = new Map<string, string>()
      devTools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) => {
        for (const { registrationId, scopeURL } of registrations) workers.set(registrationId, scopeURL)
      })
      await devTools.send('ServiceWorker.enable')
      wake = async (data) => {
        const [registrationId, scope] = [...workers].at(-1)!
        await devTools.send('ServiceWorker.deliverPushMessage', {
          origin: new URL(scope).origin,
          registrationId,
          data,
        })
      }
    },

    close: () => server.close(),
  }
}
