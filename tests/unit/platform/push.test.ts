import { expect, onTestFinished, test, vi } from 'vitest'
import { push } from '@/platform/push'
import type { SocketListener } from '@/platform/socket'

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
  vi.advanceTimersByTime(60_000)
  lines[2]!.onMessage('{"type":"receive","payload":"ring"}')
  expect(lines.map(({ isClosed }) => isClosed)).toEqual([true, true, false])
  expect(heard.mock.calls).toEqual([[{ payload: 'ring' }]])
})
