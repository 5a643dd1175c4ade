/*
 * Plays door-intercom calls from the first ring to the hang-up in a browser page, against a
 * simulated switchboard that logs what the app sends. A typical test opens the app on BELOW, lets
 * the board ring, acts on the call page and then judges both ends: the message names in
 * `received`, and the tracks and peers noted in the page. watchMedia has to run before a call is
 * answered, because it can't note what was opened earlier, and expectAllOff reads its record.
 * answer empties the message log before it rings, so later checks speak of the newest call.
 */
import type { Control } from '../../simulator'
import { STATION_ID, switchboardOf } from '../../simulator/core/switchboard'
import { aimAt, expect, holdAnimations, tapAt, test, type App } from '../kit'
import { ringFromStation } from './doorStation'
import { picturesIn } from './video'

/**
 * The page that lies under the call page. A test that starts here can tell by `data-route` that
 * the call page is gone.
 */
const BELOW = '/pages/user/video_income'
const CONNECTING = { timeout: 20_000 }

declare global {
  // Exists in the page once watchMedia has run; an evaluate that reads it earlier throws.
  interface Window {
    media: { tracks: MediaStreamTrack[]; peers: RTCPeerConnection[] }
  }
}

/** Notes every track and peer that the app opens; `refused` plays a user who allows nothing. */
function watchMedia(app: App, refused = false) {
  // The callback runs in the browser and can't see this closure, so `refused` is passed in as an
  // argument. A full page load would drop the patches.
  return app.page.evaluate((refused) => {
    const { tracks, peers } = (window.media = { tracks: [], peers: [] } as Window['media'])
    // Kept before it is replaced, and bound, because a browser rejects getUserMedia without its
    // MediaDevices as `this`.
    const capture = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
    // Every permission query says 'denied', so asking first and simply trying to capture give the
    // app the same answer.
    if (refused) navigator.permissions.query = async () => ({ state: 'denied' }) as PermissionStatus
    navigator.mediaDevices.getUserMedia = async (constraints) => {
      if (refused) throw new DOMException('Refused', 'NotAllowedError')
      const stream = await capture(constraints)
      tracks.push(...stream.getTracks())
      return stream
    }
    // The `extends` clause is evaluated before the assignment, so the base is still the browser's
    // own class and not this one.
    window.RTCPeerConnection = class extends RTCPeerConnection {
      constructor(configuration?: RTCConfiguration) {
        super(configuration)
        peers.push(this)
      }
    }
  }, refused)
}

async function expectAllOff(app: App, control: Control) {
  await expect(app.front).toHaveAttribute('data-route', BELOW)
  // Read once and not polled: when the page below is in front again, camera and connection must
  // already be off.
  const states = await app.page.evaluate(() => [
    ...window.media.tracks.map((track) => track.readyState),
    ...window.media.peers.map((peer) => peer.signalingState),
  ])
  // Sets leave the number of tracks and peers open: ['ended', 'ended', 'closed'] passes, while one
  // 'live' track adds a third member and fails. A run that opened no camera or no peer fails too.
  expect(new Set(states)).toEqual(new Set(['ended', 'closed']))
  await expect.poll(() => switchboardOf(control.world).apps.size).toBe(0)
}

const received = (control: Control) => switchboardOf(control.world).received.map(({ eventName }) => eventName)

/**
 * Comes back once the app shows the call and has reported into the room. The room is returned so
 * that a test can look for it in later messages; 'click' stands for a call opened from a tapped
 * notification.
 */
async function ring(app: App, control: Control, type?: 'click') {
  await control.waitForPhone()
  const board = switchboardOf(control.world)
  // Index of the next message, taken before the ring, so the poll below can't be satisfied by the
  // report of an earlier call.
  const before = board.received.length
  const room = board.ring(type)
  await expect(app.text('来自于门铃机的呼叫')).toBeVisible()
  await expect.poll(() => board.received[before]).toEqual({ eventName: '__wait_jion_room', data: { room } })
  return room
}

async function answer(app: App, control: Control) {
  switchboardOf(control.world).received.length = 0
  await ring(app, control)
  await app.button('接听').click()
  await expect.poll(() => received(control), CONNECTING).toContain('__join')
}

test.for([
  { size: 'phone', android: true },
  { size: 'pad', android: false },
] as const)(
  '%o: a visitor is seen, let in and bidden goodbye',
  async (options, { start, control, simulator }) => {
    const app = await start({ ...options, route: BELOW })
    await watchMedia(app)
    const station = await ringFromStation(app, simulator)
    // A hasty second tap lands on the call page's "挂断".
    await app.button('接听').click()
    await expect(app.button('门禁')).toBeVisible()
    // `detail` 2 marks the second click of a quick pair. The call has to survive it, which the
    // pictures running both ways below prove.
    await app.button('挂断').dispatchEvent('click', { detail: 2 })

    const visitor = app.css('video')
    await expect.poll(() => picturesIn(visitor), CONNECTING).toBeGreaterThan(3)
    await expect.poll(() => picturesIn(station.locator('video')), CONNECTING).toBeGreaterThan(3)
    await expect(app.text('正在建立通话连接...')).toBeHidden()
    if (!options.android) {
      const volume = () => visitor.evaluate((video: HTMLVideoElement) => video.volume)
      expect(await volume()).toBeLessThan(1)
      await app.tap('免提')
      await expect(app.picture('handfree-on')).toBeVisible()
      expect(await volume()).toBe(1)
    }

    // One question is cancelled and two are confirmed, hence two openings at the station and two
    // '__msg' in the log.
    await app.tapEach('门禁', '取消', '门禁', '确定', '门禁', '确定')
    await expect(station.locator('#door')).toHaveText('门已打开 2 次')
    // Both clicks aim at the same button, yet the list below allows a single '__leave'.
    await app.button('挂断').dblclick()
    await expect(station.getByRole('status')).toHaveText('对方已挂断')
    await expectAllOff(app, control)
    expect(received(control).filter((name) => ['__msg', '__leave'].includes(name))).toEqual([
      '__msg',
      '__msg',
      '__leave',
    ])
  },
)

test.for([true, false])(
  'android %s: a visitor whose connection dies is seen no longer, and the call ends',
  async (android, { start, control, simulator }) => {
    const app = await start({ android, route: BELOW })
    await watchMedia(app)
    await ringFromStation(app, simulator)
    await app.button('接听').click()
    const title = app.text('正在建立通话连接...')
    // A readyState of 2 or more means that there is data for the current moment, and a width above
    // 0 that it holds a picture.
    const hasPicture = () =>
      app.css('video').evaluate((video: HTMLVideoElement) => video.readyState > 1 && video.videoWidth > 0)
    await expect.poll(hasPicture, CONNECTING).toBe(true)
    await expect(title).toBeHidden()

    // A browser takes half a minute to notice.
    const report = (state: RTCPeerConnectionState) =>
      app.page.evaluate((state) => {
        const peer = window.media.peers[0]!
        // connectionState is a getter on the prototype, so an own property hides it.
        // `configurable` lets the next report define it again.
        Object.defineProperty(peer, 'connectionState', { value: state, configurable: true })
        // Defining the property fires nothing by itself, so the app would not notice the change
        // without this event.
        peer.dispatchEvent(new Event('connectionstatechange'))
      }, state)
    await report('disconnected')
    await app.wind(5000)
    await expect(title).toBeVisible()
    expect(await hasPicture()).toBe(false)

    // The same peer recovers, so the picture has to return within the running call.
    await report('connected')
    await expect.poll(hasPicture).toBe(true)
    await expect(title).toBeHidden()

    await report('failed')
    await app.expectToast('通话连接失败!')
    await expectAllOff(app, control)
    expect(received(control)).toContain('__leave')
  },
)

test.for([true, false])(
  'android %s: a door that cannot be reached says so, and never opens late',
  async (android, { start, control }) => {
    const app = await start({ android, route: BELOW })
    const { apps } = switchboardOf(control.world)
    await answer(app, control)
    await app.stopClock()
    await app.tap('门禁')
    // The wait begins before the sockets are cut, because an event that has already fired would be
    // missed.
    const isLost = app.page.waitForEvent('console', (line) => line.text().includes('WebRTC与服务器断开'))
    apps.forEach((socket) => socket.terminate())
    await isLost
    // The question was open when the line broke, so confirming it finds no connection and must end
    // in an error.
    await app.tap('确定')
    await app.expectToast('开门失败，请重试')

    const isBack = app.page.waitForEvent('console', (line) => line.text().includes('RTC服务连接成功'))
    await app.wind(3000)
    await isBack
    await app.tapEach('门禁', '确定', '挂断')
    await expect.poll(() => received(control)).toContain('__leave')
    // The door was confirmed twice, once offline and once after the reconnect. A single '__msg'
    // shows that the failed one was not kept and sent later; waiting for '__leave' first gives a
    // late one time to show up.
    expect(received(control).filter((name) => name === '__msg')).toHaveLength(1)
    expect(await app.toasts()).toEqual([])
  },
)

test.for([true, false])(
  'android %s: every other way out puts the camera out too',
  async (android, { start, control }) => {
    const app = await start({ android, route: BELOW })
    const board = switchboardOf(control.world)
    // Installed once for four calls. The record keeps growing, so each expectAllOff also checks
    // the tracks and peers of the calls before.
    await watchMedia(app)

    await answer(app, control)
    await app.back()
    await expectAllOff(app, control)
    expect(received(control)).not.toContain('__leave')

    await answer(app, control)
    // Leaves the door question open, so that the visitor's hang-up has to take the dialog away
    // along with the call.
    await app.tap('门禁')
    board.hangUp()
    board.tellApps('__cancel')
    await app.expectToast('对方已挂断')
    await expectAllOff(app, control)
    await expect(app.dialog).toBeHidden()
    expect(received(control)).not.toContain('__leave')

    await answer(app, control)
    // This candidate is incomplete and must not end the call by itself: the toast awaited is the
    // one of the '__error' that follows.
    board.tellApps('__ice_candidate', { label: 'x' })
    board.tellApps('__error', { msg: '门铃机忙' })
    await app.expectToast('门铃机忙')
    await expectAllOff(app, control)

    await answer(app, control)
    // Such an sdp can't be parsed. The failure is on the app's side here, so the station has to be
    // told with '__leave'.
    board.tellApps('__offer', { sdp: 'nonsense' })
    await app.expectToast('通话连接失败!')
    await expectAllOff(app, control)
    expect(received(control)).toContain('__leave')
  },
)

test('ringing ends once, by a decline or by the visitor', async ({ start, control }) => {
  const app = await start({ route: BELOW })
  const board = switchboardOf(control.world)
  const room = await ring(app, control)
  await app.tap('挂断')
  await expect(app.front).toHaveAttribute('data-route', BELOW)
  const data = { fromID: await app.stored('userclientid'), userID: STATION_ID, room }
  await expect.poll(() => board.received.at(-1)).toEqual({ eventName: '__reject', data })

  await ring(app, control)
  await app.stopClock()
  // Text that can't be parsed must be passed over, with the socket still working for the messages
  // after it.
  board.apps.forEach((socket) => socket.send('[not json'))
  board.hangUp()
  board.tellApps('__leave')
  await app.expectToast('对方已取消通话!')
  await app.wind(1600)
  // For a while the ended call stays on screen with its button disabled, so nobody can answer it;
  // five seconds later the page is gone.
  await expect(app.button('接听')).toBeDisabled()
  await app.wind(5000)
  await expect(app.front).toHaveAttribute('data-route', BELOW)
  expect(await app.toasts()).not.toContain('对方已挂断!')
})

test('a visitor who rings twice is heard, and one who left unheard rings on no longer', async ({
  start,
  control,
}) => {
  const app = await start({ route: BELOW })
  const board = switchboardOf(control.world)
  await ring(app, control)
  // A new ring replaces the one on screen: the toast belongs to the old call, and the enabled
  // button to the new one.
  board.ring()
  await app.expectToast('对方已取消通话!')
  await expect(app.button('接听')).toBeEnabled()

  await app.settle()
  await app.stopClock()
  const isLost = app.page.waitForEvent('console', (line) => line.text().includes('WebRTC与服务器断开'))
  board.apps.forEach((socket) => socket.terminate())
  // The visitor leaves while the app has no socket, so the app can learn of it only after it has
  // reconnected.
  board.hangUp()
  await isLost
  await app.wind(3000)
  await app.expectToast('通话已取消或已结束!')
  await app.wind(2000)
  await expect(app.front).toHaveAttribute('data-route', BELOW)
})

test('an iPhone whose camera fails leaves the call to the other phones', async ({ start, control }) => {
  const app = await start({ route: BELOW })
  await watchMedia(app, true)
  await ring(app, control)
  await app.tap('接听')
  await app.expectToast('未授权摄像头权限或麦克风权限!')
  await expect(app.front).toHaveAttribute('data-route', BELOW)
  // Compares the whole log: a '__reject', '__join' or '__leave' from this phone would fail here.
  expect(received(control)).toEqual(['__wait_jion_room'])
})

test('a call from a tapped notification leaves the app', async ({ start, control }) => {
  const app = await start()
  await ring(app, control, 'click')
  await app.tapEach('接听', '门禁', '取消', '挂断')
  await expect.poll(() => app.page.url()).toBe('about:blank')
  expect(received(control)).toContain('__leave')
})

test('a visitor who rings again is heard, though the first ring was tapped', async ({ start, control }) => {
  const app = await start()
  await ring(app, control, 'click')
  const room = switchboardOf(control.world).ring()
  await app.expectToast('对方已取消通话!')
  // The app has to report into the room of the second ring, not stay with the one from the
  // notification.
  await expect
    .poll(() => switchboardOf(control.world).received.at(-1))
    .toEqual({ eventName: '__wait_jion_room', data: { room } })
  await app.tap('挂断')
  await expect(app.role('tab', '客厅')).toBeVisible()
})

test('without permission the user is asked, and an answered call ends silently', async ({
  start,
  control,
}) => {
  const app = await start({ android: true, route: BELOW })
  await watchMedia(app, true)
  await ring(app, control)
  await expect(app.dialog).toContainText('音视频通话需要先设置允许摄像头和麦克风权限。')
  await app.tap('不允许')
  await expect(app.front).toHaveAttribute('data-route', BELOW)
  await expect.poll(() => received(control)).toContain('__reject')

  await ring(app, control)
  await app.tapEach('允许', '接听')
  await app.expectToast('未授权摄像头权限或麦克风权限!')
  await app.wind(3000)
  await expect(app.front).toHaveAttribute('data-route', BELOW)
  // The first call was declined with a message. The second was allowed and answered, but capture
  // still throws, and it adds nothing after its '__wait_jion_room'.
  expect(received(control)).toEqual(['__wait_jion_room', '__reject', '__wait_jion_room'])
})

test('an alarm over the permission question does not decline the call', async ({ start, control }) => {
  const app = await start({ android: true, route: BELOW })
  await watchMedia(app, true)
  await ring(app, control)
  await expect(app.button('不允许')).toBeVisible()
  control.alarm()
  await expect(app.front).toHaveAttribute('data-route', '/pages/user/alarmPage')
  await app.tap('关闭')
  await expect(app.button('不允许')).toBeVisible()
  expect(received(control)).toEqual(['__wait_jion_room'])
})

test('alarms below and above a call are all seen', async ({ start, control }) => {
  const app = await start({ route: BELOW })
  const card = app.role('alertdialog', '告警')
  control.alarm('厨房烟感')
  await expect(card).toContainText('厨房烟感')
  await ring(app, control)
  control.alarm('厨房水浸')
  await expect(card).toContainText('厨房水浸')
  control.alarm('厨房燃气')
  await expect(card).toContainText('厨房燃气')
  // Closes the alarm above the call, then the call itself, which uncovers the first alarm that had
  // been waiting below.
  await app.tapEach('关闭', '挂断')
  await expect(card).toContainText('厨房烟感')

  // A call from a tapped notification would leave the app.
  await app.tap('关闭')
  await ring(app, control, 'click')
  control.alarm()
  await expect(card).toContainText('厨房水浸')
  switchboardOf(control.world).hangUp()
  await expect(app.page.locator('[data-route="/pages/index/index"]')).toHaveCount(1)
  await expect(card).toContainText('厨房水浸')
})

test('"接听" takes a tap at once, also where a finger has just tapped', async ({ start, control }) => {
  const app = await start({ route: BELOW, touch: true })
  await ring(app, control)
  // Measured in a first call that is then declined, so that the same point can be tapped on the
  // page below and again on the next call.
  const spot = await aimAt(app.button('接听'))
  await app.tap('挂断')
  await expect(app.front).toHaveAttribute('data-route', BELOW)
  await aimAt(app.button('添加地址'))

  await holdAnimations(app.page)
  await tapAt(app.page, spot)
  await ring(app, control)
  await expect(app.button('接听')).toBeEnabled()
  await tapAt(app.page, spot)
  await expect.poll(() => received(control), CONNECTING).toContain('__join')
})
