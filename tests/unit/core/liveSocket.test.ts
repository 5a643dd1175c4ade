/*
 * Drives the live connection through fake sockets and fake time, first its opening, retries and
 * closing, then what it does with incoming text. `connected` starts a signed-in core and opens its
 * first socket, after which a test plays the server by calling the socket's handlers. In these
 * tests `state` is true while no connection is open and false once one is. Counting the sockets
 * after a long `pass` shows whether a retry was still pending.
 */
import { describe, expect, test } from 'vitest'
import { settings } from '@/settings'
import { pass, SIGNED_IN, startCore, type Core } from './startCore'

async function connected(stored?: Record<string, unknown>) {
  const core = await startCore({ ...SIGNED_IN, ...stored })
  core.session.connect()
  core.socket().onOpen()
  return core
}

describe('staying in touch', () => {
  test('a lost connection is tried every 3 s with the token of the moment, until one opens', async () => {
    const core = await connected()
    const states = core.collect('socketConnect')
    core.socket().onClose()
    // The token changes while the retry is waiting, so the new socket shows that it is read at the
    // attempt and not when the connection was lost.
    core.storage.set('request-token', 'new')
    await pass(2999)
    expect([core.liveSocket.state, core.fakes.sockets.length]).toEqual([true, 1])

    await pass(1)
    expect(core.socket(1)).toMatchObject({ url: settings.cloudSocketUrl, token: 'new' })
    core.socket().onClose()
    await pass(3000)
    core.socket().onClose()
    await pass(3000)
    // The lost connection and two failed retries are closed; only the fourth socket is left to
    // open.
    expect(core.fakes.sockets.map(({ isClosed }) => isClosed)).toEqual([true, true, true, false])

    core.socket().onOpen()
    await pass(60_000)
    expect([core.liveSocket.state, core.fakes.sockets.length]).toEqual([false, 4])
    // Three closings give a single true: the state is told when it changes, not at each failed
    // attempt.
    expect(states).toEqual([true, false])
  })

  test.each<[string, (core: Core) => Promise<void>]>([
    ['the first attempt', async () => {}],
    ['a retry', (core) => (core.socket().onOpen(), core.socket().onClose(), pass(3000))],
  ])('%s may take 15 s, and then gives way to the next', async (_name, before) => {
    const core = await startCore()
    core.session.connect()
    await before(core)
    const living = () => core.fakes.sockets.filter(({ isClosed }) => !isClosed)
    const hanging = core.socket()
    await pass(14_999)
    expect(living()).toEqual([hanging])

    await pass(1)
    const slow = core.socket()
    // The next attempt starts in the same millisecond, without the 3 s that follow a closing.
    expect([hanging.isClosed, living()]).toEqual([true, [slow]])
    await pass(14_999)
    // Opening 1 ms before the limit must also stop the timer, or the socket would be replaced
    // during the next minute.
    slow.onOpen()
    await pass(60_000)
    expect([core.liveSocket.state, living()]).toEqual([false, [slow]])
  })

  test('a first connection that fails is tried again, and its opening ends a loading mask', async () => {
    const core = await startCore()
    const { showLoading } = await import('@/platform/feedback')
    showLoading('loading')
    core.session.connect()
    core.socket().onClose()
    await pass(3000)
    // A failed attempt leaves the mask up, since the user is still waiting for the connection.
    expect(core.maskTexts()).toEqual(['loading'])
    core.socket(1).onOpen()
    expect([core.liveSocket.state, core.maskTexts()]).toEqual([false, []])
  })

  test('an address that is not the stored choice is tried once', async () => {
    const core = await connected()
    let refusals = 0
    core.liveSocket.connect('ws://192.168.1.2:8182/cloud/dws', () => refusals++)
    core.socket().onClose()
    core.fakes.changeNetwork()
    await pass(60_000)
    // The two sockets are the one from `connected` and the single attempt. Neither the minute nor
    // the change of network adds a third, and the refusal is told once.
    expect([refusals, core.fakes.sockets.length, core.liveSocket.wsUrl]).toEqual([1, 2, ''])
  })

  test('nothing that an old connection says counts', async () => {
    const core = await connected()
    const frames = core.collect('socketResule')
    core.session.connect()
    core.socket(0).onOpen()
    expect(core.liveSocket.state).toBe(true)

    core.socket(1).onOpen()
    core.socket(0).onMessage('{"action":"login"}')
    // If this closing counted, a retry would add a third socket within the minute and `state`
    // would turn true.
    core.socket(0).onClose()
    await pass(60_000)
    expect(core.fakes.sockets.map(({ isClosed }) => isClosed)).toEqual([true, false])
    expect([core.liveSocket.state, frames]).toEqual([false, []])
  })

  test.each<[string, (core: Core) => void]>([
    ['open', () => {}],
    ['retrying', (core) => core.socket().onClose()],
  ])('closed while %s, it stays closed', async (_name, before) => {
    const core = await connected()
    before(core)
    core.liveSocket.close()
    // The closing event arrives after the deliberate close and must not be taken for a lost
    // connection. In the second case the retry that was already planned has to be cancelled as
    // well.
    core.socket().onClose()
    core.fakes.changeNetwork()
    await pass(60_000)
    expect(core.fakes.sockets.map(({ isClosed }) => isClosed)).toEqual([true])
    expect(core.liveSocket.state).toBe(true)
  })

  test('a change of network ends an attempt that hangs, and spares an open connection', async () => {
    const core = await startCore()
    core.session.connect()
    core.fakes.changeNetwork()
    await pass(3000)
    core.socket(1).onOpen()
    core.fakes.changeNetwork()
    expect(core.fakes.sockets.map(({ isClosed }) => isClosed)).toEqual([true, false])
  })
})

describe('frames', () => {
  test('what is no frame reaches nobody, and a damaged frame changes nothing', async () => {
    const core = await connected({ equipment_online: { A1: 0 } })
    const frames = core.collect('socketResule')
    // These are objects with an action, so they are relayed as they came, although their content
    // is of no use to storage or pages.
    const damaged = [
      '{"action":"unheard of"}',
      '{"action":"push_online","payload":null}',
      '{"action":"push_online","payload":{"onlineList":[1]}}',
      '{"action":"push_alarmInfo","payload":{"alarm_info":"x"}}',
    ]
    for (const text of ['PONG', 'pong', '', '{', 'null', '[]', ...damaged]) core.socket().onMessage(text)
    await pass()
    expect(frames).toEqual(damaged.map((data) => ({ data })))
    expect(core.storage.get('equipment_online')).toEqual({ A1: 0 })
    expect(core.openPages()).toHaveLength(1)
  })

  test('online states are merged before a screen gets them', async () => {
    const core = await connected({ equipment_online: { A1: 1, B2: 1 } })
    const { liveFrames } = await import('@/utils/liveFrames')
    let seen: unknown
    // The owner reads storage while it handles the frame, so a merge that came later would still
    // show A1 as 1. B2, which the frame doesn't mention, has to stay.
    liveFrames.claim(() => (seen = core.storage.get('equipment_online')))
    core.socket().onMessage('{"action":"push_online","payload":{"onlineList":{"A1":0}}}')
    expect(seen).toEqual({ A1: 0, B2: 1 })
  })

  test('the first alarm opens the page, the next is handed to it, a silenced one is only relayed', async () => {
    const core = await connected({ AlarmPush: [{ id: '9', status: false }] })
    const [frames, handed] = [core.collect('socketResule'), core.collect('alarmInfo')]
    // The bare percent sign is malformed in URI encoding, so the name only reaches the page intact
    // if it is encoded on the way.
    const alarm = (equipment_id: number) => ({ alarm_info: { equipment_id, equipment_name: '50%灯' } })
    // The filter holds '9' as text while the frame has the number 9, and they must match. Alarm 1
    // opens the page and alarm 2 finds it open.
    for (const id of [9, 1, 2]) {
      core.socket().onMessage(JSON.stringify({ action: 'push_alarmInfo', payload: alarm(id) }))
    }
    await pass()
    expect(core.openPages().slice(1)).toEqual([['alarmPage', { info: alarm(1) }]])
    expect(handed).toEqual([alarm(2)])
    expect(frames).toHaveLength(3)
  })
})
