/*
 * Tests the change to local mode with faked sockets and a clock wound by hand. Each test lets
 * switchOffline begin, plays the server's part through core.socket(), and only then awaits the
 * outcome.
 */
import { expect, test } from 'vitest'
import { settings } from '@/settings'
import { pass, startCore, type Core } from '../core/startCore'

/**
 * The & must be escaped in the socket's address: a&b becomes home=a%26b.
 */
const GATEWAY = { id: 'a&b', type: 'knx', address: '10.0.0.2' }
const ACKNOWLEDGEMENT = JSON.stringify({ action: 'login2', payload: { gwtype: 1 } })

async function waitForGateway() {
  const core = await startCore()
  const { switchOffline } = await import('@/utils/accounts/modeSwitch')
  const leaving = new AbortController()
  // The pending promise goes out inside an object. Returned bare, this async function would wait
  // for it, and no test could act in between.
  const switching = switchOffline(GATEWAY, leaving.signal)
  return { core, leaving, switching }
}

test('nothing is stored before the gateway has acknowledged, and all of it then', async () => {
  const { core, switching } = await waitForGateway()
  const stored = () => ['urlType', 'isOnline', 'localUrl', 'localUrlCon'].map(core.storage.get)
  core.socket().onOpen()
  expect(stored().filter(Boolean)).toEqual([])

  core.socket().onMessage(ACKNOWLEDGEMENT)
  await switching
  expect(stored()).toEqual([
    'local',
    'offline',
    'http://10.0.0.2:8180',
    'ws://10.0.0.2:8182/cloud/dws?home=a%26b',
  ])
  // Twice the 10 s after which an unanswered switch gives up, so a limit left running would show
  // here.
  await pass(20_000)
  expect(core.socket()).toMatchObject({ url: core.storage.get('localUrlCon'), isClosed: false })
})

test.each<[string, (core: Core, leaving: AbortController) => unknown]>([
  ['a refusal', (core) => core.socket().onClose()],
  ['10 s of silence', () => pass(10_000)],
  ['leaving', (_, leaving) => leaving.abort()],
  [
    'the acknowledgement of another server',
    (core) => {
      // The acknowledgement now arrives on the connection opened here, so the switch must still
      // run into its limit.
      core.session.connect()
      core.socket().onMessage(ACKNOWLEDGEMENT)
      return pass(10_000)
    },
  ],
])('%s leads back to the unchanged choice', async (_, happen) => {
  const { core, leaving, switching } = await waitForGateway()
  await happen(core, leaving)
  await switching
  expect(core.toastText()).toBe('请求超时！')
  expect(core.fakes.sockets.filter(({ isClosed }) => !isClosed)).toMatchObject([
    { url: settings.cloudSocketUrl },
  ])

  // An acknowledgement that comes too late must not change the mode any more.
  core.socket().onMessage(ACKNOWLEDGEMENT)
  expect([core.session.urlType, core.session.user.online]).toEqual(['default', true])
})
