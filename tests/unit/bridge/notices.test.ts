import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { WebSocketServer } from 'ws'
import { defaultSettings, type Settings } from '@/settings'
import { startBridge } from '../../../bridge'
import { startPushService } from '../../kit/pushService'
import { channelTo, serve } from './kit'

const ALARM = {
  time: '2027-01-02 03:04:05',
  alarm_info: { equipment_id: 5, equipment_name: '烟感', value: 1 },
}
const alarmFrame = (alarm: object = ALARM) => JSON.stringify({ action: 'push_alarmInfo', payload: alarm })

/** A bridge that listens to a cloud for one phone, which has no page open. */
async function subscribed({
  settings = {},
  endpointOf = (url: string) => url,
}: {
  settings?: Partial<Settings>
  endpointOf?: (url: string) => string
} = {}) {
  const service = await startPushService()
  const { server, host } = await serve()
  const cloud = new WebSocketServer({ server })
  const folder = mkdtempSync(join(tmpdir(), 'notices-'))
  const file = join(folder, 'notices.json')
  const url = `ws://${host}/ws`
  async function start(household = 'ours') {
    const bridge = await startBridge({
      root: import.meta.dirname,
      settings: { ...defaultSettings, cloudSocketUrl: url, ...settings },
      keptNotices: { file, household },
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

test('an alarm that the page in front does not confirm goes out after 5 s, and the next page gets it', async () => {
  const { service, bridge, watch, alarm } = await subscribed()
  async function openPage() {
    const page = await channelTo(bridge, 'socket')
    page.send({ type: 'connect', ...watch.live, phone: watch.phone })
    expect(await page.next()).toEqual({ type: 'open' })
    return page
  }
  const asleep = await openPage()
  await alarm()
  const message = { type: 'message', text: alarmFrame() }
  expect([await asleep.next(), await asleep.next()]).toEqual([message, { type: 'ask' }])
  expect(service.received).toEqual([])
  await expect.poll(() => service.received, { timeout: 10_000 }).toHaveLength(1)
  expect(await (await openPage()).next()).toEqual(message)
})

test('a phone is told once when its cloud has refused it for ten minutes', async () => {
  const { service, cloud } = await subscribed()
  await expect.poll(() => cloud.clients.size).toBe(1)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  let refusals = 0
  cloud.shouldHandle = () => (refusals++, false)
  cloud.clients.forEach((socket) => socket.terminate())
  for (let tries = 1; tries <= 230; tries++) {
    while (refusals < tries) {
      vi.advanceTimersByTime(3000)
      await new Promise((resolve) => setImmediate(resolve))
    }
  }
  expect(service.received.map(({ notice }) => notice.title)).toEqual(['现在收不到告警'])
})

test('a subscription that its service no longer knows is forgotten', async () => {
  const { service, cloud, alarm, watches } = await subscribed()
  service.answerWith(410)
  await alarm()
  await expect.poll(watches).toEqual([])
  await expect.poll(() => cloud.clients.size).toBe(0)
})

test('after a lock-out no phone is listened for', async () => {
  const { bridge, start, cloud } = await subscribed()
  await bridge.close()
  await expect.poll(() => cloud.clients.size).toBe(0)
  const again = await start()
  await expect.poll(() => cloud.clients.size).toBe(1)
  await again.close()
  await expect.poll(() => cloud.clients.size).toBe(0)
  await start('others')
  expect(cloud.clients.size).toBe(0)
})

test.each([
  ['http:', '127.0.0.1'],
  ['https:', '127.0.0.1'],
  ['https:', 'localhost'],
  ['https:', '[::ffff:127.0.0.1]'],
])('with a real cloud, a push service at %s//%s is never asked', async (scheme, host) => {
  const asked = vi.fn()
  const { service, alarm } = await subscribed({
    settings: { searchAddress: '0.0.0.0' },
    endpointOf: (url) => url.replace('http:', scheme).replace('127.0.0.1', host),
  })
  service.server.on('connection', asked)
  await alarm()
  await new Promise((resolve) => setTimeout(resolve, 300))
  expect(asked).not.toHaveBeenCalled()
})
