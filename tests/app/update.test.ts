// The page runs the tests' build, and the bridge comes back with the shipped one: all scripts have other names.
import { copyFileSync, cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeAll, inject, onTestFinished } from 'vitest'
import { currentBuild } from '../../scripts/builds'
import type { Control } from '../../simulator'
import { switchboardOf } from '../../simulator/core/switchboard'
import { expect, test, type App } from '../kit'

const FAILURE = '页面加载失败，请重试'

let shipped: string
// The tests share this one folder and only read it. The test that changes a picture works on a
// copy.
beforeAll(async () => void (shipped = await currentBuild('production')), 180_000)

/** On a busy machine the app would seem left alone before its test goes on. */
const touch = (app: App) => app.page.keyboard.press('Shift')

/**
 * Puts another build behind an open page. The bridge stops, the page's socket has to be gone, and
 * the bridge comes back with root. The page must then ask with a HEAD request, and its socket and
 * phone line must be up again before the test goes on. With earlierRoots the files of older builds
 * stay available.
 */
async function update(app: App, control: Control, root = shipped, earlierRoots: string[] = []) {
  await app.role('article').first().waitFor()
  await app.settle()
  await app.stopBridge()
  await expect.poll(() => control.sockets()).toEqual([])
  // The wait begins before the bridge returns, as the page may ask at once and the reply would be
  // missed.
  const asked = app.page.waitForResponse((reply) => reply.request().method() === 'HEAD')
  await app.restartBridge({ root, earlierRoots })
  await asked
  await touch(app)
  await control.waitForSocket()
  await control.waitForPhone()
  await app.settle()
  await touch(app)
}

/** Nobody touches the app for longer than it waits. */
const leaveAlone = (app: App) => app.wind(13_000)

/** Vue reports each failed load. */
function forgetFailedLoads({ problems }: App) {
  const others = problems.filter((problem) => !/async component loader|at fetchFile/.test(problem))
  // The array is changed in place, because the app holds the same one. Other problems stay in it.
  problems.splice(0, problems.length, ...others)
}

/**
 * Counts only from the call on. It returns an object, so the caller sees loads that happen later.
 */
function countLoads(app: App) {
  const loads = { count: 0 }
  app.page.on('request', (request) => request.isNavigationRequest() && loads.count++)
  return loads
}

/**
 * Only the tests' build sets this hook, so it tells the two builds apart.
 */
const runsOldBuild = (app: App) => app.page.evaluate(() => !!window.testHook)

async function expectNoRestart(app: App) {
  const loads = countLoads(app)
  await leaveAlone(app)
  await app.settle()
  expect(loads.count).toBe(0)
}

/**
 * The default pause starts to wind the clock as the function is called. The wait for the load is
 * set up in the same turn, so even a quick restart is not missed.
 */
async function awaitRestart(app: App, pause = leaveAlone(app)) {
  const loaded = app.page.waitForEvent('load')
  // A restart throws away the page in which the clock is being wound, so the pause may fail. That
  // is the expected course here.
  await pause.catch(() => {})
  await loaded
}

test('an open page shows an alarm and answers a call without its files, and then takes the new build', async ({
  start,
  control,
}) => {
  const app = await start({ size: 'pad' })
  await update(app, control)

  // The files of the old build are no longer served, so the alarm and the call below must do with
  // what the page has already loaded.
  control.alarm()
  await expect(app.role('alertdialog', '告警')).toContainText('厨房水浸')
  // The open alarm holds the restart back, although nobody touches the page.
  await expectNoRestart(app)

  const board = switchboardOf(control.world)
  board.ring()
  await app.tap('接听')
  await expect(app.button('门禁')).toBeVisible()
  await app.tapEach('门禁', '确定')
  await expect.poll(() => board.received.map(({ eventName }) => eventName)).toContain('__msg')
  await app.tapEach('挂断', '关闭')

  // The code of this tab was not loaded before the update, and its old name is served no more.
  await app.role('tab', '场景').click()
  await expect(app.text(FAILURE)).toBeVisible()
  forgetFailedLoads(app)

  await awaitRestart(app)
  // The new page opens at the tab that was chosen before the restart.
  await expect(app.role('tablist', '场景与自动化')).toBeVisible()
  expect(await runsOldBuild(app)).toBe(false)
  await expectNoRestart(app)
})

test('an edit goes on with the scripts of the earlier build, and is not interrupted', async ({
  start,
  control,
}) => {
  const app = await start()
  // The folder of the tests' own build stays available, so this page can still load the scripts it
  // knows by their old names.
  await update(app, control, shipped, [inject('buildFolder')])
  await app.role('tab', '场景').click()
  await app.tap('添加')
  const name = app.role('textbox').first()
  await name.fill('晚安')
  // The half-filled form has to hold the update back, or the name would be lost.
  await expectNoRestart(app)
  await expect(name).toHaveValue('晚安')
})

test.for([
  ['a pop-up', '客厅吊灯'],
  ['the forms of "我的"', '我的'],
] as const)('pad: an update waits for %s', async ([, target], { start, control }) => {
  const app = await start({ size: 'pad' })
  await update(app, control, shipped, [inject('buildFolder')])
  await app.text(target).last().click()
  await app.settle()
  await expectNoRestart(app)
})

test('an alarm and a ring that come during the restart reach the new page', async ({ start, control }) => {
  const app = await start()
  await update(app, control)
  // This request comes when the old page is gone and the new one does not listen yet. Alarm and
  // ring are raised in that gap, before the script is let through.
  await app.page.route('**/assets/start-*.js', async (route) => {
    control.alarm()
    switchboardOf(control.world).ring()
    await route.continue()
  })
  await awaitRestart(app)
  await expect(app.page.locator('[data-route$="alarmPage"]')).toContainText('厨房水浸')
  await expect(app.page.locator('[data-route$="answerPhone"]')).toHaveCount(1)
  // The start page is there once, along with the alarm and the call: neither replaces it or opens
  // it again.
  await expect(app.page.locator('[data-route="/pages/index/index"]')).toHaveCount(1)
  expect(control.sockets()).toHaveLength(1)
})

test('when the cloud has another address after a restart, the page takes it by itself', async ({
  start,
  simulator,
  control,
}) => {
  const app = await start()
  await app.role('article').first().waitFor()
  await control.waitForSocket()
  await app.settle()
  const moved = Object.entries(simulator.settings).map(([name, value]) => [
    name,
    name.endsWith('Url') ? String(value).replace('127.0.0.1', 'localhost') : value,
  ])
  await app.stopBridge()
  await app.restartBridge({ root: shipped, settings: Object.fromEntries(moved) })
  const asked = app.page.waitForResponse((reply) => reply.request().method() === 'HEAD')
  await leaveAlone(app)
  await asked
  // The page has already been left alone for 13 s, so a shorter pause than the usual one has to be
  // enough.
  await awaitRestart(app, app.wind(4000))
  await control.waitForSocket()
  control.alarm()
  await expect(app.role('alertdialog', '告警')).toContainText('厨房水浸')
})

test('a build that is announced and never arrives costs one restart', async ({ start, control }) => {
  const app = await start()
  // Each HEAD request is told of a build 'x', which no page ever turns out to be. Other requests
  // go on to the bridge.
  await app.page.route(`${app.url}/`, (route) =>
    route.request().method() === 'HEAD' ? route.fulfill({ headers: { 'app-build': 'x' } }) : route.continue(),
  )
  await update(app, control, inject('buildFolder'))
  await awaitRestart(app)
  await app.role('article').first().waitFor()
  await app.settle()
  // The announced build still differs after the restart. A page that went by this alone would
  // restart without end.
  await expectNoRestart(app)
})

test('pictures are fetched once, and a changed one comes with the update', async ({ start, control }) => {
  const app = await start()
  const logo = app.picture('app_logo')
  // Decoding waits until the picture has loaded. Before that its natural width would be 0.
  const width = () =>
    logo.evaluate((picture: HTMLImageElement) => picture.decode().then(() => picture.naturalWidth))
  const before = await width()
  await app.settle()
  await app.restart()
  await width()
  const sent = app.page.waitForEvent('requestfinished', (request) => request.url().includes('app_logo'))
  await app.restart()
  // A picture taken from the cache brings no body over the network, so its size is not above 0.
  expect((await (await sent).sizes()).responseBodySize).toBeLessThanOrEqual(0)

  const changed = mkdtempSync(join(tmpdir(), 'build-'))
  onTestFinished(() => rmSync(changed, { recursive: true }))
  cpSync(shipped, changed, { recursive: true })
  // Another picture is put under the logo's old name. A cache that went by the address alone would
  // go on showing the old one.
  copyFileSync(
    join(shipped, 'static/tabbarImgs/home-on.png'),
    join(changed, (await logo.getAttribute('src'))!),
  )
  await update(app, control, changed)
  await awaitRestart(app)
  // The new picture is narrower than the logo, so its width tells which of the two is shown.
  expect(await width()).toBeLessThan(before)
})

test.for([
  ['a tab', 'phone', '场景', '自动化'],
  ['a pop-up', 'pad', '客厅吊灯', '亮度'],
] as const)(
  '%s that cannot be loaded says so, and can be tried again',
  async ([, size, target, content], { start }) => {
    const app = await start({ size })
    await app.role('article').first().waitFor()
    await app.settle()
    await app.stopBridge()
    await app.text(target).last().click()
    // The bridge is still down, so this try has to fail as well and must leave the message and its
    // key in place.
    await app.tap('重试')
    await app.settle()
    await expect(app.text(FAILURE)).toBeVisible()
    const tabPictures = app.page.locator('[role=tab] img:visible')
    const widths = await tabPictures.evaluateAll((all) =>
      all.map((img) => (img as HTMLImageElement).naturalWidth),
    )
    // A picture that failed to load has a natural width of 0. Those of the tabs must be there even
    // without the bridge.
    expect(widths).not.toContain(0)

    await app.restartBridge()
    // The same key now has to bring the content, without a reload of the page.
    await app.tap('重试')
    await expect(app.text(new RegExp(content)).last()).toBeVisible()
    await expect(app.text(FAILURE)).toBeHidden()
    forgetFailedLoads(app)
  },
)
