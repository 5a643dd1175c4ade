/*
 * Runs a real bridge against a small cloud server on loopback, and checks what it carries and what
 * it turns away. The order in beforeAll matters: the cloud must listen before the settings can
 * name its port, and the bridge starts from those settings. Tests then open a channel for one
 * facility, send it a message and read the answers in turn with next(). Most share that bridge,
 * but the search by two phones starts one with its own address.
 */
import { createSocket } from 'node:dgram'
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer, get, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gunzipSync } from 'node:zlib'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { WebSocketServer } from 'ws'
import { defaultSettings } from '@/settings'
import { startBridge } from '../../../bridge'
import { bridgeWith, channelTo } from './kit'

const folder = mkdtempSync(join(tmpdir(), 'bridge-'))
const PACKAGE = Buffer.alloc(300_000, 7)
/**
 * As JSON this is 60,001 bytes, long enough for the bridge to pack it when the page allows that.
 */
const LIST = Array(10_000).fill('灯')
let bridge: Awaited<ReturnType<typeof startBridge>>
let host: string

const BURST = Array.from({ length: 61 }, (_, index) => String(index))
/**
 * The status 500 of /echo is deliberate: a JSON body must reach the page whatever the status. Its
 * body is the token header, which shows that the header came through. /moved points there, so a
 * redirect that was followed would give a body instead of an error.
 */
const cloud = createServer((request, response) => {
  if (request.url === '/moved') response.writeHead(302, { location: '/echo' }).end()
  else if (request.url === '/echo') response.writeHead(500).end(JSON.stringify(request.headers.token))
  else if (request.url === '/list') response.end(JSON.stringify(LIST))
  else if (request.url === '/package') response.end(PACKAGE)
  else response.writeHead(404).end('<html>')
})
// The token decides the behaviour: "burst" gets 61 messages and an immediate close, any other
// token gets its messages back with the token in front.
new WebSocketServer({ server: cloud }).on('connection', (socket, { headers }) => {
  socket.on('message', (text) => socket.send(`${headers.token}:${text}`))
  if (headers.token !== 'burst') return
  for (const text of BURST) socket.send(text)
  socket.close()
})

beforeAll(async () => {
  mkdirSync(join(folder, 'app'))
  writeFileSync(join(folder, 'app/index.html'), '<head></head>')
  // Lies beside the served folder, so the requests for ../secret.txt would find it if a path could
  // lead out of the root.
  writeFileSync(join(folder, 'secret.txt'), 'secret')
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await once(cloud.listen(0, '127.0.0.1'), 'listening')
  host = `127.0.0.1:${(cloud.address() as AddressInfo).port}`
  // The odd turnUser tests two things at once: </script> would end the script element early, and
  // $' in a replacement string stands for the text after the match.
  const settings = {
    ...defaultSettings,
    cloudUrl: `http://${host}/cloud`,
    cloudSocketUrl: `ws://${host}/cloud/ws`,
    turnUser: "</script>$'",
  }
  bridge = await startBridge({ root: join(folder, 'app'), settings })
})

afterAll(async () => {
  await bridge.close()
  cloud.close()
  rmSync(folder, { recursive: true })
})

const openChannel = (facility: string, headers?: Record<string, string>) =>
  channelTo(bridge, facility, headers)

test('serves the page compressed, with settings that cannot break out of their script', async () => {
  const reply = await fetch(bridge.url)
  const html = await reply.text()
  expect(reply.headers.get('content-encoding')).toBe('gzip')
  // The pattern stops at the first </script>, so an unescaped one in the value would cut the JSON
  // short and make parsing fail.
  expect(JSON.parse(/appSettings = (.*?)<\/script>/.exec(html)![1]!).turnUser).toBe("</script>$'")
})

// The whole Host has to match, not just its beginning. A lone % is a malformed escape and must end
// as an ordinary 404.
test.each([
  ['/', { host: 'evil.example' }, 403],
  ['/', { host: '127.0.0.1.evil.example' }, 403],
  ['/../secret.txt', {}, 404],
  ['/..%2Fsecret.txt', {}, 404],
  ['/%', {}, 404],
  ['/', { range: 'bytes=0-1' }, 206],
])('answers %s with %o by %i', async (path, headers, status) => {
  // get() sends the path as it is written, whereas fetch would resolve /../ before sending.
  const reply = await new Promise<IncomingMessage>((resolve) => get(bridge.url, { path, headers }, resolve))
  expect(reply.resume().statusCode).toBe(status)
})

// In the last row Origin and Host agree with each other, which is not enough: they must also be
// the bridge's own.
test.each<Record<string, string>>([
  {},
  { origin: 'https://evil.example' },
  { origin: 'http://127.0.0.1:1' },
  { origin: 'http://evil.example', host: 'evil.example' },
])('opens no channel for %o', async (headers) => {
  await expect(openChannel('http', headers)).rejects.toThrow('403')
})

// HOST is a placeholder because the table is built before beforeAll has learnt the port.
test.each([
  ['http://HOST/echo', { body: 'abc' }],
  ['http://HOST/page', { error: 'The reply (404) is not JSON' }],
  ['http://HOST/moved', { error: 'The server did not answer' }],
  ['http://127.0.0.1:22/', { error: expect.stringContaining('neither in the settings') }],
])('a request to %s gives %o', async (url, outcome) => {
  const channel = await openChannel('http')
  channel.send({
    type: 'request',
    id: 4,
    url: url.replace('HOST', host),
    method: 'GET',
    headers: { token: 'abc' },
  })
  expect(await channel.next()).toEqual({ id: 4, ...outcome })
})

// A browser's WebSocket cannot set headers, so the token travels in the connect message. The
// "abc:" in front of the echo shows that the cloud received it as a header.
test('carries a socket with its token header both ways', async () => {
  const channel = await openChannel('socket')
  channel.send({ type: 'connect', url: `ws://${host}/cloud/ws`, headers: { token: 'abc' } })
  expect(await channel.next()).toEqual({ type: 'open' })
  channel.send({ type: 'send', text: '你好' })
  expect(await channel.next()).toEqual({ type: 'message', text: 'abc:你好' })
})

test('passes a burst on whole and in order, although the server hangs up at once', async () => {
  const channel = await openChannel('socket')
  channel.send({ type: 'connect', url: `ws://${host}/cloud/ws`, headers: { token: 'burst' } })
  expect(await channel.next()).toEqual({ type: 'open' })
  const heard: string[] = []
  while (heard.length < BURST.length) {
    // Messages that arrive close together may come bundled as texts, a single one comes as text.
    // The default turns both into a list.
    const { text, texts = [text] } = await channel.next()
    heard.push(...texts)
  }
  expect(heard).toEqual(BURST)
})

test.each([
  ['socket', { type: 'connect', url: 'ws://127.0.0.1:22/', headers: {} }],
  ['socket', { type: 'connect' }],
  ['udp', { type: 'send', text: 'x', address: '192.0.2.1', port: 9682 }],
  ['udp', { type: 'send', text: 'x', address: '127.0.0.1', port: 53 }],
  ['udp', { type: 'bind', port: 5353 }],
  ['download', { url: 'file:///etc/passwd' }],
])('ends a %s channel that asks for %o', async (facility, message) => {
  const channel = await openChannel(facility)
  channel.send(message)
  // Any answer would win the race and fail the test, so the channel has to close without a word.
  expect(await Promise.race([channel.next(), once(channel.socket, 'close').then(() => 'ended')])).toBe(
    'ended',
  )
})

test('streams a download after its size', async () => {
  const channel = await openChannel('download')
  channel.send({ url: `http://${host}/package` })
  expect(await channel.next()).toEqual({ type: 'start', size: PACKAGE.length })
  const parts: Buffer[] = []
  // The parts are plain buffers without a type, so the loop runs until the "done" message.
  for (let part = await channel.next(); part.type !== 'done'; part = await channel.next()) parts.push(part)
  expect(Buffer.concat(parts).equals(PACKAGE)).toBe(true)
})

// Only Linux has all of 127.0.0.0/8, and with it an address that no simulator's gateway uses.
test.runIf(process.platform === 'linux')('sends datagrams from loopback', async () => {
  const gateway = createSocket({ type: 'udp4', reuseAddr: true })
  onTestFinished(() => void gateway.close())
  await once(gateway.bind(9682, '127.255.255.254'), 'listening')
  const channel = await openChannel('udp')
  channel.send({ type: 'send', text: '你好', address: '127.255.255.254', port: 9682 })
  const [bytes, sender] = await once(gateway, 'message')
  expect([String(bytes), sender.address]).toEqual(['你好', '127.0.0.1'])
})

test.runIf(process.platform === 'linux')('two phones that search both get every answer', async () => {
  // Gives each test process an address of its own, so that parallel runs rarely meet on the fixed
  // port: process 1000 gets 127.254.232.1.
  const searchAddress = `127.254.${process.pid % 256}.1`
  const bridge = await bridgeWith({ searchAddress })
  const gateway = createSocket('udp4')
  onTestFinished(() => void gateway.close())
  const [first, second] = [await channelTo(bridge, 'udp'), await channelTo(bridge, 'udp')]
  async function search(phone: typeof first) {
    phone.send({ type: 'bind', port: 9683 })
    // The status confirms that the port is bound. A datagram sent earlier would be lost, as UDP
    // does not repeat it.
    expect(await phone.next()).toEqual({ status: '0' })
  }
  async function expectEmitted(text: string, ...phones: (typeof first)[]) {
    gateway.send(text, 9683, searchAddress)
    for (const phone of phones) expect(await phone.next()).toMatchObject({ text, address: '127.0.0.1' })
  }

  await search(first)
  await search(second)
  await expectEmitted('both', first, second)
  // The first phone leaves by dropping its channel. The second later sends "close" but keeps its
  // channel, and must be able to bind the same port again. Neither way of leaving may disturb a
  // search that goes on.
  first.socket.close()
  await once(first.socket, 'close')
  await expectEmitted('the other goes on', second)
  second.send({ type: 'close' })
  await search(second)
  await expectEmitted('and searches again', second)
})

test('a long reply is packed, but only for a page that can unpack it', async () => {
  const channel = await openChannel('http')
  const request = { type: 'request', id: 300, url: `http://${host}/list`, method: 'GET', headers: {} }
  channel.send(request)
  expect(await channel.next()).toEqual({ id: 300, body: LIST })

  channel.send({ ...request, unpacks: true })
  const bytes: Buffer = await channel.next()
  // A packed reply is the id in four bytes, highest first, and then the gzipped body. The id 300
  // arrives as 0, 0, 1, 44, so a wrong byte order would show.
  expect([bytes.readUInt32BE(), JSON.parse(String(gunzipSync(bytes.subarray(4))))]).toEqual([300, LIST])
})
