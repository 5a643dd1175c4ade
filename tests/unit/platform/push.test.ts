/*
 * Checks the push connection on two sides: the timeout and reconnect of the socket, and the
 * service worker's answer about a tapped notification. The mocked openSocket records each line
 * with its listener, so a test can play the server and see which lines were closed.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { push } from '@/platform/push'
import type { SocketListener } from '@/platform/socket'

/**
 * vi.mock factories are hoisted above the imports, so the list they share with the tests is
 * hoisted as well.
 */
const lines = vi.hoisted(() => [] as (Required<SocketListener> & { isClosed: boolean })[])

vi.mock('@/settings', () => ({ settings: { pushUrl: 'ws://127.0.0.1/push' } }))
vi.mock('@/platform/socket', () => ({
  openSocket(_url: string, _headers: object, listener: Required<SocketListener>) {
    const line = { ...listener, isClosed: false }
    lines.push(line)
    return { close: () => (line.isClosed = true) }
  },
}))

test('the push socket gives up a hanging attempt after 15 s, and is back 3 s after a drop', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const heard = vi.fn()
  push.onReceive(heard)
  await vi.advanceTimersByTimeAsync(0)
  vi.advanceTimersByTime(14_999)
  expect(lines).toHaveLength(1)
  vi.advanceTimersByTime(1)
  lines[1]!.onOpen()
  lines[1]!.onClose()
  vi.advanceTimersByTime(3000)
  lines[2]!.onOpen()
  // An open line must outlive the 15 s limit, which holds only for attempts.
  vi.advanceTimersByTime(60_000)
  lines[2]!.onMessage('{"type":"receive","payload":"ring"}')
  expect(lines.map(({ isClosed }) => isClosed)).toEqual([true, true, false])
  expect(heard.mock.calls).toEqual([[{ payload: 'ring' }]])
})

test('a tapped notification reaches the app also when the worker is slow to hand it over', async () => {
  // Only setTimeout is faked, so the message port still delivers by itself.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const postMessage = vi.fn<(question: string, ports: [MessagePort]) => void>()
  const serviceWorker = {
    addEventListener: () => {},
    getRegistration: async () => ({ active: { postMessage } }),
  }
  vi.stubGlobal('navigator', { serviceWorker })
  onTestFinished(() => void vi.unstubAllGlobals())
  vi.resetModules()
  const { push } = await import('@/platform/push')
  const tapped = new Promise((resolve) => push.onClick(resolve))
  await vi.waitUntil(() => postMessage.mock.lastCall)
  await vi.advanceTimersByTimeAsync(2000)
  const [, [port]] = postMessage.mock.lastCall!
  port.postMessage('alarm')
  expect(await tapped).toEqual({ payload: 'alarm' })
  // An open port would keep the Node process alive.
  port.close()
})
