import { once } from 'node:events'
import { expect, onTestFinished, test, vi } from 'vitest'
import { WebSocketServer, type WebSocket } from 'ws'
import { bridgeWith, channelTo, serve } from './kit'

/** A page has had its socket held and is gone; `cloud` is the server's end of that socket. */
async function afterLeaving() {
  const { server, host } = await serve()
  const sockets = new WebSocketServer({ server }).on('connection', (socket) => socket.send('welcome'))
  const url = `ws://${host}/ws`
  const bridge = await bridgeWith({ cloudSocketUrl: url })
  async function connect(token: string, ticket?: string) {
    const channel = await channelTo(bridge, 'socket')
    channel.send({ type: 'connect', url, headers: { token }, ticket })
    expect(await channel.next()).toEqual({ type: 'open' })
    return channel
  }

  const page = await connect('own')
  await page.next()
  const [cloud] = [...sockets.clients] as [WebSocket]
  onTestFinished(() => cloud.terminate())
  page.send({ type: 'hold', ticket: 'right' })
  expect(await page.next()).toEqual({ type: 'held' })
  page.socket.close()
  await once(page.socket, 'close')
  return { cloud, connect }
}

test.each([
  ['own', 'right', 'alarm'],
  ['own', 'wrong', 'welcome'],
  ['other', 'right', 'welcome'],
])('the next page, with the %s token and the %s ticket, gets "%s" first', async (token, ticket, text) => {
  const { cloud, connect } = await afterLeaving()
  cloud.send('alarm')
  expect(await (await connect(token, ticket)).next()).toEqual({ type: 'message', text })
})

test('a socket that was taken over ends with its new page', async () => {
  const { cloud, connect } = await afterLeaving()
  const next = await connect('own', 'right')
  next.socket.close()
  await once(cloud, 'close')
})

test('a socket that nobody comes for is closed after a minute', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const { cloud } = await afterLeaving()
  vi.advanceTimersByTime(60_000)
  await once(cloud, 'close')
})

test('a held socket that floods is closed', async () => {
  const { cloud } = await afterLeaving()
  for (let count = 0; count < 9; count++) cloud.send('x'.repeat(1024 * 1024))
  await once(cloud, 'close')
})
