import { once } from 'node:events'
import { expect, onTestFinished, test, vi } from 'vitest'
import { WebSocketServer, type WebSocket } from 'ws'
import { bridgeWith, channelTo, serve } from './kit'

/** A page's socket to a server that answers pings or not, with 25 s passing at each call of `pass`. */
async function connectTo({ answersPings }: { answersPings: boolean }) {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  const { server, host } = await serve()
  let pings = 0
  const sockets = new WebSocketServer({ server, autoPong: answersPings }).on('connection', (socket) =>
    socket.on('ping', () => pings++),
  )
  const bridge = await bridgeWith({ cloudSocketUrl: `ws://${host}/` })
  const channel = await channelTo(bridge, 'socket')
  channel.send({ type: 'connect', url: `ws://${host}/`, headers: {} })
  expect(await channel.next()).toEqual({ type: 'open' })
  const [cloud] = [...sockets.clients] as [WebSocket]
  onTestFinished(() => cloud.terminate())
  await expect.poll(() => pings).toBe(1)
  return {
    cloud,
    channel,
    pings: () => pings,
    async pass() {
      vi.advanceTimersByTime(25_000)
      // By its answer, the bridge has heard that the page is alive.
      channel.socket.send('"ping"')
      await channel.next()
    },
  }
}

test('a server hears from a quiet home every 25 s, and keeps its line even if it knows no pings', async () => {
  const { cloud, channel, pings, pass } = await connectTo({ answersPings: false })
  for (let count = 2; count < 5; count++) {
    await pass()
    await expect.poll(pings).toBe(count)
  }
  cloud.send('alarm')
  expect(await channel.next()).toEqual({ type: 'message', text: 'alarm' })
})

test('the page is told within 50 s when a server has gone without closing, however soon', async () => {
  const { cloud, channel, pass } = await connectTo({ answersPings: true })
  cloud.send('after the answer')
  await channel.next()
  cloud.pause()
  await pass()
  const closed = once(channel.socket, 'close')
  void pass()
  await closed
})
