// What somebody on the same network can do to the bridge without being paired.
import { fork, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { connect as connectHttp2 } from 'node:http2'
import { get } from 'node:https'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { connect as connectTls } from 'node:tls'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { limits } from '../../../bridge/limits'
import { householdWith } from './householdKit'

vi.setConfig({ testTimeout: 60_000, hookTimeout: 60_000 })

/** So little that a few dozen careless connections fill it. */
const SMALL_HEAP = '--max-old-space-size=64'
const PATIENCE = 10_000

const folder = mkdtempSync(join(tmpdir(), 'strangers-'))
let bridge: ChildProcess
let address: URL

// One for all floods: it takes longer to start than to withstand them.
beforeAll(async () => {
  bridge = fork(join(import.meta.dirname, 'smallBridge.ts'), [folder], {
    execArgv: ['--import', 'tsx', SMALL_HEAP],
    // The last words of a full heap are long.
    stdio: 'ignore',
  })
  address = new URL((await once(bridge, 'message'))[0])
})

afterAll(() => {
  bridge.kill()
  rmSync(folder, { recursive: true })
})

interface Connection {
  on(event: 'error' | 'close', listener: () => void): Connection
  destroy(): unknown
}

/** Opens them all at once, and one more for each that was cut. Returns how many are open. */
function crowd(size: number, most: number, open: () => Connection) {
  const connections = new Set<Connection>()
  let opened = 0
  function add() {
    if (opened++ >= most) return
    const connection = open()
    connections.add(connection)
    connection.on('error', () => {}).on('close', () => connections.delete(connection) && add())
  }
  for (let count = 0; count < size; count++) add()
  onTestFinished(() => {
    opened = Infinity
    connections.forEach((connection) => connection.destroy())
  })
  return () => connections.size
}

const secure = { rejectUnauthorized: false }

function askOverHttp2({ origin }: URL, headers = {}, most = 4000) {
  const session = connectHttp2(origin, { ...secure, settings: { initialWindowSize: 0 } })
  function ask(asked: number) {
    if (session.destroyed || asked >= most) return
    for (let count = 0; count < 20; count++) session.request(headers).on('error', () => {})
    setImmediate(ask, asked + 20)
  }
  return session.on('connect', () => ask(0))
}

function askOverHttp1({ hostname, port }: URL) {
  const socket = connectTls({ host: hostname, port: Number(port), ...secure })
  return socket.on('secureConnect', () => socket.pause().write('GET / HTTP/1.1\r\n\r\n'.repeat(4000)))
}

test.each<[string, number, (address: URL) => Connection]>([
  ['takes no answer', 10, (address) => askOverHttp2(address)],
  ['waits for no answer', 40, askOverHttp1],
  ['sends endless cookies', 5, (address) => askOverHttp2(address, { cookie: ';'.repeat(60_000) }, 20)],
])('a phone is served while a stranger asks without end and %s', async (_, size, open) => {
  async function ask(path: string, cookie = '') {
    const request = get(new URL(path, address), {
      ...secure,
      agent: false,
      headers: { cookie },
      signal: AbortSignal.timeout(PATIENCE),
    })
    const [reply] = await once(request, 'response')
    reply.resume()
    return reply
  }
  const cookie = (await ask(address.href)).headers['set-cookie'][0].split(';')[0]

  crowd(size, 2 * size, () => open(address))
  for (let count = 0; count < 10; count++) {
    expect((await ask('/', cookie)).statusCode).toBe(200)
    await sleep(100)
  }
  expect(bridge.exitCode ?? bridge.signalCode).toBeNull()
})

/** A bridge that has room for ten strangers, or lets as many in at once. */
async function smallDoor(limit: 'strangers' | 'newcomers' = 'strangers') {
  const usual = limits[limit]
  limits[limit] = 10
  onTestFinished(() => void (limits[limit] = usual))
  const household = await householdWith()
  const cookie = await household.pair()
  const { origin, visit, opensChannel } = household
  return {
    address: new URL(origin),
    async expectPhonesGetIn() {
      expect((await visit('/', { cookie })).status).toBe(200)
      expect(await opensChannel({ cookie, origin })).toBe(true)
    },
    cookie,
  }
}

const knock = ({ hostname, port }: URL, localAddress?: string) =>
  connect({ host: hostname, port: Number(port), localAddress })

function dawdle({ hostname, port }: URL) {
  const socket = connectTls({ host: hostname, port: Number(port), ...secure })
  return socket.on('secureConnect', () => socket.write('GET /bridge/http HTTP/1.1\r\nUpgrade: websocket\r\n'))
}

test.each<[string, (address: URL) => Connection]>([
  ['say nothing', knock],
  ['never finish their headers', dawdle],
  ['ask for nothing over HTTP/2', (address) => connectHttp2(address.origin, secure)],
])('strangers who %s make room for others', async (_, open) => {
  const { address, expectPhonesGetIn } = await smallDoor()
  const countOpen = crowd(30, 30, () => open(address))
  await expect.poll(countOpen, { timeout: PATIENCE }).toBe(10)
  await expectPhonesGetIn()
})

test.runIf(process.platform === 'linux')(
  'a flood cuts no paired phone, nor one at another address that is about to pair',
  async () => {
    const { address, cookie } = await smallDoor()
    const session = connectHttp2(address.origin, secure)
    const ask = async () => (await once(session.request({ cookie }).resume(), 'response'))[0][':status']
    expect(await ask()).toBe(200)
    const { origin, host } = address
    const channel = new WebSocket(`wss://${host}/bridge/http`, { headers: { cookie, origin }, ...secure })
    await once(channel, 'open')
    const newcomer = knock(address)
    onTestFinished(() => [session, newcomer].forEach((connection) => void connection.destroy()))

    const countOpen = crowd(30, 30, () => knock(address, '127.0.0.2'))
    await expect.poll(countOpen, { timeout: PATIENCE }).toBe(9)
    expect(await ask()).toBe(200)
    expect([channel.readyState, newcomer.destroyed]).toEqual([WebSocket.OPEN, false])
  },
)

test('whoever knocks too often gets no handshake until a second has passed', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  const { address, expectPhonesGetIn } = await smallDoor('newcomers')
  vi.advanceTimersByTime(1000)
  const { hostname: host, port } = address
  const visits = Array.from({ length: 30 }, async () => {
    const socket = connectTls({ host, port: Number(port), ...secure })
    onTestFinished(() => void socket.destroy())
    return once(socket, 'secureConnect').then(
      () => 'in',
      () => 'out',
    )
  })
  expect((await Promise.all(visits)).filter((outcome) => outcome === 'in')).toHaveLength(10)
  vi.advanceTimersByTime(1000)
  await expectPhonesGetIn()
})

function upload({ hostname, port }: URL) {
  const socket = connectTls({ host: hostname, port: Number(port), ...secure })
  const pour = (left: number) =>
    socket.write(`ffff\r\n${'a'.repeat(0xffff)}\r\n`, (error) => error || left === 0 || pour(left - 1))
  socket.write('POST / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n')
  pour(100)
  return socket
}

test.each<[string, (address: URL) => Connection]>([
  ['uploads without end', upload],
  ['sends large cookies', (address) => askOverHttp2(address, { cookie: 'a'.repeat(30_000) }, 20)],
])('a stranger who %s is cut', async (_, open) => {
  const connection = open((await smallDoor()).address)
  await new Promise<void>((resolve) => connection.on('error', () => {}).on('close', resolve))
})
