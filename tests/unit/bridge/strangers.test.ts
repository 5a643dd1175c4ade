// What somebody on the same network can do to the bridge without being paired.
import { fork, type ChildProcess } from 'node:child_process'
import { createCipheriv, createHmac } from 'node:crypto'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { Agent, get } from 'node:https'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { setTimeout as sleep } from 'node:timers/promises'
import { connect as connectTls, type ConnectionOptions } from 'node:tls'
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

const knock = ({ hostname, port }: URL, localAddress?: string) =>
  connect({ host: hostname, port: Number(port), localAddress })

const secure = { rejectUnauthorized: false }

const shakeHands = ({ hostname, port }: URL, options: ConnectionOptions = {}) =>
  connectTls({ host: hostname, port: Number(port), ...secure, ...options })

/** Sends it as one packet, and takes no answer. */
function say(address: URL, packet: string | Buffer) {
  const socket = shakeHands(address)
  return socket.on('secureConnect', () => socket.pause().write(packet))
}

/** Sends it as one packet, and resets the connection at once. */
function sayAndReset(address: URL, packet: string) {
  const connection = knock(address)
  const socket = connectTls({ socket: connection, ...secure }).on('error', () => {})
  socket.on('secureConnect', () => {
    socket.write(packet)
    connection.resetAndDestroy()
  })
  return connection
}

/** Of TLS 1.3, with SHA-256. */
function expand(secret: Buffer, purpose: string, length: number) {
  const label = `tls13 ${purpose}`
  const info = Buffer.from(`\0${String.fromCharCode(length, label.length)}${label}\0\x01`)
  return createHmac('sha256', secret).update(info).digest().subarray(0, length)
}

/** So many messages that only agree on a new key, each under the key of the one before. */
function keyChanges(count: number, first: Buffer) {
  const header = Buffer.from([23, 3, 3, 0, 22])
  let secret = first
  return Array.from({ length: count }, () => {
    const cipher = createCipheriv('aes-128-gcm', expand(secret, 'key', 16), expand(secret, 'iv', 12))
    const message = cipher.setAAD(header).update(Buffer.from([24, 0, 0, 1, 1, 22]))
    secret = expand(secret, 'traffic upd', 32)
    return Buffer.concat([header, message, cipher.final(), cipher.getAuthTag()])
  })
}

/** Past Node's own encryption, which has no call for it. */
function changeKeys(address: URL) {
  const connection = knock(address)
  const socket = connectTls({ socket: connection, ciphers: 'TLS_AES_128_GCM_SHA256', ...secure })
  let changes: Buffer[] = []
  socket
    .on('error', () => {})
    .on('keylog', (line: Buffer) => {
      const secret = /^CLIENT_TRAFFIC_SECRET_0 \w+ (\w+)/.exec(String(line))?.[1]
      if (secret) changes = keyChanges(3000, Buffer.from(secret, 'hex'))
    })
  // By then the handshake is over at both ends.
  socket.once('session', () => connection.write(Buffer.concat(changes)))
  return connection
}

/** A frame of HTTP/2. */
function frame(type: number, flags: number, stream: number, content = Buffer.alloc(0)) {
  const head = Buffer.from([0, 0, content.length, type, flags, 0, 0, 0, stream])
  return Buffer.concat([head, content])
}
const headers = (fields: Record<string, string>) =>
  Buffer.concat(
    Object.entries(fields).map(([name, value]) =>
      Buffer.from(`\0${String.fromCharCode(name.length)}${name}${String.fromCharCode(value.length)}${value}`),
    ),
  )
const [HEADERS, RESET, SETTINGS, GOAWAY] = [1, 3, 4, 7]
const [UNFINISHED, WHOLE] = [4, 5]
const PREFACE = Buffer.concat([Buffer.from('PRI * HTTP/2.0\r\n\r\nSM\r\n\r\n'), frame(SETTINGS, 0, 0)])
const visit = { ':method': 'GET', ':scheme': 'https', ':authority': 'x', ':path': '/' }
const upload = frame(HEADERS, UNFINISHED, 1, headers({ ...visit, ':method': 'POST' }))

const GET = 'GET / HTTP/1.1\r\n\r\n'
const POST = 'POST / HTTP/1.1\r\nHost: x\r\nContent-Length: 9\r\n\r\n'
/** What it uploads looks like the ends of many requests. */
const CROWDED_POST = `POST / HTTP/1.1\r\nHost: x\r\nContent-Length: 49101\r\n\r\n${'a'.repeat(32_717)}${'\r\n\r\n'.repeat(4096)}`
const EXPECTANT = 'GET / HTTP/1.1\r\nHost: x\r\nExpect: 100-continue\r\n\r\n'

test.each<[string, number, (address: URL) => Connection]>([
  ['waits for no answer', 40, (address) => say(address, GET.repeat(4000))],
  ['is gone before he is read', 40, (address) => sayAndReset(address, GET.repeat(900))],
  ['asks on after he was cut', 40, (address) => say(address, CROWDED_POST + GET.repeat(540))],
  ['begins many uploads at once', 20, (address) => say(address, POST.repeat(30))],
  ['asks whether he may go on, within an upload', 20, (address) => say(address, `${POST}${EXPECTANT}`)],
  ['changes his keys without end', 3, changeKeys],
  [
    'takes back a request of HTTP/2 during an upload',
    20,
    (address) => {
      const expectant = frame(HEADERS, WHOLE, 3, headers({ ...visit, expect: '100-continue' }))
      return say(address, Buffer.concat([PREFACE, upload, expectant, frame(RESET, 0, 3, Buffer.alloc(4))]))
    },
  ],
  [
    'says goodbye in HTTP/2 and goes on',
    20,
    (address) => say(address, Buffer.concat([PREFACE, frame(GOAWAY, 0, 0, Buffer.alloc(8, 1)), upload])),
  ],
])('a phone is served while a stranger %s', async (_, size, open) => {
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

test('a connection that the system could not accept costs only itself', async () => {
  const { entrance, pair } = await householdWith()
  entrance.server.emit('error', new Error('accept ENOMEM'))
  expect(await pair()).not.toBe('')
})

test('a paired phone that asks twice in one packet gets both answers', async () => {
  const { origin, pair } = await householdWith()
  const { href, host } = new URL(origin)
  const request = `GET / HTTP/1.1\r\nHost: ${host}\r\nCookie: ${await pair()}\r\n`
  const answers = await text(say(new URL(href), `${request}\r\n${request}Connection: close\r\n\r\n`))
  expect(answers.match(/^HTTP.*/gm)).toEqual(['HTTP/1.1 200 OK', 'HTTP/1.1 200 OK'])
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

function dawdle(address: URL) {
  const socket = shakeHands(address)
  return socket.on('secureConnect', () => socket.write('GET /bridge/http HTTP/1.1\r\nUpgrade: websocket\r\n'))
}

test.each<[string, (address: URL) => Connection]>([
  ['say nothing', knock],
  ['never finish their headers', dawdle],
  ['ask for nothing', (address) => shakeHands(address)],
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
    const agent = new Agent({ keepAlive: true, maxSockets: 1 })
    async function ask() {
      const [reply] = await once(get(address, { ...secure, agent, headers: { cookie } }), 'response')
      await once(reply.resume(), 'end')
      return reply.statusCode
    }
    expect(await ask()).toBe(200)
    const { origin, host } = address
    const channel = new WebSocket(`wss://${host}/bridge/http`, { headers: { cookie, origin }, ...secure })
    await once(channel, 'open')
    const newcomer = knock(address)
    onTestFinished(() => [agent, newcomer].forEach((connection) => void connection.destroy()))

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
  const visits = Array.from({ length: 30 }, async () => {
    const socket = shakeHands(address)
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

const pour = (beginning: string, packet: string) => (address: URL) => {
  const socket = shakeHands(address).resume()
  const pourOn = (left: number) => socket.write(packet, (error) => error || left === 0 || pourOn(left - 1))
  socket.write(beginning)
  pourOn(100)
  return socket
}

const CHUNKED = 'POST / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n'
/** Node refuses it by itself. Its last byte is missing. */
const IMPOSSIBLE = 'GET / HTTP/1.1\r\nHost: x\r\nExpect: x\r\n\r'

test.each<[string, (address: URL) => Connection]>([
  ['uploads without end', pour(CHUNKED, `ffff\r\n${'a'.repeat(0xffff)}\r\n`)],
  ['asks for the impossible without end', pour(IMPOSSIBLE, `\n${IMPOSSIBLE}`)],
  ['changes his keys without end', changeKeys],
  ['speaks HTTP/2 alone', (address) => shakeHands(address, { ALPNProtocols: ['h2'] })],
  ['speaks HTTP/2 without having asked', (address) => say(address, PREFACE)],
])('a stranger who %s is cut', async (_, open) => {
  const connection = open((await smallDoor()).address)
  await new Promise<void>((resolve) => connection.on('error', () => {}).on('close', resolve))
})
