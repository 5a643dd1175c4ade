// How a phone reaches the app, on loopback: by this machine's name, over TLS that the browser checks, and paired.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import encodeQR from 'qr'
import { inject, onTestFinished } from 'vitest'
import { startBridge } from '../../bridge'
import { openHousehold } from '../../bridge/household'
import { machineNames } from '../../bridge/household/names'
import type { Simulator } from '../../simulator'
import { describe, expect, searchTest, test, type App, type AppOptions } from '../kit'
import { installAuthority, launchBrowser } from '../kit/browser'
import { appsOn } from '../kit/stage'
import { serve } from '../unit/bridge/kit'
import { ringFromStation } from './doorStation'
import { picturesIn } from './video'

/**
 * For polls that wait on video, pictures or a search, which can take longer than the default
 * allows.
 */
const SLOW = { timeout: 20_000 }

/**
 * Runs inside the page through `evaluate`, so it may use nothing from this module. The width stays
 * 0 until the picture has loaded, and also if it is broken.
 */
const isDrawn = (picture: HTMLImageElement) => picture.naturalWidth > 0

/** A bridge for phones, and a browser that has its certificate authority installed. */
async function householdOn(simulator: Simulator, settings = simulator.settings) {
  // One temporary folder serves as the household's store and as the browser's home, so each call
  // starts with a new authority and leaves nothing behind.
  const [root, folder] = [inject('buildFolder'), mkdtempSync(join(tmpdir(), 'household-'))]
  const { entrance, pairingUrl } = await openHousehold({
    root,
    folder,
    address: '127.0.0.1',
    tell: console.error,
  })
  const bridge = await startBridge({ root, settings, entrance })
  const code = pairingUrl()
  // Changing the host name here changes `code.origin` and `code.href` together, and everything
  // below builds on these two. Without a machine name the address stays as it was given.
  code.hostname = machineNames()[0] ?? code.hostname

  // The authority goes into the folder that the browser gets as its home, and it must be there
  // before the launch.
  installAuthority(folder, join(folder, 'authority.crt'))
  const browser = await launchBrowser({ home: folder })
  // Hides the imported `serve` within this function. The bridge already runs, so the stage only
  // gets its origin, and closing is left to the clean-up below.
  const serve = async () => ({ url: code.origin, close: async () => {} })
  const apps = appsOn({ browser, build: root, simulator, serve })
  const elsewhere: string[] = []
  // The apps close first, while browser and bridge still run, and report their problems. The check
  // comes last, so that a failure can't keep the browser, the bridge or the folder from being
  // cleared away.
  onTestFinished(async () => {
    const problems = await apps.close()
    await Promise.all([browser.close(), bridge.close()])
    rmSync(folder, { recursive: true, maxRetries: 3 })
    expect({ problems, elsewhere }).toEqual({ problems: [], elsewhere: [] })
  })

  /** A storage of its own, paired by a visit to `address`. All it loads must come from the bridge. */
  async function pairedApp(options?: AppOptions, address = code.href) {
    const app = await apps.prepare(options)
    const note = (url: string) =>
      new URL(url.replace(/^ws/, 'http')).origin !== code.origin && elsewhere.push(url)
    // Listening starts before the first visit, so that the requests of the pairing itself are
    // checked too.
    app.page.on('request', (request) => note(request.url())).on('websocket', (socket) => note(socket.url()))
    await app.page.goto(address)
    // Pairing must end on the bare root address before the app is launched there.
    expect(app.page.url()).toBe(`${code.origin}/`)
    await app.launch()
    return app
  }

  return { browser, code, pairedApp }
}

/** As an iPhone gets it. */
async function manifestOf({ page }: App) {
  const tools = await page.context().newCDPSession(page)
  // The override must come before the manifest is asked for, since the reply depends on who asks.
  await tools.send('Emulation.setUserAgentOverride', { userAgent: 'iPhone' })
  const { errors, data = '' } = await tools.send('Page.getAppManifest')
  expect(errors).toEqual([])
  return JSON.parse(data) as { start_url: string; display: string; icons: { src: string }[] }
}

// Elsewhere a browser trusts the system's own store, which a test must leave alone.
describe.runIf(process.platform === 'linux')('on the secure origin', () => {
  test('a paired phone signs in, switches a lamp, and remembers its password', async ({
    simulator,
    control,
  }) => {
    const app = await (await householdOn(simulator)).pairedApp({ signedOut: true })
    expect(await app.page.evaluate(() => [isSecureContext, document.cookie])).toEqual([true, ''])
    await app.field('请输入手机号').fill(simulator.accounts.admin.phone)
    await app.field('请输入登录密码').fill(simulator.accounts.admin.password)
    await app.tap('登录')

    // The lamp is switched only once the simulator has the app's socket.
    await control.waitForSocket()
    await app.role('switch', '客厅吊灯').click()
    await expect(app.role('switch', '客厅吊灯')).not.toBeChecked()
    // The screen may change before the command arrives, so the simulator's own value is awaited as
    // well.
    await expect.poll(() => control.value('客厅吊灯', '开关')).toBe('0')

    await app.tapEach('我的', '退出登录', '确定')
    await expect(app.field('请输入手机号')).toBeVisible()
    // Signing out and loading again leave only what was stored, so a filled password field shows
    // that it was kept there.
    await app.restart()
    await expect(app.field('请输入登录密码')).toHaveValue(simulator.accounts.admin.password)
  })

  test('a pad answers the door and watches plain http cameras', async ({ simulator, control }) => {
    const app = await (await householdOn(simulator)).pairedApp({ size: 'pad' })
    const station = await ringFromStation(app, simulator)
    await app.tap('接听')
    // Pictures are counted at both ends, in the app and at the station, since one direction could
    // work without the other.
    await expect.poll(() => picturesIn(app.css('video')), SLOW).toBeGreaterThan(3)
    await expect.poll(() => picturesIn(station.locator('video')), SLOW).toBeGreaterThan(3)
    await app.tap('挂断')
    await expect(app.front).toHaveAttribute('data-route', '/pages/index/pad_index')
    await station.close()

    const cameras = ['garden.mp4', 'garden.m3u8'].map((name) => ({
      name,
      video_url: `${simulator.url}/camera/${name}`,
    }))
    // The key ends in the home's id, so the cameras belong to this home. They are stored before
    // the page that shows them is opened.
    await app.store(`video_info${control.home().home}`, cameras)
    await app.open('/pages/home/pad_videoMonitoring')
    for (const index of cameras.keys()) {
      await expect.poll(() => picturesIn(app.css('video').nth(index)), SLOW).toBeGreaterThan(3)
    }
  })

  test('six live cameras give way to an alarm and to the next page, and what one sends never runs', async ({
    simulator,
    control,
  }) => {
    const film = Buffer.from(await (await fetch(`${simulator.url}/camera/garden.mp4`)).arrayBuffer())
    let streams = 0
    // Any path but `/page` and `/live` is redirected, so `/1` leads to `/live`. That reply writes
    // the film and never ends, which keeps its connection taken, and `streams` counts each one
    // once the film is written.
    const { host } = await serve(({ url }, response) => {
      if (url === '/page')
        response.setHeader('content-type', 'text/html').end('<script>localStorage.ran = 1</script>')
      else if (url !== '/live') response.writeHead(302, { location: '/live' }).end()
      else response.writeHead(200, { 'content-type': 'video/mp4' }).write(film, () => streams++)
    })
    // The bridge asks only the simulator's servers on loopback, so the cameras pass for one of them.
    const settings = { ...simulator.settings, updateUrl: `http://${host}` }
    const { browser, code, pairedApp } = await householdOn(simulator, settings)
    const app = await pairedApp({ size: 'pad' })
    const watch = async (...paths: string[]) => {
      await app.store(
        `video_info${control.home().home}`,
        paths.map((name) => ({ name, video_url: `http://${host}/${name}` })),
      )
      await app.open('/pages/home/pad_videoMonitoring')
    }

    // A browser opens six connections to one server, and each of these keeps one.
    await watch(...'123456')
    await expect.poll(() => streams, SLOW).toBe(6)
    control.alarm()
    // The alarm's picture needs a connection too. It can be drawn only if the cameras have given
    // one up.
    await expect.poll(() => app.role('alertdialog').locator('img').evaluate(isDrawn), SLOW).toBe(true)
    await app.tap('关闭')
    // From 6 to 12: once the alarm is closed, six streams start anew.
    await expect.poll(() => streams, SLOW).toBe(12)

    await app.back()
    await expect(app.css('video')).toHaveCount(0)
    // Runs in the page, under the same limit on connections. If the cameras still held theirs, the
    // request would wait until the ten seconds are over. `String` turns a failure into text, so
    // the comparison with 200 shows its reason.
    const fetchPage = () =>
      fetch('/?fresh', { signal: AbortSignal.timeout(10_000) }).then(({ status }) => status, String)
    expect(await app.page.evaluate(fetchPage)).toBe(200)

    await watch('page')
    // The camera's content comes from the bridge's own origin. A script in it would therefore
    // write to the app's storage, which is why `ran` is looked up below.
    await expect(app.css('video')).toHaveAttribute('src', /^\/bridge\/camera\//)
    const address = code.origin + (await app.css('video').getAttribute('src'))
    const tab = await app.page.context().newPage()
    // It has no content, for which the browser shows a page of its own.
    const reply = tab.waitForResponse(address)
    // The navigation may reject although a reply came, so its error is dropped and the status is
    // taken from the response, which was awaited from before the visit.
    await tab.goto(address).catch(() => {})
    expect((await reply).status()).toBe(502)
    expect(await app.stored('ran')).toBeUndefined()
    // A page from `browser.newPage` has a context of its own and shares no cookies with the paired
    // app, so the same address is refused.
    expect((await (await browser.newPage()).goto(address))?.status()).toBe(403)
  })

  searchTest('a phone scans a code, and works a lamp in offline mode', async ({ simulator, control }) => {
    const app = await (await householdOn(simulator)).pairedApp({ account: 'member' })
    await app.page.evaluate(
      async (src) => {
        const code = Object.assign(new Image(), { src })
        await code.decode()
        const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
        // A canvas stream gives a new frame only when the canvas is drawn on, so the code is
        // painted again every 50 ms.
        setInterval(() => canvas.getContext('2d')?.drawImage(code, 100, 50), 50)
        // The real camera must be granted first; only its picture is replaced.
        const capture = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
        // `capture` is bound to `mediaDevices`, since the browser's method throws without its
        // object. A refused camera still rejects here, because the canvas stream is handed out
        // only after the real one was granted.
        navigator.mediaDevices.getUserMedia = (wanted) => capture(wanted).then(() => canvas.captureStream())
      },
      encodeQR(control.joinCode('knx'), 'data-url', { scale: 6, border: 4 }),
    )
    await app.tapEach('我的', '扫一扫')
    await app.expectToast('扫码成功!')

    await app.tapEach(/^切换模式/, '离线模式')
    // Both gateways must be listed before the first one is chosen by its address.
    await expect.poll(() => app.role('radio').count(), SLOW).toBe(2)
    await app.tap(simulator.gateways[0]?.address ?? '')
    await app.expectToast('离线模式切换成功!')
    await app.tap('首页')
    await app.role('switch', '客厅吊灯').click()
    // In offline mode too, the command has to reach the simulated lamp; the stored `online: false`
    // then confirms which mode was in use.
    await expect.poll(() => control.value('客厅吊灯', '开关')).toBe('0')
    expect(await app.stored('loginInfo')).toMatchObject({ online: false })
  })

  test("the manifest gives icons to a fetcher without cookies, and pairs an iPhone's icon", async ({
    simulator,
  }) => {
    const { browser, code, pairedApp } = await householdOn(simulator)
    const app = await pairedApp({ entry: 'blank' })
    const { start_url, display, icons } = await manifestOf(app)
    const appleIcon = await app.page.locator('link[rel=apple-touch-icon]').getAttribute('href')
    expect(display).toBe('standalone')

    // This page has never visited the pairing address, so it asks for the icons without the app's
    // cookies.
    const fetcher = await browser.newPage()
    const measured = []
    for (const src of [appleIcon, ...icons.map(({ src }) => src)]) {
      // The sources are paths and are simply appended to the origin. A browser shows a bare image
      // in a page with one `img`, which is measured next.
      await fetcher.goto(code.origin + src)
      measured.push(
        await fetcher
          .locator('img')
          .evaluate((icon: HTMLImageElement) => `${icon.naturalWidth}x${icon.naturalHeight}`),
      )
    }
    // The order is that of the loop: the Apple icon first, then the three icons of the manifest.
    expect(measured).toEqual(['180x180', '192x192', '512x512', '512x512'])

    // A second app with empty storage visits `start_url` instead of the pairing code. It gets as
    // far as the sign-in page only if that address pairs it.
    const icon = await pairedApp({ signedOut: true }, code.origin + start_url)
    await expect(icon.field('请输入手机号')).toBeVisible()
  })

  test('a stranger gets one sentence, and a browser without the authority not even that', async ({
    simulator,
    browser: untrusting,
  }) => {
    const { browser, code } = await householdOn(simulator)
    const stranger = await browser.newPage()
    await stranger.goto(code.origin)
    await expect(stranger.locator('body')).toHaveText('请用手机扫描家中电脑上显示的二维码，配对后即可使用。')
    // Both outcomes resolve with the event's type, so a line that was let in would give `open` and
    // fail the comparison instead of hanging.
    const lineEvent = await stranger.evaluate(
      () =>
        new Promise((resolve) => {
          const line = new WebSocket(`wss://${location.host}/bridge/http`)
          line.onopen = line.onerror = ({ type }) => resolve(type)
        }),
    )
    expect(lineEvent).toBe('error')

    const page = await untrusting.newPage()
    // This browser comes from the test kit and isn't closed here, so the test closes only the page
    // it opened.
    onTestFinished(() => page.close())
    await expect(page.goto(code.href)).rejects.toThrow('ERR_CERT_AUTHORITY_INVALID')
  })
})
