// Two windows of one browser share the storage, and with it the sign-in and the live socket.
import { switchboardOf } from '../../simulator/core/switchboard'
import { expect, test, type App } from '../kit'
import { locatorsIn } from '../kit/locators'
import { watchProblems } from '../kit/watch'

const HOME = '/pages/index/index'
const LOGIN = '/pages/login/login'

/**
 * The page is opened in the context of the first one, since only pages of one context share
 * storage. Its problems are collected in the same list as those of `app`, and it is handed back
 * only when its home page shows a device.
 */
async function secondWindow(app: App) {
  const page = await app.page.context().newPage()
  watchProblems(page, app.problems)
  // Has to be registered before `goto`, so that the flag is set when the app's own scripts start.
  await page.addInitScript(() => void (window.testEntry = 'afterSplash'))
  await page.goto(app.url)
  const second = { ...locatorsIn(page), front: page.locator('[data-front]') }
  await expect(second.text('客厅吊灯')).toBeVisible()
  return second
}

test('a second window follows a logout and the next account', async ({ start, control }) => {
  const app = await start()
  const second = await secondWindow(app)
  await control.waitForSocket()
  await app.tapEach('我的', '退出登录', '确定')
  await expect(second.front).toHaveAttribute('data-route', LOGIN)
  // An empty list means that neither window has kept or reopened a connection.
  await expect.poll(() => control.sockets()).toEqual([])

  await app.field(/手机号/).fill('13800000002')
  await app.field(/输入.*密码/).fill('home1234')
  await app.button('登录').click()
  await expect(second.front).toHaveAttribute('data-route', HOME)
  const userId = control.signIn('member').loginInfo.user_id
  // Array matching checks the length too: two windows, but one socket, and it belongs to the new
  // account.
  await expect.poll(() => control.sockets()).toMatchObject([{ userId }])
})

test('a second window follows a change of home, and the first stays where it is', async ({
  start,
  control,
}) => {
  const app = await start({ route: '/pages/user/userDetail', parameters: { page: 3 } })
  const second = await secondWindow(app)
  // The second window is taken to a device of the old home, a page that cannot stay open after the
  // change.
  await second.text('客厅吊灯').click()
  await expect(second.front).toHaveAttribute('data-route', '/pages/home/deviceDetail')
  await app.tapEach('云顶公寓', '切换家庭', '确定')
  await expect(second.front).toHaveAttribute('data-route', HOME)
  const homeId = control.home('knx').home_id
  await expect.poll(() => control.sockets()).toMatchObject([{ homeId }])
  await expect(second.text('客厅吊灯')).toHaveCount(0)

  // Each window sees what the other stores. If both answered a change with a new sign-in, the
  // token would keep changing, so five seconds must pass with the same one.
  const token = await app.stored('request-token')
  await app.wind(5000)
  await expect(app.button('云顶公寓 当前')).toBeVisible()
  expect(await app.stored('request-token')).toBe(token)
})

test('a second window takes a new token where it stands, and starts anew on another server', async ({
  start,
  control,
}) => {
  const app = await start({ entry: 'blank' })
  const second = await secondWindow(app)
  await second.text('客厅吊灯').click()
  await control.waitForSocket()
  // Clears the earlier traffic, so that the single request expected next can only come from the
  // new token.
  control.clearRequests()
  const { token } = control.signIn()
  await app.store('request-token', token)
  await expect.poll(() => control.requests('getDeviceIsOnline')).toMatchObject([{ token }])
  await expect(second.front).toHaveAttribute('data-route', '/pages/home/deviceDetail')

  const server = control.sockets()[0]?.server
  await app.store('urlType', 'testUrl')
  await expect(second.front).toHaveAttribute('data-route', HOME)
  // Only sockets to another server than before are counted, so one still closing on the old server
  // doesn't matter.
  await expect.poll(() => control.sockets().filter((socket) => socket.server !== server)).toHaveLength(1)
})

test('a ring that is answered or declined in one window ends in the other', async ({ start, control }) => {
  const app = await start()
  const second = await secondWindow(app)
  const board = switchboardOf(control.world)
  // A ring before the phone has registered would reach neither window.
  await control.waitForPhone()
  board.ring()
  await expect(app.button('接听')).toBeVisible()
  await second.button('挂断').click()
  await expect(app.front).toHaveAttribute('data-route', HOME)
  await expect(second.front).toHaveAttribute('data-route', HOME)

  // Ringing again also shows that declining has left both windows able to take the next call.
  board.ring()
  await expect(app.button('接听')).toBeVisible()
  await second.button('接听').click()
  await expect(app.front).toHaveAttribute('data-route', HOME)
  await expect(second.front).toHaveAttribute('data-route', /RTCView$/)
})
