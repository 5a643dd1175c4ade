import encodeQR from 'qr'
import { newestVersions } from '../../simulator/services/update'
import { expect, searchTest, test, type App } from '../kit'

const ABOUT = { route: '/pages/user/userDetail', parameters: { page: 8 } }

/** The answers are real datagrams, so the search takes its real 5 s. */
async function searchFor(app: App, modeButton: string | RegExp) {
  await app.tapEach(modeButton, '离线模式')
  // The mask must be seen first. Otherwise the next line could pass before the search has even
  // begun.
  await expect(app.mask).toHaveText('正在搜索网关中...')
  await expect(app.mask).toBeHidden()
}

searchTest('phone: to the gateway and back to the cloud', async ({ start, control, simulator }) => {
  // Debugging starts switched on, so that its being off after the return to the cloud shows a
  // change.
  const app = await start({ user: { debugging: true } })
  const [gateway] = simulator.gateways
  await app.tap('我的')
  await searchFor(app, /^切换模式/)
  await expect(app.role('radio')).toHaveCount(2)
  await app.tap(gateway?.address ?? '')
  await app.expectToast('离线模式切换成功!')
  await expect(app.button('家庭管理')).toBeHidden()
  expect(await app.stored('localUrl')).toBe(`http://${gateway?.address}:8180`)
  expect(await app.stored('loginInfo')).toMatchObject({ online: false, gwType: 'wifi' })

  await app.tapEach('切换模式 离线模式', '在线模式')
  await app.expectToast('在线模式切换成功!')
  expect(await app.stored('urlType')).toBe('default')
  expect(await app.stored('loginInfo')).toMatchObject({ online: true, debugging: false })
  await expect.poll(() => control.sockets()).toHaveLength(1)
})

// The gateway is found but takes no connection. The app has to return to the socket it had, with
// nothing of the attempt stored.
searchTest('pad: a gateway that refuses changes nothing', async ({ start, control }) => {
  const app = await start({ size: 'pad' })
  await control.waitForSocket()
  // Kept to compare with the end: after the failure the app must be connected just as it was.
  const before = control.sockets()
  control.answerSearch({ knx: false })
  control.refuseSockets()
  await app.tap('我的')
  await searchFor(app, '在线模式')
  await app.expectToast('请求超时！')
  expect(await app.stored('localUrlCon')).toBeUndefined()
  await expect(app.button('在线模式')).toBeVisible()
  control.heal()
  await expect.poll(() => control.sockets()).toEqual(before)
})

searchTest('a search that finds nothing says so, and one that is left ends', async ({ start, control }) => {
  // One gateway sends an answer that can't be read, the other none. Both count as not found.
  control.answerSearch({ wifi: 'gwid {', knx: false })
  const app = await start()
  await app.tapEach('我的', /^切换模式/, '离线模式')
  await app.wind(5000)
  await app.expectToast('局域网没有找到网关，请检查网络后重试')

  // This time a gateway does answer properly. If the abandoned search went on, it would take the
  // app offline, which the last line would notice.
  control.answerSearch({ knx: false })
  // The search can't run out by itself while the page is being left.
  await app.stopClock()
  await app.tapEach(/^切换模式/, '离线模式')
  await app.open(ABOUT.route, ABOUT.parameters)
  await expect(app.mask).toHaveCount(0)
  await app.wind(5000)
  await app.settle()
  expect(await app.stored('loginInfo')).toMatchObject({ online: true })
})

test('the test cloud is chosen only when the cloud agrees', async ({ start, control }) => {
  const app = await start({ account: 'engineer' })
  // The user declines once and then confirms, and it is the confirmed request that is refused. The
  // second attempt goes through, and ends at the login form.
  control.refuseNext('userTestOs')
  await app.tapEach('我的', '切换服务器 正式服')
  await app.declineThenConfirm('userTestOs', '切换服务器 正式服')
  await app.expectToast('切换失败')
  await app.tap('切换服务器 正式服')
  await expect(app.text('是否确定切换测试服?')).toBeVisible()
  await app.tap('确定')
  await expect(app.field('请输入手机号')).toBeVisible()
  expect(await app.stored('urlType')).toBe('testUrl')
})

test('engineer mode takes an engineer’s account', async ({ start }) => {
  const app = await start()
  await app.tap('我的')
  for (const [account, toast] of [
    ['13800000002', '该账号不是工程师账号'],
    ['138 0000 0010', '已开启调试权限!'],
  ] as const) {
    // Each round begins by confirming an empty form, so the second round also shows that the
    // refused account was cleared away.
    await app.tapEach('工程师调试', '确定')
    await app.expectToast('请先输入账号!')
    await app.field('请输入账号').fill(account)
    await app.field('请输入密码').fill('home1234')
    await app.tap('确定')
    await app.expectToast(toast)
  }
  await app.tap('工程师调试 已开启')
  await app.expectToast('已关闭调试权限!')
  expect(await app.stored('loginInfo')).toMatchObject({ debugging: false })
})

test('phone: a code held before the camera joins its home', async ({ start, control }) => {
  const app = await start({ account: 'member' })
  // The function runs in the page and can't see the test's variables, so the picture is handed
  // over as a data URL.
  await app.page.evaluate(
    async (src) => {
      const code = Object.assign(new Image(), { src })
      // Drawing before the picture is decoded would leave the canvas empty.
      await code.decode()
      const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
      // A canvas stream delivers a new frame when the canvas is painted, so the same picture is
      // drawn again every 50 ms.
      setInterval(() => canvas.getContext('2d')?.drawImage(code, 100, 50), 50)
      // The camera is replaced before the scanner opens and asks for it.
      navigator.mediaDevices.getUserMedia = async () => canvas.captureStream()
    },
    encodeQR(control.joinCode('knx'), 'data-url', { scale: 6, border: 4 }),
  )
  await app.tapEach('我的', '扫一扫')
  await app.expectToast('扫码成功!')
  expect(await app.stored('loginInfo')).toMatchObject({ home: control.home('knx').home, gwType: 'knx' })
  await expect(app.button('扫一扫')).toBeHidden()
})

test('pad: a picture of a code joins, unless it names another operation', async ({ start, control }) => {
  const app = await start({ size: 'pad' })
  async function scan(text: string) {
    // The promise is made before the tap and awaited after it. The other way round, the event
    // could be missed.
    const choosing = app.page.waitForEvent('filechooser')
    await app.tapEach('扫一扫', '相册')
    const buffer = Buffer.from(encodeQR(text, 'gif', { scale: 6, border: 4 }))
    await (await choosing).setFiles({ name: 'code.gif', mimeType: 'image/gif', buffer })
  }

  await app.tap('我的')
  // The code is well formed but names the deletion of a home. It has to be turned down without any
  // request being sent.
  await scan(control.joinCode('knx', '/home/deleteHome'))
  await app.expectToast('扫码失败!')
  expect(control.requests('deleteHome')).toEqual([])
  await app.tapEach('家庭管理')
  await scan(control.joinCode('knx'))
  await expect(app.button('云顶公寓 当前')).toBeVisible()

  // Joined again, the home has another token, which the live socket must bring too.
  const homeId = control.home('knx').home_id
  await expect.poll(() => control.sockets()).toMatchObject([{ homeId }])
  // Both sockets belong to the same home, so its id can't tell them apart. The connection object
  // itself is remembered and must go.
  const [connection] = control.world.connections
  await scan(control.joinCode('knx'))
  await expect.poll(() => [...control.world.connections].includes(connection!)).toBe(false)
  await control.waitForSocket()
})

test('pad: theme, backup, cameras and the gateway’s addresses', async ({ start, control, simulator }) => {
  const app = await start({ size: 'pad' })
  await app.tapEach('我的', '更换主题', '夜的乐章')
  expect(await app.stored('mainTheme')).toBe('deepblue')
  await expect(app.button('夜的乐章')).toHaveAttribute('aria-pressed', 'true')

  await app.tap('场景与自动化备份')
  await expect(app.text('未备份场景与自动化数据')).toBeVisible()
  // The button's text becomes the time of the backup, and tapping that restores it.
  await app.tapEach('立即备份', '确定', /上一次备份：\d{4}年\d\d月\d\d日 \d\d:\d\d:\d\d/, '确定')
  await app.expectToast('恢复成功!')

  await app.tapEach('更多功能', '保存')
  await app.expectToast('名称不能为空!')
  // Two cameras are saved so that deleting one shows that the other stays.
  for (const name of ['门口', '车库']) {
    await app.field('请输入名称').fill(name)
    await app.field('请输入播放地址').fill('https://camera.example/live')
    await app.tap('保存')
  }
  await app.tap('删除门口')
  // The key ends in the home's id: the list is kept for each home separately.
  expect(await app.stored(`video_info${control.home().home}`)).toMatchObject([{ name: '车库' }])

  await app.tapEach('在线模式', '在线模式')
  await app.expectToast('在线模式切换成功!')
  // An address that nobody asked for arrives before the synchronisation. The dialog must still
  // show the gateway's own one.
  control.pushFrame({ action: 'gwip', payload: { gwip: ['10.9.9.9'] } })
  await app.tap('网关数据同步')
  await app.expectToast('请求成功,请等待完成同步')
  await app.tap('查看网关IP')
  // An empty text would be found in any dialog, so a missing gateway is given a text that makes
  // the check fail.
  await expect(app.role('dialog', '网关IP')).toContainText(simulator.gateways[0]?.address ?? '?')
})

test('the version check tells a failure from the newest version, and fetches a newer one', async ({
  start,
  control,
}) => {
  const app = await start({ ...ABOUT, android: true })
  await app.tap('版本检查')
  await app.expectToast('当前已是最新版本:1.2.16')

  const newest = newestVersions(control.world.state)
  // Comparing with NaN gives false, so a plain test for a newer version would report the app as up
  // to date. The app has to call it a failure.
  newest.androidversion = NaN
  await app.tap('版本检查')
  await app.expectToast('请求超时！')

  // `newest` is the object the simulated cloud answers from, so a change to it holds from the next
  // check on.
  newest.androidversion = 41
  const saving = app.page.waitForEvent('download')
  await app.tapEach('版本检查', '确定')
  expect((await saving).suggestedFilename()).toBe('VELMORA_Tarvoli.apk')
  await expect(app.dialog).toBeHidden()
})

test('pad: a package that isn’t there names its status, and none comes over plain http', async ({
  start,
  control,
  simulator,
}) => {
  const app = await start({ size: 'pad', android: true })
  // One more than before is enough to make the offered version a newer one.
  newestVersions(control.world.state).androidversion++
  Object.assign(control.world.settings, { packageUrl: `${simulator.settings.packageUrl}.gone` })
  await app.tapEach('我的', '关于我们', '版本检查')
  await app.decline()
  await app.tapEach('版本检查', '确定')
  await expect(app.text('下载升级包失败，请手动去站点下载安装，错误码: 404')).toBeVisible()
  // The unknown path was the point.
  control.clearRequests()

  // To the app, 0.0.0.0 is any other machine; to the system it is this one.
  Object.assign(control.world.settings, { packageUrl: 'http://0.0.0.0:1/app.apk' })
  // The first tap closes the notice about the 404; the other two start a new check and accept the
  // download.
  await app.tapEach('确定', '版本检查', '确定')
  await app.expectToast('升级包的地址不安全，已停止下载')
})

test('each policy page can be read and left', async ({ start }) => {
  const app = await start(ABOUT)
  for (const name of ['隐私政策', '用户协议', '反馈或建议']) {
    await app.tap(name)
    // The policy is a document of its own inside a frame, which locators of the page don't reach
    // into. Its back button must nevertheless bring the app back.
    const page = app.page.frameLocator(`iframe[title="${name}"]`)
    await expect(page.getByRole('heading', { level: 1 })).toContainText(name)
    await page.getByRole('button', { name: '返回' }).click()
    await expect(app.front).toHaveAttribute('data-route', ABOUT.route)
  }
})

test('Android: without the camera permission, a notice comes in place of the scanner', async ({ start }) => {
  const app = await start({ android: true })
  await app.page.evaluate(() => {
    // The app is told that the permission is still to be asked for, which is the case in which the
    // notice is due.
    navigator.permissions.query = async () => ({ state: 'prompt' }) as PermissionStatus
  })
  await app.tapEach('我的', '扫一扫')
  await expect(app.text('需要您授权相机权限，以便扫一扫二维码功能使用。')).toBeVisible()
  await app.tap('设置')
  await expect(app.dialog).toHaveCount(0)
})
