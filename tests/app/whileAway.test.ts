// Alarms and rings on a phone whose app is closed, through a real browser's worker.
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Browser, Worker } from 'playwright-core'
import { afterAll, beforeAll, inject, onTestFinished } from 'vitest'
import { startBridge } from '../../bridge'
import type { Simulator } from '../../simulator'
import { switchboardOf } from '../../simulator/core/switchboard'
import { expect, test, type AppOptions } from '../kit'
import { launchBrowser } from '../kit/browser'
import { startPushService } from '../kit/pushService'
import { appsOn } from '../kit/stage'

let browser: Browser
beforeAll(async () => void (browser = await launchBrowser({ hasNotifications: true })))
afterAll(() => browser.close())

/** What the functions below find when they run in the worker. */
declare const self: EventTarget & {
  registration: ServiceWorkerRegistration
  clients: { openWindow(url: string): Promise<null> }
  opened: string[]
}
declare let lastShown: Promise<unknown>
declare function show(notice: object): Promise<void>
declare const WindowClient: { prototype: { focus(): Promise<unknown> } }
declare const NotificationEvent: new (type: string, init: { notification: Notification }) => Event

/** A phone that has subscribed to notifications by the first tap after its start. */
async function subscribedPhone(simulator: Simulator, options: AppOptions = {}) {
  // Each phone has a folder of its own, so the watches that one test leaves on disk can't reach
  // another.
  const folder = mkdtempSync(join(tmpdir(), 'notices-'))
  const file = join(folder, 'notices.json')
  const build = inject('buildFolder')
  const keptNotices = { file, household: 'ours' }
  const service = await startPushService()
  // Reads the same `keptNotices` that tests hand to `restartBridge`, so a bridge started later
  // finds the watches of the one before.
  const serve = () => startBridge({ root: build, settings: simulator.settings, keptNotices })
  const { prepare, close } = appsOn({ browser, simulator, build, serve })
  // The check for problems comes last: were it first, a failure would leave the push service
  // running and the folder on disk.
  onTestFinished(async () => {
    const problems = await close()
    service.close()
    rmSync(folder, { recursive: true })
    expect(problems).toEqual([])
  })

  const app = await prepare(options)
  // The push service has to be in place before the launch, because the app may turn to it as soon
  // as it runs.
  await service.serve(app.page)
  await app.launch()
  // Until the bridge has written its file there is nothing to parse, and that counts as no
  // watches.
  const watches = () => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).watches : [])
  await app.wind(5000)
  // The empty `then` keeps the registration, a live browser object, from being the result that is
  // sent back out of the page.
  await app.page.evaluate(() => navigator.serviceWorker.ready.then(() => {}))
  await app.settle()
  await app.tap('首页')
  // The subscription is complete when the bridge has written it down. Without this wait a test
  // could close the phone before anyone knows of it.
  await expect.poll(watches).toHaveLength(1)

  // Looked up at each call and not kept, so that a call gets the worker that the browser context
  // lists at that moment.
  const worker = () => app.page.context().serviceWorkers()[0] as Worker
  return {
    app,
    service,
    watches,
    keptNotices,
    /** Leaves the app as a phone that is put away. */
    close: () => app.page.goto('about:blank'),
    notifications: () =>
      worker().evaluate(async () => {
        // In turn with what is being shown, for the reason that the worker gives.
        const shown = lastShown.then(() => self.registration.getNotifications())
        // The read becomes the newest link of the worker's chain, so that what is queued behind
        // `lastShown` after this waits for it in turn.
        lastShown = shown
        // Title and body are joined by a line break, so a notice with an empty body reads as
        // "水浸\n".
        return (await shown).map(({ title, body }) => `${title}\n${body}`)
      }),
    /** What a push message does when it arrives. */
    show: (title: string) => worker().evaluate((title) => show({ title, body: '', tag: title }), title),
    /** Taps the notification. The browser lets no script open or focus a window without a real tap. */
    tap: (title: string) =>
      worker().evaluate(async (title) => {
        // Emptied at each tap, so `opened` tells what the latest tap alone has led to.
        self.opened = []
        // Notes the address and opens nothing. A test that expects a window must therefore start
        // the app itself with `restart`.
        self.clients.openWindow = async (url) => (self.opened.push(String(url)), null)
        WindowClient.prototype.focus = async function () {
          return this
        }
        // The title has to be on show at this moment. If it isn't, `find` gives undefined, and the
        // event can't be built from that, so the test fails here.
        const notification = (await self.registration.getNotifications()).find((one) => one.title === title)!
        self.dispatchEvent(new NotificationEvent('notificationclick', { notification }))
      }, title),
    opened: () => worker().evaluate(() => self.opened),
  }
}

/**
 * A dot matches no line break, so the title must end its line and the first line of the body must
 * end with the room. The time itself is left open.
 */
const ALARM = /^厨房水浸 溢水告警\n.*厨房\n发生时间/
const RING = '来自于门铃机的呼叫\n'

test('a closed phone hears an alarm, and its tap leads to the alarm page, once', async ({
  simulator,
  control,
}) => {
  const phone = await subscribedPhone(simulator)
  // The page is gone from here on, so whatever shows up next has come through the bridge and the
  // worker.
  await phone.close()
  control.alarm()
  await expect.poll(phone.notifications).toEqual([expect.stringMatching(ALARM)])
  control.alarm('玄关人体感应')
  await expect.poll(phone.notifications).toHaveLength(2)
  // Two alarms and a closed app, and still a single line to the simulator: the bridge must not
  // open another for each notice.
  expect(control.sockets()).toHaveLength(1)

  const { app } = phone
  const alarm = app.role('alertdialog', '告警')
  await phone.tap('厨房水浸 溢水告警')
  // No window of the app is left to focus, so the tap has to ask for a new one.
  await expect.poll(phone.opened).toEqual(['/'])
  await app.restart('splash')
  // First the newest that was missed, then the one that was tapped.
  await expect(alarm).toContainText('玄关人体感应')
  await app.wind(5000)
  await expect(alarm).toContainText('厨房水浸')
  // Once the app has shown both alarms itself, their notices must be cleared away.
  await expect.poll(phone.notifications).toEqual([])
  expect(control.sockets()).toHaveLength(1)

  // The second round checks the "once": the alarm that was missed is also the one that was tapped,
  // and after it is dismissed it must not come up again.
  await phone.close()
  control.alarm()
  await expect.poll(phone.notifications).toHaveLength(1)
  await phone.tap('厨房水浸 溢水告警')
  await app.restart('splash')
  await alarm.getByRole('button').click()
  await app.wind(5000)
  await expect(alarm).toBeHidden()
})

test('away from home, where nothing answers, alarms show at once, and a tap brings its own back', async ({
  simulator,
}) => {
  const { app, ...phone } = await subscribedPhone(simulator)
  await phone.close()
  // The bridge must let go of its port first, since the silent server listens on the very same
  // one.
  await app.stopBridge()
  // As mobile networks do, it takes what is meant for the home and never says a word.
  const silence = createServer().listen(Number(new URL(app.url).port), '127.0.0.1')
  onTestFinished(() => void silence.close())
  await phone.show('烟感')
  await phone.show('水浸')
  await phone.tap('烟感')
  // The tapped notice comes back with an explanation as its body and now stands last. The other
  // keeps its empty body, which shows that only the tapped one was touched.
  await expect
    .poll(phone.notifications)
    .toEqual(['水浸\n', '烟感\n现在连不上家中的电脑，请连上家里的网络后再点开。'])
  // With no answer from home there is no page to lead to, so no window may be asked for.
  expect(await phone.opened()).toEqual([])
})

test('a closed phone hears a ring until it is over, and its tap leads to the call alone', async ({
  simulator,
  control,
}) => {
  const board = switchboardOf(control.world)
  const phone = await subscribedPhone(simulator)
  await phone.close()
  board.ring()
  await expect.poll(phone.notifications).toEqual([RING])
  // An array given to `toMatchObject` must match in length too, so the switchboard may have
  // received this one message and no second.
  await expect.poll(() => board.received).toMatchObject([{ eventName: '__wait_jion_room' }])
  board.hangUp()
  // The list holds a single entry again: the notice of the end takes the place of the ring and
  // doesn't stand beside it.
  await expect.poll(phone.notifications).toEqual(['门铃机的呼叫已结束\n对方已取消通话!'])

  board.ring()
  // Looks for the ring among whatever is there, since the notice of the call before may or may not
  // still show.
  await expect.poll(phone.notifications).toContain(RING)
  await phone.tap('来自于门铃机的呼叫')
  await expect.poll(phone.opened).toEqual(['/'])
  await phone.app.restart('splash')
  await expect(phone.app.front).toHaveAttribute('data-route', '/pages/home/webrtc/answerPhone')
  // One element with a route means one page: the call has not been laid over a home page.
  expect(await phone.app.page.locator('[data-route]').count()).toBe(1)
})

test('nothing is sent while the app is in front, and a covered one is told of what came', async ({
  simulator,
  control,
}) => {
  const { app, service, notifications, show } = await subscribedPhone(simulator)
  // Raised while the app is in front, this alarm may show in the app alone. The count of one push
  // further down, after the second alarm, proves that it sent none.
  control.alarm()
  await expect(app.role('alertdialog', '告警')).toContainText('厨房水浸')
  await app.cover(true)
  control.alarm('玄关人体感应')
  await expect.poll(notifications).toHaveLength(1)
  expect(service.received).toHaveLength(1)
  const board = switchboardOf(control.world)
  board.ring()
  await expect.poll(notifications).toEqual([expect.stringContaining('玄关人体感应'), RING])

  // Coming to the front clears both notices, and the ring that came while the app was covered must
  // open the call page.
  await app.cover(false)
  await expect.poll(notifications).toEqual([])
  await expect(app.front).toHaveAttribute('data-route', '/pages/home/webrtc/answerPhone')
  board.hangUp()
  await app.expectToast('对方已取消通话!')
  // `show` runs in the worker directly and bypasses the push service, which is how a message can
  // arrive late without adding to `received`.
  await show('A message that was on its way when the app came to the front')
  await expect.poll(notifications).toEqual([])
  await app.stopBridge()
  await show('An alarm that the app can no longer hear of')
  // Gives the app time to find out that its bridge is gone. From then on it can't tell of an alarm
  // itself, so the notice has to stay.
  await app.wind(2000)
  expect(await notifications()).toHaveLength(1)
  // Still the two from before, one for the covered alarm and one for the ring. The end of the call
  // reached the app in front without a push.
  expect(service.received).toHaveLength(2)
})

test('alarms of one second stand side by side, and a tap leads to its own in the window that is open', async ({
  simulator,
  control,
}) => {
  const phone = await subscribedPhone(simulator)
  const { app } = phone
  await app.open('/pages/settings/settings', { page: 1 })
  await app.cover(true)
  control.alarm()
  // Raised right after the first, so that both fall close together. A tag made from the time alone
  // would let one notice replace the other.
  control.alarm('玄关人体感应')
  await expect.poll(() => phone.service.received).toHaveLength(2)
  await expect.poll(phone.notifications).toHaveLength(2)
  // The browser names the window that had the focus last first, and a policy is a window in the app's.
  await app.page
    .frameLocator('iframe')
    .locator('body')
    .evaluate(() => window.focus())
  await phone.tap('厨房水浸 溢水告警')
  await expect(app.role('alertdialog', '告警')).toContainText('厨房水浸')
  // An empty list means that the window already open was used and no second one was asked for.
  expect(await phone.opened()).toEqual([])
})

test('the mode that is on can be chosen again, though the bridge holds the line', async ({ simulator }) => {
  const { app } = await subscribedPhone(simulator)
  await app.tapEach('我的', '在线模式', '在线模式')
  await app.expectToast('在线模式切换成功!')
})

test('the bridge listens again after a restart, but not for a silenced device or a phone that has signed out', async ({
  simulator,
  control,
}) => {
  const { app, ...phone } = await subscribedPhone(simulator)
  // The app stores the id as the record has it, while the bridge's file lists it as a string,
  // hence the `String` below.
  const silenced = { id: control.record('玄关人体感应').equipment_id, status: false }
  await app.store('AlarmPush', [silenced])
  await expect.poll(phone.watches).toMatchObject([{ silenced: [String(silenced.id)] }])
  await phone.close()
  await app.stopBridge()
  // The old line must be seen to close. Otherwise `waitForSocket` could be content with it, and
  // the alarms would be raised before the new bridge listens.
  await expect.poll(() => control.sockets()).toEqual([])
  await app.restartBridge({ keptNotices: phone.keptNotices })
  await control.waitForSocket()
  // The silenced device goes first, so its notice would have had the longer time to appear by the
  // moment the list is compared as a whole.
  control.alarm('玄关人体感应')
  control.alarm()
  await expect.poll(phone.notifications).toEqual([expect.stringMatching(ALARM)])

  await app.restart('splash')
  await app.role('alertdialog', '告警').getByRole('button').click()
  await app.tapEach('我的', '退出登录', '确定')
  await expect.poll(phone.watches).toEqual([])
  // With its last watch gone the bridge has nobody to listen for, and must give up its line to the
  // simulator as well.
  await expect.poll(() => control.sockets()).toEqual([])
})

test('whoever opens the app only to sign out hears no more, however soon it is closed', async ({
  simulator,
}) => {
  const { app, watches } = await subscribedPhone(simulator)
  await app.restart()
  // With the clock stopped, work that the app puts off with a timer is not done. Signing out has
  // to end the watch without one.
  await app.stopClock()
  await app.tapEach('我的', '退出登录', '确定')
  await expect(app.front).toHaveAttribute('data-route', '/pages/login/login')
  // Read once and not polled: the watch must already be gone when the login page shows, since the
  // app may be closed right then.
  expect(watches()).toEqual([])
})

test('whoever signs out while the bridge is away gets no notifications once it is back', async ({
  simulator,
}) => {
  const { app, ...phone } = await subscribedPhone(simulator)
  // The page with the sign-out button is loaded while the bridge still answers, so only the
  // signing out itself happens without it.
  await app.tap('我的')
  await app.settle()
  await app.stopBridge()
  await app.tapEach('退出登录', '确定')
  await expect(app.front).toHaveAttribute('data-route', '/pages/login/login')
  // Away from home, the push service alone can be told.
  expect(await app.page.evaluate(() => sessionStorage.getItem('subscribed'))).toBeNull()
  await phone.close()
  await app.restartBridge({ keptNotices: phone.keptNotices })
  await app.restart('splash')
  await app.wind(5000)
  // The file still held the watch when the bridge came back, so it is the reopened app, now signed
  // out, that has to get it removed.
  await expect.poll(phone.watches).toEqual([])
})

test('an app that stays open subscribes anew when its push service has forgotten it, as soon as it can', async ({
  simulator,
  control,
}) => {
  const { app, service, watches, keptNotices } = await subscribedPhone(simulator)
  const { page } = app
  await app.cover(true)
  // 410 is the HTTP status for something gone for good. The alarm makes the bridge send a push,
  // and at this answer it must drop the watch.
  service.answerWith(410)
  control.alarm()
  await expect.poll(watches).toEqual([])

  // Set before the app is uncovered and lifted after ten seconds, so the app meets this state
  // first and must try again later. The page is not reloaded in between.
  await page.evaluate(() => sessionStorage.setItem('isPushAway', 'true'))
  await app.cover(false)
  await expect.poll(() => page.evaluate(() => sessionStorage.getItem('subscribed'))).toBeNull()
  await app.wind(10_000)
  await app.settle()
  await page.evaluate(() => sessionStorage.removeItem('isPushAway'))
  await app.stopBridge()
  await app.restartBridge({ keptNotices })
  // The new watch is the app's own doing: nothing here taps or restarts it after the bridge is
  // back.
  await expect.poll(watches).toHaveLength(1)
})
