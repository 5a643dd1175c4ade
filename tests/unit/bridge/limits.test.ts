/*
 * Drives a running bridge, with a small HTTP and WebSocket server as its cloud, past its size
 * limits and checks what gives way: a reply fails its request, a flooded socket or download ends
 * its channel. Most tests follow one path: `cloudThat` starts both ends, the test causes too much
 * data, reads the failure or waits for the close, then asks for "/fine" to see that the rest still
 * works. The limits are one shared object, which a test may lower before it starts its bridge.
 */
import { once } from 'node:events'
import type { RequestListener } from 'node:http'
import type { Writable } from 'node:stream'
import { setImmediate } from 'node:timers/promises'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { gzipSync } from 'node:zlib'
import { expect, onTestFinished, test, vi } from 'vitest'
import { WebSocketServer, type WebSocket } from 'ws'
import { limits } from '../../../bridge/limits'
import { bridgeWith, channelTo, serve } from './kit'

vi.setConfig({ testTimeout: 60_000 })

const MB = 1024 * 1024
const BLANKS = ' '.repeat(MB)

/** For the limits that would take long to reach. */
function lower(name: keyof typeof limits) {
  // The bridge shares this object with the tests, so the usual value must come back at the end, or
  // later tests would run with 2 MB.
  const usual = limits[name]
  limits[name] = 2 * MB
  onTestFinished(() => void (limits[name] = usual))
}

/** Writes until the other end hangs up. It gives up at 64 MB, so that a missing limit only fails the test. */
function pour(stream: Writable, left = 64) {
  // The next megabyte is written only once the last has been handled, and an error stops the
  // chain. The stream is never ended here, so a reader sees an unfinished reply.
  if (left > 0) stream.write(BLANKS, (error) => error || pour(stream, left - 1))
}

async function repeatUntil(end: Promise<unknown>, send: () => void, most: number) {
  let hasEnded = false
  void end.then(() => (hasEnded = true))
  // `send()` runs first; the wait then gives the event loop a turn, in which sockets can move data
  // and report their close. Without it the loop would queue everything before `hasEnded` could
  // change.
  for (let count = 0; count < most && !hasEnded; count++) await setImmediate(send())
  // If `most` sends were not enough, this still waits for the end, and the test fails by its
  // timeout.
  await end
}

/** A bridge whose cloud answers "/fine" well, and all else as told. */
async function cloudThat(answer: RequestListener = () => {}) {
  const { server, host } = await serve((request, response) =>
    request.url === '/fine' ? response.end('"fine"') : answer(request, response),
  )
  const bridge = await bridgeWith({ cloudUrl: `http://${host}`, cloudSocketUrl: `ws://${host}` })
  const requests = await channelTo(bridge, 'http')
  // `more` is spread last, so a test can add fields such as `onlyOk` or replace the usual ones.
  const ask = (id: number, path: string, more = {}) =>
    requests.send({ type: 'request', id, url: `http://${host}${path}`, method: 'GET', headers: {}, ...more })

  return {
    bridge,
    host,
    requests,
    ask,
    async connect(perMessageDeflate = false) {
      // Listening starts before the page asks to connect, so the event cannot be missed.
      const connection = once(new WebSocketServer({ server, perMessageDeflate }), 'connection')
      const channel = await channelTo(bridge, 'socket')
      channel.send({ type: 'connect', url: `ws://${host}`, headers: {} })
      expect(await channel.next()).toEqual({ type: 'open' })
      const cloud: WebSocket = (await connection)[0]
      onTestFinished(() => cloud.terminate())
      return { channel, cloud }
    },
    // Expects the answer to "/fine" as the next message on the shared channel, so a test must
    // first have read the replies it caused itself.
    async expectAllElseGoesOn() {
      ask(0, '/fine')
      expect(await requests.next()).toEqual({ id: 0, body: 'fine' })
    },
  }
}

test.each<[string, RequestListener]>([
  ['endless', (_, response) => pour(response)],
  [
    'a small one that unpacks to 64 MB',
    (_, response) =>
      response
        .writeHead(200, { 'content-encoding': 'gzip' })
        .end(Buffer.concat(Array(64).fill(gzipSync(BLANKS)))),
  ],
  ['millions of empty records', (_, response) => response.end(`[${'{},'.repeat(2e6)}0]`)],
])('a reply that is %s fails that request', async (_, answer) => {
  const { ask, requests, expectAllElseGoesOn } = await cloudThat(answer)
  ask(1, '/')
  expect(await requests.next()).toEqual({ id: 1, error: 'The reply (200) is too long' })
  await expectAllElseGoesOn()
})

test('a reply ten times the size of a large home passes', async () => {
  const { ask, requests } = await cloudThat((_, response) => response.end(`"${BLANKS.repeat(10)}"`))
  ask(1, '/')
  expect((await requests.next()).body.length).toBe(10 * MB)
})

test('unfinished replies count together, and no longer once they have failed', async () => {
  lower('requests')
  const { ask, requests, expectAllElseGoesOn } = await cloudThat((_, response) => response.write(BLANKS))
  // Each reply brings 1 MB and stays open, so only two together reach the lowered 2 MB. Later
  // rounds pass only if the earlier ones no longer count.
  for (const round of [10, 20, 30]) {
    ask(round, '/')
    ask(round + 1, '/')
    const failed = await requests.next()
    expect(failed.error).toBe('The reply (200) is too long')
    await expectAllElseGoesOn()
    // Either of the two may be the one that fails. If 11 failed in round 10, 10 is still open and
    // is cancelled, which must give another error.
    requests.send({ type: 'cancel', id: failed.id === round ? round + 1 : round })
    expect((await requests.next()).error).not.toContain('too long')
  }
})

test('a cancelled request ends in the middle of its reply, however much garbage Node has collected', async () => {
  const { ask, requests, expectAllElseGoesOn } = await cloudThat((_, response) => response.write(BLANKS))
  ask(1, '/')
  // Meanwhile the first reply has begun.
  await expectAllElseGoesOn()
  setFlagsFromString('--expose-gc')
  // The flag only affects contexts made after it is set, so `gc` is taken from a new one.
  runInNewContext('gc')()
  requests.send({ type: 'cancel', id: 1 })
  expect((await requests.next()).id).toBe(1)
})

test('a refusal that is not read lets go of its connection', async () => {
  let isOpen = true
  const { ask, requests } = await cloudThat((_, response) =>
    pour(response.writeHead(500).on('close', () => (isOpen = false))),
  )
  ask(1, '/', { onlyOk: true })
  expect((await requests.next()).error).toBe('The reply (500) is not a success')
  await expect.poll(() => isOpen).toBe(false)
})

test('a compressed frame of 90 MB ends its channel, after a large one has passed', async () => {
  const { connect, expectAllElseGoesOn } = await cloudThat()
  const { channel, cloud } = await connect(true)
  cloud.send(BLANKS.repeat(3))
  expect((await channel.next()).text.length).toBe(3 * MB)
  // Blanks compress to very little, so the frame is small on the wire and only its unpacked size
  // is large. `binary: false` sends the buffer as text.
  cloud.send(Buffer.alloc(90 * MB, ' '), { binary: false })
  const ended = once(channel.socket, 'close').then(() => 'ended')
  expect(await Promise.race([ended, channel.next().then(() => 'passed')])).toBe('ended')
  await expectAllElseGoesOn()
})

test('a page that reads gets any amount, and one that does not loses its channel', async () => {
  lower('unread')
  const { connect, expectAllElseGoesOn } = await cloudThat()
  const { channel, cloud } = await connect()
  // Five messages make 5 MB, well over the lowered 2 MB, yet each is read before the next, so they
  // must not add up.
  for (let count = 0; count < 5; count++) {
    cloud.send(BLANKS)
    await channel.next()
  }
  channel.socket.pause()
  await repeatUntil(once(cloud, 'close'), () => cloud.send(BLANKS), 64)
  await expectAllElseGoesOn()
})

test('a server that does not read loses its channel', async () => {
  lower('unread')
  const { connect, expectAllElseGoesOn } = await cloudThat()
  const { channel, cloud } = await connect()
  // The same limit in the other direction: now the page sends and the cloud leaves its data
  // unread.
  cloud.pause()
  await repeatUntil(once(channel.socket, 'close'), () => channel.send({ type: 'send', text: BLANKS }), 64)
  await expectAllElseGoesOn()
})

test('a huge message of a page ends its channel', async () => {
  const { connect, expectAllElseGoesOn } = await cloudThat()
  const { channel } = await connect()
  channel.send({ type: 'send', text: BLANKS.repeat(20) })
  // 1009 is the WebSocket close code for a message that is too big.
  expect((await once(channel.socket, 'close'))[0]).toBe(1009)
  await expectAllElseGoesOn()
})

test('an endless download ends its channel', async () => {
  lower('download')
  const { bridge, host, expectAllElseGoesOn } = await cloudThat((_, response) => pour(response))
  const channel = await channelTo(bridge, 'download')
  channel.send({ url: `http://${host}/package` })
  await once(channel.socket, 'close')
  await expectAllElseGoesOn()
})
