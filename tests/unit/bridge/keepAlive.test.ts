import { once } from 'node:events'
import { expect, onTestFinished, test, vi } from 'vitest'
import { WebSocketServer, type WebSocket } from 'ws'
import { bridgeWith, channelTo, serve } from './kit'

/** A page's socket to a server that answers pings or not, with 25 s passing at each call of `pass`. */
async function connectTo({ answersPings }: { answersPings: boolean }) {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  const { server, host } = await serve()
  const sockets = new WebSocketServer({ server, autoPong: answersPings })
  const bridge = await bridgeWith({ cloudSocketUrl: `ws://${host}/` })
  const channel = await channelTo(bridge, 'socket')
  channel.send({ type: 'connect', url: `ws://${host}/`, headers: {} })
  expect(await channel.next()).toEqual({ type: 'open' })
  const [cloud] = [...sockets.clients] as [WebSocket]
  onTestFinished(() => cloud.terminate())
  return { cloud, channel, pass: () => vi.advanceTimersByTime(25_000) }
}

test('a server hears from a quiet home every 25 s, and keeps its line even if it knows no pings', async () => {
  const { cloud, channel, pass } = await connectTo({ answersPings: false })
  for (let count = 0; count < 3; count++) {
    const pinged = once(cloud, 'ping')
    pass()
    await pinged
  }
  cloud.send('alarm')
  expect(await channel.next()).toEqual({ type: 'message', text: 'alarm' })
})

test('the page is told when a server has gone without closing', async () => {
  const { cloud, channel, pass } = await connectTo({ answersPings: true })
  const pinged = once(cloud, 'ping')
  pass()
  await pinged
  cloud.send('after the answer')
  await channel.next()
  cloud.pause()
  pass()
  pass()
  await once(channel.socket, 'close')
})
