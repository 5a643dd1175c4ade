/*
 * Plays push notifications into the app and looks at which pages open. `listening` starts a core,
 * registers the handlers and adds `notify`, which delivers its payloads back to back and then lets
 * pending work finish. Tapped alarms wait 5 s, while calls open at once, so the tests differ in
 * how far they move the clock.
 */
import { describe, expect, test } from 'vitest'
import { pass, SIGNED_IN, startCore } from './startCore'

const alarm = { action: 'push_alarmInfo', time: '09:03', alarm_info: { equipment_id: 5 } }
/**
 * The room contains `&exit=0` on purpose: put into a page address without encoding, it would add
 * an `exit` parameter of its own.
 */
const call = { action: 'push_webrtc', alarm_info: { room: 'r&exit=0', inviteID: 7 } }
/**
 * Page parameters are text, so the number 7 comes out as '7'.
 */
const ids = { rid: 'r&exit=0', inviteID: '7' }

async function listening(stored?: Record<string, unknown>) {
  const core = await startCore({ ...SIGNED_IN, ...stored })
  const notifications = await import('@/utils/notifications')
  notifications.listenToNotifications()
  function notify(type: 'click' | 'receive', ...payloads: unknown[]) {
    for (const payload of payloads) core.fakes.notify[type]({ payload })
    return pass()
  }
  return { ...core, ...notifications, notify }
}

describe('alarms', () => {
  test('a tapped one opens its page after 5 s, or is handed to the page that is there by then', async () => {
    const core = await listening()
    const handed = core.collect('alarmInfo')
    const later = { ...alarm, time: '09:04' }
    // Both alarms wait out the same 5 s. The first opens the page, and the second then finds it
    // open and is handed over.
    await core.notify('click', alarm, later)
    await pass(4999)
    expect(core.openPages()).toHaveLength(1)
    await pass(1)
    expect(core.openPages().slice(1)).toEqual([['alarmPage', { info: alarm }]])
    expect(handed).toEqual([later])
  })

  // Only an entry with the same id and a status of false silences. Ids match as text or number, an
  // entry without a status silences nothing, and a damaged filter counts as none.
  test.each([
    [[{ id: '5', status: false }], false],
    [[{ id: 5, status: true }], true],
    [[{ id: 6, status: false }], true],
    [[null, { id: 5 }], true],
    ['damaged', true],
  ])('with the filter %j it shows: %s', async (AlarmPush, shows) => {
    const core = await listening({ AlarmPush })
    await core.notify('click', alarm)
    await pass(5000)
    expect(core.frontRoute() === '/pages/user/alarmPage').toBe(shows)
  })

  test('the filter keeps one entry for each device', async () => {
    const other = { id: 6, status: false }
    const core = await startCore({ AlarmPush: [{ id: '5', status: false }, other] })
    const { alarmFilter } = await import('@/utils/alarms')
    alarmFilter.set(5, true)
    // The entry for '5' is replaced, not joined by a second one: the new entry goes to the end
    // with a numeric id.
    expect(core.storage.get('AlarmPush')).toEqual([other, { id: 5, status: true }])
  })
})

describe('calls', () => {
  test('a received one opens over the page, once however often it rings', async () => {
    const core = await listening()
    await core.notify('receive', call, call)
    expect(core.openPages()).toEqual([
      ['login', {}],
      ['answerPhone', { ...ids, exit: '1' }],
    ])
  })

  test('one that comes during another is shown after it', async () => {
    const core = await listening()
    // The invitation number is the same as in the first call, so the room has to tell the two
    // apart.
    const next = { ...call, alarm_info: { room: 'next', inviteID: 7 } }
    // The third notice repeats the call that is on the screen and must not queue up behind `next`.
    await core.notify('receive', call, next, call)
    expect(core.openPages()).toHaveLength(2)
    await core.goBack()
    await pass()
    expect(core.openPages().slice(1)).toEqual([['answerPhone', { ...ids, rid: 'next', exit: '1' }]])
  })

  test('a tapped one is the only page', async () => {
    const core = await listening()
    await core.notify('click', call)
    // `exit` is '0' here and '1' when the call opened over another page, so the page can tell
    // whether there is one beneath it.
    expect(core.openPages()).toEqual([['answerPhone', { ...ids, exit: '0' }]])
  })

  test.each(['answerPhone', 'webRTCView', 'iOSWebRTCView'])('none disturbs %s', async (page) => {
    const core = await listening()
    await core.openPage(`/pages/home/webrtc/${page}`)
    await core.notify('receive', call)
    await core.notify('click', call)
    expect(core.openPages()).toEqual([
      ['login', {}],
      [page, {}],
    ])
  })
})

test('a received alarm and damaged notices only clear the notification area', async () => {
  const core = await listening()
  const damaged = [
    undefined,
    'text',
    { action: 'push_alarmInfo' },
    { action: 'push_webrtc', alarm_info: null },
    { action: 'push_webrtc', alarm_info: { room: {}, inviteID: 7 } },
    { ...call, action: 'other' },
  ]
  // Forgets the calls made during the start, so that the count below covers only these notices.
  core.fakes.push.clear.mockClear()
  await core.notify('receive', alarm, ...damaged)
  await core.notify('click', ...damaged)
  // Longer than the 5 s that a tapped alarm waits, so a page that opens late would be noticed.
  await pass(60_000)
  expect(core.openPages()).toEqual([['login', {}]])
  // Seven received notices, the alarm and six damaged ones, and the same six tapped make 13.
  expect(core.fakes.push.clear).toHaveBeenCalledTimes(13)
})

describe('the client id', () => {
  test('is asked for until it is known, and a failure to send it is only logged', async () => {
    const core = await listening()
    // The answer is the text 'null', not null itself, and it must not be stored as an id.
    core.fakes.push.getClientId.mockResolvedValueOnce('null').mockResolvedValueOnce('null')
    await core.getClientId()
    await pass(2999)
    expect(core.storedClientId()).toBe('')
    await pass(1)
    expect(core.fakes.requests).toMatchObject([{ data: { cid: 'cid-1' } }])
    await core.request().fail()
    // There is no toast, since the user didn't ask for this request and can do nothing about it.
    expect([core.toastText(), core.fakes.logged.at(-1)?.[0]]).toEqual([undefined, '[用户CID发送Error]'])
  })

  // An empty token or a login marked as not online is enough to hold the request back, while the
  // id is still stored for later.
  test.each([{ 'request-token': '' }, { loginInfo: { online: false } }])(
    'is kept but not sent with %j',
    async (stored) => {
      const core = await listening(stored)
      await core.getClientId()
      expect([core.storedClientId(), core.fakes.requests]).toEqual(['cid-1', []])
    },
  )
})
