/*
 * Checks when permission for web push is asked for: not before a tap on the page, and not again
 * after the user has refused or left the question open. The fake subscribe fails in both cases,
 * and the handlers caught by the fake document let the test tap at will.
 */
import { expect, onTestFinished, test, vi } from 'vitest'

const stored = vi.hoisted(() => new Map<string, unknown>())

vi.mock('@/platform/channel', () => ({
  openChannel: (_facility: string, { onMessage }: { onMessage(answer: object): void }) => ({
    // The answer waits for a microtask, so that openChannel has returned before its listener is
    // called.
    send: () => queueMicrotask(() => onMessage({ key: 'AAAA' })),
    close() {},
  }),
}))
vi.mock('@/platform/push', () => ({}))
vi.mock('@/platform/socket', () => ({}))
vi.mock('@/platform/storage', () => ({ storage: stored }))
vi.mock('@/platform/system', () => ({}))

test.each(['default', 'denied'])('a user who leaves it at "%s" is asked once', async (answer) => {
  stored.clear()
  const Notification = { permission: 'default' }
  const ask = vi.fn(async () => {
    Notification.permission = answer
    throw new Error('Not allowed')
  })
  const pushManager = { getSubscription: async () => null, subscribe: ask }
  const taps: (() => void)[] = []
  vi.stubGlobal('Notification', Notification)
  vi.stubGlobal('window', { Notification, PushManager: {} })
  vi.stubGlobal('navigator', { serviceWorker: { register: async () => {}, ready: { pushManager } } })
  vi.stubGlobal('document', { addEventListener: (_name: string, handler: () => void) => taps.push(handler) })
  onTestFinished(() => void vi.unstubAllGlobals())
  vi.resetModules()
  const { subscribe } = await import('@/platform/webPush')

  const first = subscribe()
  await vi.waitUntil(() => taps.length > 0)
  expect(ask).not.toHaveBeenCalled()
  taps[0]!()
  await expect(first).rejects.toThrow('Not allowed')
  // With "default" the permission looks as if nobody had been asked, so it cannot be what prevents
  // a second question.
  await subscribe()
  expect([taps.length, ask.mock.calls.length]).toEqual([1, 1])
})
