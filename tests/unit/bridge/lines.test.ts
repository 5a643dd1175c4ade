/*
 * Checks what becomes of a cloud socket, the line, when its page asks to hold it and leaves.
 * `afterLeaving` plays that first page to its end, then hands over the server's end of the line
 * and a way to connect further pages. Since the server greets each new socket with "welcome", a
 * page's first message tells whether it took over the held line or got a new one.
 */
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
  async function connect(token: string, phone: string) {
    const channel = await channelTo(bridge, 'socket')
    channel.send({ type: 'connect', url, headers: { token }, phone })
    expect(await channel.next()).toEqual({ type: 'open' })
    return channel
  }

  const page = await connect('own', 'right')
  // Takes the greeting off the channel, so that the answer to "hold" is the next message.
  await page.next()
  const [cloud] = [...sockets.clients] as [WebSocket]
  onTestFinished(() => cloud.terminate())
  page.send({ type: 'hold' })
  expect(await page.next()).toEqual({ type: 'held' })
  page.socket.close()
  await once(page.socket, 'close')
  return { cloud, connect }
}

test.each([
  ['own', 'right', 'alarm'],
  ['own', 'wrong', 'welcome'],
  ['other', 'right', 'welcome'],
])('the next page, with the %s token and the %s phone, gets "%s" first', async (token, phone, text) => {
  const { cloud, connect } = await afterLeaving()
  // Sent while no page is there, so it reaches the next one only if the bridge kept it and both
  // token and phone match.
  cloud.send('alarm')
  expect(await (await connect(token, phone)).next()).toEqual({ type: 'message', text })
})

test('a lamp that was switched on, off and on meanwhile is on for the next page', async () => {
  const { cloud, connect } = await afterLeaving()
  const texts = ['on', 'off', 'on']
  texts.forEach((text) => cloud.send(text))
  // Several kept texts come as one message, in order and with the repeated "on" intact.
  expect(await (await connect('own', 'right')).next()).toEqual({ type: 'messages', texts })
})

test("a second window hears the server's greeting, too, for which a switch of mode waits", async () => {
  const { cloud, connect } = await afterLeaving()
  const first = await connect('own', 'right')
  const login = JSON.stringify({ action: 'login', payload: { gwtype: 1 } })
  // The server sends this once, so the second window can only get it from what the bridge has
  // kept.
  cloud.send(login)
  expect(await first.next()).toEqual({ type: 'message', text: login })
  expect(await (await connect('own', 'right')).next()).toEqual({ type: 'message', text: login })
})

test('a line that was taken over ends with its new page', async () => {
  const { cloud, connect } = await afterLeaving()
  const next = await connect('own', 'right')
  // This page leaves without "hold", so nothing keeps the line open.
  next.socket.close()
  await once(cloud, 'close')
})

test('a line that nobody comes for is closed after a minute', async () => {
  // Set before the line is held, so that its timer is a fake one. Only these two functions are
  // replaced; network traffic runs in real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const { cloud } = await afterLeaving()
  vi.advanceTimersByTime(60_000)
  await once(cloud, 'close')
})

test('a held line that floods is closed', async () => {
  const { cloud } = await afterLeaving()
  // Nobody reads these 9 MB, so the bridge would have to keep them.
  for (let count = 0; count < 9; count++) cloud.send('x'.repeat(1024 * 1024))
  await once(cloud, 'close')
})
