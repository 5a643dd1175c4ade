import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { SocketListener } from '@/platform/socket'
import { endOfRinging, readSignal, signallingAddress } from '@/utils/calls/signals'
import { createSignallingSocket } from '@/utils/websocketUntil'

const lines = vi.hoisted(() => [] as (Required<SocketListener> & { sent: string[]; isClosed: boolean })[])
vi.mock('@/platform/console', () => ({ writeLog: () => {} }))
vi.mock('@/platform/socket', () => ({
  openSocket(_url: string, _headers: object, listener: Required<SocketListener>) {
    const line = { ...listener, sent: [] as string[], isClosed: false }
    lines.push(line)
    return { send: (text: string) => line.sent.push(text), close: () => (line.isClosed = true) }
  },
}))

beforeEach(() => void (vi.useFakeTimers(), (lines.length = 0)))
afterEach(() => void vi.useRealTimers())

const line = () => lines.at(-1)!
function connect() {
  const socket = createSignallingSocket(() => 'token', vi.fn())
  socket.init('ws://service')
  return socket
}

/** Lets so many attempts start, 3 s apart, and fail. */
function refuse(attempts: number) {
  for (let count = 0; count < attempts; count++) {
    vi.advanceTimersByTime(3000)
    line().onClose()
  }
}

test('frames wait for the first opening only, and the keepalive goes only while open', () => {
  const socket = connect()
  socket.send('one')
  socket.send('two')
  line().onOpen()
  vi.advanceTimersByTime(10_000)
  expect(line().sent).toEqual(['one', 'two', '"ping"', '"ping"'])

  line().onClose()
  socket.send('a door opened much too late')
  refuse(3)
  vi.advanceTimersByTime(3000)
  line().onOpen()
  vi.advanceTimersByTime(5000)
  expect(lines.slice(1).map(({ sent }) => sent)).toEqual([[], [], [], ['"ping"']])
})

test('a drop gets ten attempts, counted anew after each opening, and only the newest stays', () => {
  connect()
  line().onOpen()
  line().onClose()
  refuse(1)
  vi.advanceTimersByTime(3000)
  line().onOpen()
  line().onClose()
  refuse(9)
  vi.advanceTimersByTime(2999)
  expect(lines).toHaveLength(12)
  vi.advanceTimersByTime(1)
  expect(lines.filter(({ isClosed }) => !isClosed)).toHaveLength(1)
  line().onClose()
  vi.advanceTimersByTime(60_000)
  expect(lines).toHaveLength(13)
})

test('an attempt may take 15 s before the next takes its place', () => {
  const socket = connect()
  line().onOpen()
  line().onClose()
  vi.advanceTimersByTime(3000 + 14_999)
  expect(lines.map(({ isClosed }) => isClosed)).toEqual([true, false])
  vi.advanceTimersByTime(1 + 14_999)
  expect(lines.map(({ isClosed }) => isClosed)).toEqual([true, true, false])
  line().onOpen()
  socket.send('back')
  expect(line().sent).toEqual(['back'])
})

test('what must go now or never waits for no opening, and says whether it went', () => {
  const socket = connect()
  const went = [socket.sendNow('early')]
  line().onOpen()
  went.push(socket.sendNow('in time'))
  line().onClose()
  went.push(socket.sendNow('late'))
  expect([went, line().sent]).toEqual([[false, true, false], ['in time']])
})

test('neither a connection that never opened nor a closed socket is tried again', () => {
  const socket = connect()
  socket.send('lost')
  line().onClose()
  vi.advanceTimersByTime(60_000)
  socket.init('ws://service')
  line().onOpen()
  line().onClose()
  socket.completeClose()
  vi.advanceTimersByTime(60_000)
  expect(lines.map(({ sent }) => sent)).toEqual([[], []])
})

test.for([
  ['the opening', () => line().onOpen()],
  ['a failure', () => line().onClose()],
  ['the limit', () => vi.advanceTimersByTime(1)],
] as const)('the wait for a last frame ends with %s', async ([, happen]) => {
  const socket = connect()
  const done = vi.fn()
  socket.send('bye')
  void socket.whenSent(3000).then(done)
  await vi.advanceTimersByTimeAsync(2999)
  expect(done).not.toHaveBeenCalled()
  happen()
  await vi.advanceTimersByTimeAsync(0)
  expect(done).toHaveBeenCalled()
})

test('the id cannot change the address', () => {
  expect(signallingAddress('wss://a/new_wss', 'x&type=#')).toBe('wss://a/new_wss?id=x%26type%3D%23&type=app')
})

test.for([
  ['__wait_jion_room', { status: '0' }, '通话已被接听!'],
  ['__wait_jion_room', { status: 2 }, '通话已取消或已结束!'],
  ['__wait_jion_room', { status: 1 }, undefined],
  ['__wait_jion_room', null, undefined],
  ['__leave', null, '对方已挂断!'],
  ['__error', { msg: '忙' }, '忙'],
  ['__error', 7, '通话连接失败!'],
  ['__invite', { status: 0 }, undefined],
] as const)('while it rings, %s %j says %s', ([eventName, data, notice]) => {
  expect(endOfRinging(readSignal(JSON.stringify({ eventName, data }))!)).toBe(notice)
})
