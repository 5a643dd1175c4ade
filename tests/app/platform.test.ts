/*
 * Runs a small sample app in a real browser to check its pages, dialogs, history and stored
 * passwords. One server and one browser serve the whole run, while each test gets a new page and
 * fails if that page threw an error. Tests act through `window.sample` and the browser's own back,
 * then look at the headings, at `history.state` and at the log in `received`. A new tab starts at
 * about:blank, so arriving there again shows that the app was left with no spare entry in the
 * history.
 */
import type { Browser, Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { launchBrowser } from '../kit/browser'
import { serveSample } from './serveSample'

let server: Awaited<ReturnType<typeof serveSample>>
let browser: Browser
let page: Page
let errors: Error[]

/**
 * Lookup by role skips hidden elements, so exactly one heading means that the other open pages are
 * hidden or shut off.
 */
const expectFront = (name: string) =>
  expect.poll(() => page.getByRole('heading').allTextContents()).toEqual([name])
/**
 * Compares the whole state, so anything stored beside the depth fails too.
 */
const expectDepth = (pageDepth: number) =>
  expect.poll(() => page.evaluate(() => history.state)).toEqual({ pageDepth })
const open = (path: string) => page.evaluate((to) => window.sample.openPage(to), path)
const pressBack = () => page.evaluate(() => history.back())
/**
 * Empties the log as it reads it, so each call returns just what came since the last one.
 */
const takeReceived = () => page.evaluate(() => window.sample.received.splice(0))
const button = (name: string) => page.getByRole('button', { name })

beforeAll(async () => {
  // The setting is in place only while the sample is being served, and is undone before the
  // browser starts.
  vi.stubEnv('NODE_ENV', 'production')
  server = await serveSample('platform')
  vi.unstubAllEnvs()
  browser = await launchBrowser()
}, 60_000)

afterAll(() => Promise.all([browser.close(), server.close()]))

beforeEach(async () => {
  page = await browser.newPage({ viewport: { width: 390, height: 844 } })
  errors = []
  // Listens before the page is loaded, so errors during the start count as well.
  page.on('pageerror', (error) => errors.push(error))
  await page.goto(server.url)
  await expectFront('entry')
})

afterEach(async () => {
  await page.close()
  expect(errors).toEqual([])
})

test('back closes one page, forward does no harm, and parameters stay out of the history', async () => {
  const address = page.url()
  await open('/list')
  // The bare percent sign is not a valid escape, so a name passed through an address without
  // encoding would break.
  await page.evaluate(() => window.sample.openPage('/detail', { name: '50%灯' }))
  await expectFront('detail50%灯')
  await expectDepth(3)
  expect([page.url(), await page.title()]).toEqual([address, 'detail'])

  await pressBack()
  await expectFront('list')
  // The entry of the closed page still lies ahead in the history. Going there must end at depth 2
  // again, without opening the page a second time.
  await page.goForward()
  await expectDepth(2)
  await expectFront('list')
  await pressBack()
  await expectFront('entry')
  await pressBack()
  await page.waitForURL('about:blank')
})

test('a step back that comes just when a page has closed by itself does not leave the app', async () => {
  // Puts the page's timers under the test's control, so that `runFor` below can pass a second at
  // once.
  await page.clock.install()
  await open('/list')
  await page.evaluate(() => window.sample.closers.get('list')?.())
  await expectFront('entry')
  await expectDepth(1)
  // The list has just closed by itself, so this step was probably meant for it. The app must take
  // the step and stay at depth 1.
  await pressBack()
  await expectDepth(1)
  await expectFront('entry')
  await page.clock.runFor(1000)
  await open('/list')
  // As "返回" does.
  await page.evaluate(() => {
    // A click comes just before the closing, so here the user closed the page, and the next step
    // back is meant to leave.
    document.body.click()
    window.sample.closers.get('list')?.()
  })
  await expectFront('entry')
  await pressBack()
  await page.waitForURL('about:blank')
})

test('a second step back leaves the app, though a page has just closed by itself', async () => {
  await open('/list')
  await open('/detail')
  await page.evaluate(() => window.sample.closers.get('detail')?.())
  await expectFront('list')
  await pressBack()
  await expectFront('entry')
  await pressBack()
  await page.waitForURL('about:blank')
})

test.each(['relaunch', 'reload'])('a %s leaves one page and one entry', async (way) => {
  await open('/list')
  await open('/detail')
  if (way === 'reload') await page.reload()
  else await page.evaluate(() => window.sample.relaunch('/entry'))
  await expectFront('entry')
  await expectDepth(1)
  await open('/detail')
  // Three pages were open before, so an entry left over from them would keep the second step back
  // inside the app.
  await pressBack()
  await expectFront('entry')
  await pressBack()
  await page.waitForURL('about:blank')
})

test.each(['has replaced the one below', 'cannot be left'])(
  'a page opens at the last moment before a reload, and its entry in the history %s',
  async (fate) => {
    // Imitates the reload: the history says 2 while only the entry page will be there afterwards.
    await page.evaluate(() => history.replaceState({ pageDepth: 2 }, ''))
    // Runs before the page's own scripts after the reload, so the app finds that it can't move
    // away from the entry.
    if (fate === 'cannot be left') await page.addInitScript(() => (history.go = () => {}))
    await page.reload()
    await expectFront('entry')
    await expectDepth(1)
    await open('/list')
    await pressBack()
    await expectFront('entry')
    await pressBack()
    if (fate === 'has replaced the one below') await page.waitForURL('about:blank')
  },
)

test('a covered page is hidden and keeps its scroll position; under a transparent one it shows', async () => {
  const entry = page.locator('[data-route="/entry"] > div')
  await entry.evaluate((box) => (box.scrollTop = 500))
  await open('/list')
  await entry.waitFor({ state: 'hidden' })
  await page.evaluate(() => window.sample.replacePage('/alarm'))
  await page.locator('[data-route="/list"]').waitFor({ state: 'detached' })
  // `isVisible` below answers at once without waiting, so the change of pages has to be over
  // first.
  await page.waitForFunction(() => document.getAnimations().length === 0)
  // The entry page shows through, yet its heading must not be found by role.
  await expectFront('alarm')
  expect(await entry.isVisible()).toBe(true)
  await page.keyboard.press('Escape')
  await expectFront('entry')
  expect(await entry.evaluate((box) => box.scrollTop)).toBe(500)
})

test('pages are told of being shown and hidden, and one that closes late closes only itself', async () => {
  await open('/list')
  await open('/alarm')
  expect(await takeReceived()).toEqual(['show entry', 'hide entry', 'show list', 'hide list', 'show alarm'])
  // Closes the list from beneath the alarm, then calls the same closer again. The second call must
  // do nothing: the depth goes from 3 to 2 and the alarm stays.
  await page.evaluate(() => [1, 2].forEach(() => window.sample.closers.get('list')?.()))
  await expectDepth(2)
  await expectFront('alarm')
  await page.evaluate(() => window.sample.goBack())
  expect(await takeReceived()).toEqual(['show entry'])
})

test('back and Escape close a pop-up first, also on the lowest page, and its hooks end with it', async () => {
  for (const press of [pressBack, () => page.keyboard.press('Escape')]) {
    await button('more').click()
    await press()
    await page.getByText('popup').waitFor({ state: 'detached' })
    await expectDepth(1)
  }
  await open('/list')
  await pressBack()
  await expectFront('entry')
  // One line for each opening. A third would mean that the pop-up's hook still ran when the entry
  // page was shown again.
  expect((await takeReceived()).filter((line) => line === 'show popup')).toHaveLength(2)
})

test('dialogs answer, show markup as text, and are cancelled by back and by a relaunch', async () => {
  const dialog = page.getByRole('dialog')
  await open('/list')

  // Not awaited yet, because the promise settles only when the dialog is answered.
  const typed = page.evaluate(() => window.sample.showInput({ title: '名称', value: '旧', maxLength: 3 }))
  await dialog.waitFor()
  // Typing replaces the old value, the limit of 3 cuts lamp to lam, and the line break confirms.
  await page.keyboard.type('lamp\n')
  expect(await typed).toBe('lam')

  const chosen = page.evaluate(() => window.sample.showActionSheet(['<b>一楼</b>', '二楼']))
  await button('<b>一楼</b>').click()
  expect(await chosen).toBe(0)

  await page.evaluate(() => window.sample.previewImage(['data:,']))
  await button('关闭').click()

  for (const cancel of [pressBack, () => page.evaluate(() => window.sample.relaunch('/list'))]) {
    const confirmed = page.evaluate(() => window.sample.showModal({ title: '提示', content: '删除?' }))
    await dialog.waitFor()
    await cancel()
    expect(await confirmed).toBe(false)
    await expectFront('list')
  }
})

test.each([true, false])('a toast with mask %s', async (mask) => {
  await page.evaluate((mask) => window.sample.toast('已保存', { mask, duration: 60_000 }), mask)
  expect(await page.getByRole('alert').textContent()).toBe('已保存')
  // Without `force` the click would wait for the mask to stop covering the button. With it the
  // click lands on whatever is on top.
  await button('more').click({ force: true })
  expect(await page.getByText('popup').count()).toBe(mask ? 0 : 1)
})

test('a loading mask blocks its own page alone, whenever it is raised', async () => {
  // `void` drops the call's result, so `evaluate` has nothing to wait for.
  const raise = () => page.evaluate(() => void window.sample.showLoading('loading...'))
  const masks = page.getByRole('status')
  await open('/list')
  await raise()
  await open('/alarm')
  await raise()
  // No mask shows over the alarm, even after the second call. It appears on going back to the list
  // and ends with that page.
  expect(await masks.count()).toBe(0)
  await pressBack()
  await masks.waitFor()
  await pressBack()
  await masks.waitFor({ state: 'detached' })
})

test('a password outlives a restart, sealed under a key that cannot be exported', async () => {
  await page.evaluate(() => {
    // Neither call is awaited, so the removal must still take effect after the write that was
    // started before it.
    void window.sample.credentials.set('wifi', 'forgotten')
    void window.sample.credentials.remove('wifi')
    return window.sample.credentials.set('login', 'secret-密码')
  })
  await page.reload()
  const secrets = await page.evaluate(() => Promise.all(['login', 'wifi'].map(window.sample.credentials.get)))
  expect(secrets).toEqual(['secret-密码', ''])

  const stored = await page.evaluate(async () => {
    const resultOf = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve) => (request.onsuccess = () => resolve(request.result)))
    const database = await resultOf(indexedDB.open('credentials'))
    const { key, data } = await resultOf(database.transaction('secrets').objectStore('secrets').get('login'))
    return {
      extractable: key.extractable,
      text: new TextDecoder().decode(data) + JSON.stringify(localStorage),
    }
  })
  expect(stored.extractable).toBe(false)
  expect(stored.text).not.toContain('secret')

  // A password that can't be kept must not leave the one before it in its place.
  await page.evaluate(() => {
    // The replacement lasts until the reload, so the read afterwards works normally and must find
    // nothing, not the earlier password.
    crypto.subtle.encrypt = () => Promise.reject(new Error('refused'))
    return window.sample.credentials.set('login', 'the next user’s')
  })
  await page.reload()
  expect(await page.evaluate(() => window.sample.credentials.get('login'))).toBe('')
})
