/*
 * Follows a session from signing in, through changes of home and of server, to the ways out. Each
 * test starts its own core with chosen stored values, drives the session, and then reads the
 * outcome from the user record, the storage and the fake sockets. The fakes record each socket and
 * request, so the tests can tell a replaced connection from one that was merely closed.
 */
import { describe, expect, test } from 'vitest'
import { settings } from '@/settings'
import type { HomeChange, WayOut } from '@/utils/sessionRules'
import { pass, SIGNED_IN, startCore, type Core } from './startCore'

const OF_THE_HOME = ['equipment_online', 'currentFloor', 'currentRoom', 'sceneFloor', 'sceneRoom']
/**
 * Each key gets a value here, so one that reads undefined afterwards was removed by the action
 * under test.
 */
const LIVED_IN = { ...SIGNED_IN, ...Object.fromEntries(OF_THE_HOME.map((key) => [key, 1])) }
const context = { token: 'new', home: 'H2', home_role: 1, role: 10, gw_type: 1 }

/**
 * The result keeps the order of OF_THE_HOME, which lets toEqual compare it with the expected lists
 * directly.
 */
const forgotten = (core: Core) => OF_THE_HOME.filter((key) => core.storage.get(key) === undefined)

describe('signing in', () => {
  test('builds the login record anew and keeps the password out of it', async () => {
    // The stray `left` would fail the toEqual below if the old record were merged into the new one
    // instead of being replaced.
    const { session, storage } = await startCore({ loginInfo: { online: false, left: 'over' } })
    expect(session.signIn('139', 'secret', { ...context, user_id: 7, logo: '' })).toBe(true)
    expect(storage.get('loginInfo')).toEqual({
      ...{ user: '139', online: true, role: 10, gwType: 'knx', home_role: 1 },
      ...{ user_id: 7, logo: '', home: 'H2', debugging: true },
    })
    expect([session.token, await session.rememberedPassword()]).toEqual(['new', 'secret'])
  })

  test('a reply without a token signs nobody in', async () => {
    const { session } = await startCore({})
    expect(session.signIn('139', 'secret', { home: 'H2' })).toBe(false)
    expect([session.isLogin, await session.rememberedPassword()]).toEqual([false, ''])
  })

  // A string, null and an object with fields of the wrong types: all three must read as no rights
  // and an empty home rather than throw.
  test.each(['text', null, { home_role: {}, role: 'x', home: [] }])(
    'the record %j grants nothing',
    async (loginInfo) => {
      const { session } = await startCore({ loginInfo })
      expect([session.isAdmin, session.isEngineer, session.user.home]).toEqual([false, false, ''])
    },
  )
})

describe('a change of home', () => {
  const onlineMap = ['equipment_online']

  // The stored user has role 1, home_role 3 and gwType wifi; the reply brings role 10, home_role 1
  // and gw_type 1, which reads as knx. So "create" ends with the reply's role 10 and wifi, while
  // "switch" keeps role 1 and ends with the reply's role, 10, as its home_role.
  test.each<[HomeChange, string, home_role: number, gwType: string, role: number, forgets: string[]]>([
    ['default', 'phone', 1, 'knx', 1, []],
    ['join', 'pad', 1, 'knx', 1, []],
    ['create', 'phone', 1, 'wifi', 10, onlineMap],
    ['create', 'pad', 1, 'wifi', 10, []],
    ['switch', 'phone', 10, 'knx', 1, OF_THE_HOME],
    ['switch', 'pad', 10, 'knx', 1, onlineMap],
    ['delete', 'phone', 1, 'knx', 1, OF_THE_HOME],
    ['delete', 'pad', 1, 'knx', 10, []],
    ['handOver', 'phone', 1, 'knx', 1, onlineMap],
  ])('%s on a %s', async (change, size, home_role, gwType, role, forgets) => {
    const core = await startCore(LIVED_IN, size)
    // Connecting first opens a socket with the old token, so the change has something to close and
    // replace.
    core.session.connect()
    // The last argument is the token that the session had when the change was asked for. It still
    // matches here, so the reply is taken.
    expect(core.session.applyHomeContext(change, context, 'old')).toBe(true)
    expect(core.session.user).toMatchObject({ user: '138', home: 'H2', home_role, gwType, role })
    expect(forgotten(core)).toEqual(forgets)
    expect(core.fakes.sockets).toMatchObject([
      { token: 'old', isClosed: true },
      { token: 'new', isClosed: false },
    ])
  })

  test('without a home the socket is closed and stays so', async () => {
    const core = await startCore()
    core.session.connect()
    core.session.applyHomeContext('delete', { ...context, home: '' }, 'old')
    // A minute of fake time gives a reconnect the chance to show up as a second entry in the list.
    await pass(60_000)
    expect(core.fakes.sockets).toMatchObject([{ isClosed: true }])
  })

  // In the first two cases the session has moved on from the token 'old' before the reply arrives;
  // in the third the token still fits, but the reply brings no new one.
  test.each<[string, (core: Core) => unknown, object]>([
    ['comes after the logout', (core) => core.session.end('logout'), context],
    [
      "comes after somebody else's login",
      (core) => core.session.signIn('139', 'x', { token: 'his' }),
      context,
    ],
    ['has no token', () => {}, { home: 'H2' }],
  ])('a reply that %s changes nothing', async (_name, meanwhile, reply) => {
    const core = await startCore()
    await meanwhile(core)
    // Read after `meanwhile`, so that the changes made by the logout or the other login are not
    // blamed on the late reply.
    const before = [core.session.token, core.session.user]
    expect(core.session.applyHomeContext('switch', reply, 'old')).toBe(false)
    expect([core.session.token, core.session.user]).toEqual(before)
    expect(core.fakes.sockets).toEqual([])
  })
})

test('requests and the socket follow the choice of server at once', async () => {
  const core = await startCore({ ...SIGNED_IN, urlType: 'testUrl' })
  // Sends a request and connects anew on each call, then reads the latest of both. Cutting off the
  // request's path leaves the bare server address.
  const addresses = () => {
    void core.cloudApi.getDeviceList({})
    core.session.connect()
    return [core.request().url.replace('/equipment/list', ''), core.socket().url]
  }
  expect(addresses()).toEqual([settings.testCloudUrl, settings.testCloudSocketUrl])

  // The ampersand in the id shows that the home is encoded in the socket's query: a&b becomes
  // a%26b.
  core.session.goOffline({ id: 'a&b', address: '10.0.0.2', type: 'knx' })
  expect(addresses()).toEqual(['http://10.0.0.2:8180', 'ws://10.0.0.2:8182/cloud/dws?home=a%26b'])
  expect(core.session.user).toMatchObject({ online: false, gwType: 'knx' })

  core.session.goOnline('0')
  expect(addresses()).toEqual([settings.cloudUrl, settings.cloudSocketUrl])
  expect(core.session.user).toMatchObject({ online: true, gwType: 'wifi' })
})

test.each<[WayOut, 'default' | 'testUrl', keepsAccount: boolean, isOnline: string, parameters: object]>([
  ['logout', 'default', true, 'online', { exit: 1 }],
  ['passwordChange', 'default', true, 'online', { exit: 1 }],
  ['serverSwitch', 'testUrl', true, 'offline', { exit: 1, change: 1 }],
  ['cancellation', 'default', false, 'online', { exit: 1 }],
])('the way out by %s', async (way, cloud, keepsAccount, isOnline, parameters) => {
  // Both stored values differ from most expected results: 'local' has to give way to the chosen
  // cloud, and 'offline' has to become 'online' except after a server switch.
  const core = await startCore({ ...LIVED_IN, urlType: 'local', isOnline: 'offline' })
  const { session } = core
  session.signIn('139', 'secret', context)
  session.connect()
  // With the main page open, the last check also shows that the login page replaces it instead of
  // lying on top.
  await core.openPage(session.mainFrame)

  await session.end(way, cloud)
  // Connecting after the end must open nothing, so the list below still holds the one closed
  // socket.
  session.connect()
  expect([session.isLogin, session.urlType, core.storage.get('isOnline')]).toEqual([false, cloud, isOnline])
  expect([session.user.user, await session.rememberedPassword()]).toEqual(
    keepsAccount ? ['139', 'secret'] : ['', ''],
  )
  expect(forgotten(core)).toEqual(keepsAccount ? ['equipment_online'] : [])
  expect(core.fakes.sockets).toMatchObject([{ isClosed: true }])
  expect(core.openPages()).toEqual([['login', parameters]])
})
