import { lookup } from 'node:dns/promises'
import { once } from 'node:events'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmdirSync, rmSync } from 'node:fs'
import { isIP } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { WebSocketServer } from 'ws'
import { defaultSettings, type Settings } from '@/settings'
import { startBridge } from '../../../bridge'
import { serviceAt } from '../../../bridge/notices/delivery'
import { startPushService } from '../../kit/pushService'
import { channelTo, serve } from './kit'

vi.mock('node:dns/promises', async (load) => {
  const dns = await load<typeof import('node:dns/promises')>()
  return { ...dns, lookup: vi.fn(dns.lookup) }
})

/** Every name leads there, until the test ends. */
function nameLeadsTo(address: string) {
  const answer = async () => [{ address, family: isIP(address) }]
  vi.mocked(lookup)
    .mockReset()
    .mockImplementation(answer as never)
  onTestFinished(() => void vi.mocked(lookup).mockReset())
}

function listenToTerminal() {
  const told = vi.spyOn(console, 'error').mockReturnValue()
  onTestFinished(() => told.mockRestore())
  return told
}

const ALARM = {
  time: '2027-01-02 03:04:05',
  alarm_info: { equipment_id: 5, equipment_name: '烟感', value: 1 },
}
const alarmFrame = (alarm: object = ALARM) => JSON.stringify({ action: 'push_alarmInfo', payload: alarm })

/** A bridge that listens to a cloud for one phone, which has no page open. */
async function subscribed({
  settings = {},
  endpointOf = (url: string) => url,
  hearsRings = false,
}: {
  settings?: Partial<Settings>
  endpointOf?: (url: string) => string
  hearsRings?: boolean
} = {}) {
  const service = await startPushService()
  const { server, host } = await serve()
  const cloud = new WebSocketServer({ server })
  const folder = mkdtempSync(join(tmpdir(), 'notices-'))
  const file = join(folder, 'notices.json')
  const url = `ws://${host}/ws`
  const pushUrl = `ws://${host}/push`
  const signallingUrl = `ws://${host}/signals`
  const lostAddresses: string[] = []
  async function start(household = 'ours') {
    const bridge = await startBridge({
      root: import.meta.dirname,
      settings: { ...defaultSettings, cloudSocketUrl: url, pushUrl, signallingUrl, ...settings },
      keptNotices: { file, household, leadsHere: (address) => !lostAddresses.includes(address) },
    })
    onTestFinished(() => bridge.close().catch(() => {}))
    return bridge
  }
  onTestFinished(() => {
    service.close()
    cloud.clients.forEach((socket) => socket.terminate())
    rmSync(folder, { recursive: true })
  })

  const bridge = await start()
  const channel = await channelTo(bridge, 'notices')
  const subscription = { ...service.subscription, endpoint: endpointOf(service.subscription.endpoint) }
  const watch = {
    phone: 'x'.repeat(32),
    subscription,
    live: { url, headers: { token: 't' } },
    ...(hearsRings && { push: { url: pushUrl, headers: {} } }),
    cid: 'c',
    silenced: [],
  }
  channel.send({ type: 'listen', watch })
  expect(await channel.next()).toEqual({ isDone: true })
  return {
    service,
    cloud,
    bridge,
    watch,
    start,
    file,
    lostAddresses,
    channel,
    /** A page of the phone, with the live socket or another open. */
    async openPage(address = url) {
      const page = await channelTo(bridge, 'socket')
      page.send({ type: 'connect', ...watch.live, url: address, phone: watch.phone })
      expect(await page.next()).toEqual({ type: 'open' })
      return page
    },
    watches: () => JSON.parse(readFileSync(file, 'utf8')).watches,
    async alarm(alarm?: object) {
      await expect.poll(() => cloud.clients.size).toBe(1)
      cloud.clients.forEach((socket) => socket.send(alarmFrame(alarm)))
    },
  }
}

test('an alarm goes out at once, urgent and for the phone alone, and fits however long its fields are', async () => {
  const { service, alarm } = await subscribed()
  const long = '很'.repeat(5000)
  const range = JSON.stringify(
    Array.from({ length: 500 }, (_, value) => ({ name: '开', value, show_name: '开' })),
  )
  await alarm({ time: long, alarm_info: { ...ALARM.alarm_info, room_name: long, value_range: range } })
  await expect.poll(() => service.received).toHaveLength(1)
  const [{ headers, notice }] = service.received as [(typeof service.received)[0]]
  expect(headers).toMatchObject({
    urgency: 'high',
    ttl: expect.stringMatching(/^\d+$/),
    topic: expect.any(String),
  })
  expect(Number(headers['content-length'])).toBeLessThan(4096)
  expect(notice).toMatchObject({
    payload: { action: 'push_alarmInfo', alarm_info: { equipment_id: 5, value: 1 } },
  })
})

test.each([
  ['sleeps on', [alarmFrame(), 'later']],
  ['wakes up with it', ['later']],
])(
  'an alarm that the page does not confirm goes out after 5 s, and the next page gets what it must, if that one %s',
  async (fate, texts) => {
    const { service, cloud, openPage, alarm } = await subscribed()
    const asleep = await openPage()
    await alarm()
    const message = { type: 'message', text: alarmFrame() }
    expect([await asleep.next(), await asleep.next()]).toEqual([message, { type: 'ask' }])
    expect(service.received).toEqual([])
    await expect.poll(() => service.received, { timeout: 10_000 }).toHaveLength(1)

    if (fate !== 'sleeps on') asleep.send({ type: 'here', isInFront: true })
    asleep.send({ type: 'hold' })
    expect(await asleep.next()).toEqual({ type: 'held' })
    const next = await openPage()
    cloud.clients.forEach((socket) => socket.send('later'))
    for (const text of texts) expect(await next.next()).toEqual({ type: 'message', text })
  },
)

test('an alarm during a reload into a new build reaches the next page once', async () => {
  const { cloud, openPage, alarm } = await subscribed()
  const before = await openPage()
  before.send({ type: 'hold' })
  expect(await before.next()).toEqual({ type: 'held' })
  before.socket.close()
  await once(before.socket, 'close')
  await alarm()
  await new Promise((resolve) => setTimeout(resolve, 100))
  const next = await openPage()
  cloud.clients.forEach((socket) => socket.send('later'))
  expect(await next.next()).toEqual({ type: 'message', text: alarmFrame() })
  expect(await next.next()).toEqual({ type: 'message', text: 'later' })
})

test('of a flood of alarms while the push service is busy, the newest of each device goes out', async () => {
  const { service, alarm } = await subscribed()
  service.answerWith(429)
  const ids = () =>
    service.received.map(({ notice }) => {
      const { alarm_info } = notice.payload as typeof ALARM
      return [alarm_info.equipment_id, alarm_info.value]
    })
  for (let value = 1; value <= 200; value++) await alarm({ alarm_info: { equipment_id: 5, value } })
  await alarm({ alarm_info: { equipment_id: 6, value: 1 } })
  await expect.poll(ids, { timeout: 5000 }).toHaveLength(2)
  service.answerWith(201)
  await expect.poll(ids, { timeout: 5000 }).toHaveLength(4)
  // Long enough for each to be tried again.
  await new Promise((resolve) => setTimeout(resolve, 2500))
  expect(ids().slice(0, 2)).toEqual([[5, 1], [6, 1]]) // prettier-ignore
  expect(ids().slice(2).sort()).toEqual([[5, 200], [6, 1]]) // prettier-ignore
})

test('what still waits for the push service is not sent once the user has opened the app', async () => {
  const { service, channel, watch, alarm } = await subscribed()
  service.answerWith(503)
  await alarm()
  await expect.poll(() => service.received).toHaveLength(1)
  channel.send({ type: 'listen', watch, isInFront: true })
  expect(await channel.next()).toEqual({ isDone: true })
  await new Promise((resolve) => setTimeout(resolve, 500))
  const { length } = service.received
  service.answerWith(201)
  await new Promise((resolve) => setTimeout(resolve, 2500))
  expect(service.received).toHaveLength(length)
})

/** Returns a function that lets time run twenty times as fast until something holds. */
function stopClock() {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  return async function windUntil(holds: () => boolean) {
    await vi.waitUntil(() => (vi.advanceTimersByTime(200), holds()), { interval: 10, timeout: 10_000 })
  }
}

/** The cloud turns the phone away for longer than ten minutes. */
async function refuse(cloud: WebSocketServer) {
  await expect.poll(() => cloud.clients.size).toBe(1)
  const windUntil = stopClock()
  const accept = cloud.shouldHandle
  let refusals = 0
  cloud.shouldHandle = () => (refusals++, false)
  cloud.clients.forEach((socket) => socket.terminate())
  for (let tries = 1; tries <= 230; tries++) {
    while (refusals < tries) {
      vi.advanceTimersByTime(3000)
      await new Promise((resolve) => setImmediate(resolve))
    }
  }
  cloud.shouldHandle = accept
  return windUntil
}

test('a phone is told once when its cloud has refused it for ten minutes, and silently when alarms come again', async () => {
  const { service, cloud } = await subscribed()
  const windUntil = await refuse(cloud)
  expect(service.received.map(({ notice }) => notice.title)).toEqual(['现在收不到告警'])
  await windUntil(() => service.received.length === 2)
  const [told, untold] = service.received.map(({ notice }) => notice)
  expect(untold).toMatchObject({ tag: told?.tag, silent: true })
})

test('a phone is not told that no alarm can come once the internet is back', async () => {
  const { service, cloud } = await subscribed()
  service.answerWith(503)
  const windUntil = await refuse(cloud)
  await windUntil(() => cloud.clients.size > 0)
  vi.useRealTimers()
  const { length } = service.received
  service.answerWith(201)
  await new Promise((resolve) => setTimeout(resolve, 2500))
  expect(service.received).toHaveLength(length)
})

test.each([
  ['is away', 'ws://127.0.0.1:1/'],
  ['does not exist', ''],
])(
  'a ring that nobody answers is over after two minutes, though the signalling service %s',
  async (_, signallingUrl) => {
    const { service, cloud } = await subscribed({ hearsRings: true, settings: { signallingUrl } })
    await expect.poll(() => cloud.clients.size).toBe(2)
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    onTestFinished(() => void vi.useRealTimers())
    const payload = { action: 'push_webrtc', alarm_info: { room: 'r', inviteID: 'door' } }
    cloud.clients.forEach((socket) => socket.send(JSON.stringify({ type: 'receive', payload })))
    const titles = () => service.received.map(({ notice }) => notice.title)
    await vi.waitUntil(() => titles().length === 1)
    vi.advanceTimersByTime(120_000)
    await vi.waitUntil(() => titles().length === 2, { timeout: 5000 })
    expect(titles()).toEqual(['来自于门铃机的呼叫', '门铃机的呼叫已结束'])
  },
)

test.each([
  ['falls asleep over it hears', [], 3, ['来自于门铃机的呼叫', '门铃机的呼叫已结束']],
  [
    'has declined it does not hear',
    [{ eventName: '__reject', data: { room: 'r' } }],
    2,
    ['来自于门铃机的呼叫'],
  ],
])('a phone that shows a ring and %s of its end', async (_, signals, lines, titles) => {
  const { service, cloud, watch, openPage } = await subscribed({ hearsRings: true })
  const say = (message: object) => cloud.clients.forEach((socket) => socket.send(JSON.stringify(message)))
  await expect.poll(() => cloud.clients.size).toBe(2)
  say({ type: 'receive', payload: { action: 'push_webrtc', alarm_info: { room: 'r', inviteID: 'door' } } })
  await expect.poll(() => cloud.clients.size).toBe(3)

  const page = await openPage(watch.live.url.replace('/ws', '/signals?id=c&type=app'))
  expect(cloud.clients.size).toBe(3)
  for (const signal of signals) page.send({ type: 'send', text: JSON.stringify(signal) })
  page.socket.close()
  await once(page.socket, 'close')
  await expect.poll(() => cloud.clients.size).toBe(lines)
  say({ eventName: '__cancel' })
  await expect
    .poll(() => service.received.map(({ notice }) => notice.title), { timeout: 5000 })
    .toEqual(titles)
})

test('a visitor is heard who rings from the same room as the last', async () => {
  const { service, cloud } = await subscribed({ hearsRings: true })
  await expect.poll(() => cloud.clients.size).toBe(2)
  const windUntil = stopClock()
  const titles = () => service.received.map(({ notice }) => notice.title)
  const say = (message: object) => cloud.clients.forEach((socket) => socket.send(JSON.stringify(message)))
  const ring = {
    type: 'receive',
    payload: { action: 'push_webrtc', alarm_info: { room: 'door', inviteID: 'door' } },
  }
  for (let visitor = 1; visitor <= 2; visitor++) {
    say(ring)
    await windUntil(() => titles().length === visitor * 2 - 1 && cloud.clients.size === 3)
    say({ eventName: '__cancel' })
    await windUntil(() => titles().length === visitor * 2 && cloud.clients.size === 2)
  }
  const [came, left] = ['来自于门铃机的呼叫', '门铃机的呼叫已结束']
  expect(titles()).toEqual([came, left, came, left])
})

test('an alarm that comes on both sockets is heard once, and a later one is heard again though it looks the same', async () => {
  const { service, cloud } = await subscribed({ hearsRings: true })
  await expect.poll(() => cloud.clients.size).toBe(2)
  const windUntil = stopClock()
  const { alarm_info } = ALARM
  function alarm() {
    for (const socket of cloud.clients) {
      socket.send(alarmFrame({ alarm_info }))
      socket.send(JSON.stringify({ type: 'receive', payload: { action: 'push_alarmInfo', alarm_info } }))
    }
  }
  alarm()
  await windUntil(() => service.received.length > 0)
  vi.advanceTimersByTime(60_000)
  expect(service.received).toHaveLength(1)
  alarm()
  await windUntil(() => service.received.length > 1)
})

test("after many failures, a device's next alarm goes out at once", async () => {
  const { service, alarm } = await subscribed()
  service.answerWith(503)
  await alarm()
  const windUntil = stopClock()
  // The next pause would take 16 s.
  await windUntil(() => service.received.length === 5)
  service.answerWith(201)
  const next = { alarm_info: { ...ALARM.alarm_info, value: 0 } }
  await alarm(next)
  await vi.waitUntil(() => service.received.length === 6, { timeout: 5000 })
  expect(service.received.at(-1)?.notice.payload).toMatchObject(next)
})

test('a message that no reader could take apart costs only itself', async () => {
  const { service, cloud, alarm } = await subscribed()
  await expect.poll(() => cloud.clients.size).toBe(1)
  const nested = '['.repeat(100_000) + ']'.repeat(100_000)
  const frame = `{"action":"push_alarmInfo","payload":{"alarm_info":{"equipment_id":6,"more":${nested}}}}`
  cloud.clients.forEach((socket) => socket.send(frame))
  await alarm()
  await expect.poll(() => service.received).toHaveLength(2)
})

test('who signs out while the disk is full asks again, and is forgotten for good', async () => {
  const { bridge, channel, watch, watches, file } = await subscribed()
  const draft = `${file}.${process.pid}`
  const forget = { type: 'forget', phone: watch.phone }
  mkdirSync(draft)
  channel.send(forget)
  await once(channel.socket, 'close')
  expect(watches()).toHaveLength(1)
  rmdirSync(draft)
  const again = await channelTo(bridge, 'notices')
  again.send(forget)
  expect(await again.next()).toEqual({ isDone: true })
  expect(watches()).toEqual([])
})

test('a subscription that its service no longer knows is forgotten, and not taken again', async () => {
  const { service, cloud, alarm, watches, channel, watch } = await subscribed()
  service.answerWith(410)
  await alarm()
  await expect.poll(watches).toEqual([])
  await expect.poll(() => cloud.clients.size).toBe(0)
  channel.send({ type: 'listen', watch })
  expect(await channel.next()).toEqual({ isDone: false })
  expect(watches()).toEqual([])
})

test('a phone at a new address ends, with a last word, what was subscribed at one that is no more', async () => {
  // The first phone subscribed with an earlier version, which kept no address.
  const { channel, watch, watches, service, lostAddresses, cloud } = await subscribed()
  const addresses = () => watches().map(({ address }: { address?: string }) => address)
  async function subscribeAt(address: string, phone = address.padEnd(32)) {
    const subscription = { ...watch.subscription, endpoint: `${watch.subscription.endpoint}/${phone.trim()}` }
    channel.send({ type: 'listen', watch: { ...watch, phone, address, subscription } })
    expect(await channel.next()).toEqual({ isDone: true })
  }
  const [old, name, moved] = ['https://192.168.1.5:8160', 'https://pc.local:8160', 'https://192.168.1.6:8160']
  await subscribeAt(old)
  await subscribeAt(name)
  lostAddresses.push(old)
  // Who is there already tells nothing new, nor does this computer's own browser.
  await subscribeAt(name)
  await subscribeAt('https://localhost:8160')
  expect(addresses()).toEqual([undefined, old, name, 'https://localhost:8160'])

  await subscribeAt(moved)
  expect(addresses()).toEqual([undefined, name, 'https://localhost:8160', moved])
  await expect.poll(() => service.received.map(({ notice }) => notice.title)).toEqual(['家中的电脑换了地址'])
  await expect.poll(() => cloud.clients.size).toBe(4)
})

test('after a lock-out no phone is listened for', async () => {
  const { bridge, start, cloud, file } = await subscribed()
  await bridge.close()
  await expect.poll(() => cloud.clients.size).toBe(0)
  const again = await start()
  await expect.poll(() => cloud.clients.size).toBe(1)
  await again.close()
  await expect.poll(() => cloud.clients.size).toBe(0)
  await start('others')
  expect(cloud.clients.size).toBe(0)
  expect(existsSync(file)).toBe(false)
})

test('a push service is found by its name', async () => {
  const { service, alarm } = await subscribed({
    endpointOf: (url) => url.replace('127.0.0.1', 'localhost'),
  })
  await alarm()
  await expect.poll(() => service.received).toHaveLength(1)
})

test('an alarm waits while no way leads to the push service, whose name is known', async () => {
  const { service, alarm } = await subscribed({
    endpointOf: (url) => url.replace('127.0.0.1', 'push.example'),
  })
  // The system refuses to connect to a broadcast address at once, as it does without a route.
  nameLeadsTo('127.255.255.255')
  await alarm()
  await expect.poll(() => lookup).toHaveBeenCalled()
  nameLeadsTo('127.0.0.1')
  await expect.poll(() => service.received, { timeout: 5000 }).toHaveLength(1)
})

test.each([
  ['https://push.example/x', '203.0.113.5', true],
  ['https://push.example/x', '192.168.1.5', false],
  // Behind a proxy that leads by the name.
  ['https://fcm.googleapis.com/x', '198.18.0.7', true],
  ['https://push.example/x', '198.18.0.7', false],
  ['https://fcm.googleapis.com.push.example/x', '198.18.0.7', false],
  ['https://fcm.googleapis.com:8443/x', '198.18.0.7', false],
  ['http://fcm.googleapis.com/x', '198.18.0.7', false],
])('the push service %s at %s may be asked: %s', async (endpoint, address, isAllowed) => {
  nameLeadsTo(address)
  listenToTerminal()
  const asked = serviceAt(endpoint, { searchAddress: '0.0.0.0' })
  await (isAllowed
    ? expect(asked).resolves.toMatchObject({ addresses: [{ address }] })
    : expect(asked).rejects.toThrow())
})

test.each([
  ['http:', '127.0.0.1'],
  ['https:', '127.0.0.1'],
  ['https:', 'localhost'],
  ['https:', '[::ffff:127.0.0.1]'],
])(
  'with a real cloud, a push service at %s//%s is never asked, and the terminal says so',
  async (scheme, host) => {
    const asked = vi.fn()
    const told = listenToTerminal()
    const { service, alarm } = await subscribed({
      settings: { searchAddress: '0.0.0.0' },
      endpointOf: (url) => url.replace('http:', scheme).replace('127.0.0.1', host),
    })
    service.server.on('connection', asked)
    await alarm()
    await expect.poll(() => told).toHaveBeenCalledWith(expect.stringMatching(/^No notification is sent to/))
    expect(asked).not.toHaveBeenCalled()
  },
)
