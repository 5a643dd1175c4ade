// Alarms and rings on a phone whose app is closed, through a real browser's worker.
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Browser, Worker } from 'playwright-core'
import { afterAll, beforeAll, inject, onTestFinished } from 'vitest'
import { startBridge } from '../../bridge'
import type { Simulator } from '../../simulator'
import { switchboardOf } from '../../simulator/core/switchboard'
import { expect, test, type App, type AppOptions } from '../kit'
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
declare const NotificationEvent: new (type: string, init: { notification: Notification }) => Event

/** A phone that has subscribed to notifications by the first tap after its start. */
async function subscribedPhone(simulator: Simulator, options: AppOptions = {}) {
  const folder = mkdtempSync(join(tmpdir(), 'notices-'))
  const file = join(folder, 'notices.json')
  const build = inject('buildFolder')
  const keptNotices = { file, household: 'ours' }
  const service = await startPushService()
  const serve = () => startBridge({ root: build, settings: simulator.settings, keptNotices })
  const { prepare, close } = appsOn({ browser, simulator, build, serve })
  onTestFinished(async () => {
    const problems = await close()
    service.close()
    rmSync(folder, { recursive: true })
    expect(problems).toEqual([])
  })

  const app = await prepare(options)
  await service.serve(app.page)
  await app.launch()
  const watches = () => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).watches : [])
  await app.wind(5000)
  await app.page.evaluate(() => navigator.serviceWorker.ready.then(() => {}))
  await app.settle()
  await app.tap('首页')
  await expect.poll(watches).toHaveLength(1)

  const worker = () => app.page.context().serviceWorkers()[0] as Worker
  return {
    app,
    service,
    watches,
    keptNotices,
    /** Leaves the app as a phone that is put away. */
    close: () => app.page.goto('about:blank'),
    notifications: () =>
      worker().evaluate(async () =>
        (await self.registration.getNotifications()).map(({ title, body }) => `${title}\n${body}`),
      ),
    /** Taps the notification. The app is opened by the test, since a browser without a window refuses it. */
    tap: (title: string) =>
      worker().evaluate(async (title) => {
        self.opened = []
        self.clients.openWindow = async (url) => (self.opened.push(String(url)), null)
        const notification = (await self.registration.getNotifications()).find((one) => one.title === title)!
        self.dispatchEvent(new NotificationEvent('notificationclick', { notification }))
      }, title),
    opened: () => worker().evaluate(() => self.opened),
  }
}

test('a closed phone hears an alarm, and its tap leads to the alarm page, once', async ({
  simulator,
  control,
}) => {
  const phone = await subscribedPhone(simulator)
  await phone.close()
  control.alarm()
  await expect
    .poll(phone.notifications)
    .toEqual([expect.stringMatching(/^厨房水浸 溢水告警\n.*厨房\n发生时间/)])
  expect(control.sockets()).toHaveLength(1)

  await phone.tap('厨房水浸 溢水告警')
  await expect.poll(phone.opened).toEqual(['/'])
  await phone.app.restart()
  await expect(phone.app.role('alertdialog', '告警')).toContainText('厨房水浸')
  expect(await phone.notifications()).toEqual([])
})
