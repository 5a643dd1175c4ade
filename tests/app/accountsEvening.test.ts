// What one phone does to a home, as the others live through it.
import { expect, test, type App } from '../kit'

/** Another app comes to the front, or this one again. */
const turn = (app: App, away: boolean) =>
  app.page.evaluate((value) => {
    // On a document, `hidden` is an inherited getter that can't be assigned, so an own property is
    // laid over it. It has to be configurable: the second call, with the opposite value, would
    // otherwise throw.
    Object.defineProperty(document, 'hidden', { value, configurable: true })
    // Changing the property tells nobody. The event comes after it, because listeners read
    // `hidden` when they are called.
    document.dispatchEvent(new Event('visibilitychange'))
  }, away)

test('a home that somebody else deletes is left for the next one, and for none after the last', async ({
  start,
  control,
}) => {
  const guest = await start({ account: 'guest', home: 'wifi' })
  await expect(guest.text('还没有房间')).toBeVisible()
  await control.waitForSocket()
  // The guest is in the background while its home disappears, so it has to find out on its return.
  await turn(guest, true)

  const owner = await start({ route: '/pages/user/userDetail', parameters: { page: 3 } })
  await owner.tapEach('湖畔小院', '删除家庭', '确定')
  await expect(owner.button('湖畔小院')).toHaveCount(0)
  control.closeSockets()
  await turn(guest, false)
  await expect(guest.text('公寓主灯')).toBeVisible()
  await expect(guest.text(/网络异常/)).toBeHidden()

  await guest.settle()
  // Counting starts anew here. Five minutes are wound, and six requests at most may come of them:
  // about one a minute passes, a loop of retries doesn't.
  control.clearRequests()
  await guest.wind(300_000)
  await guest.settle()
  expect(control.requests('homeListPage').length).toBeLessThan(7)
  await owner.tapEach('云顶公寓', '删除家庭', '确定')
  await expect(owner.text('暂无家庭')).toBeVisible()
  await guest.wind(60_000)
  await guest.tap('确定')
  await expect(guest.text('还没有房间')).toBeVisible()
  await guest.tapEach('我的', '家庭管理', '操作', '创建家庭')
  await guest.field('请输入家庭名称').fill('小屋')
  await guest.tap('确定')
  await expect(guest.button('小屋 当前')).toBeVisible()
  await guest.tapEach('返回', '首页')
  await expect(guest.role('tab', '客厅')).toBeVisible()
  await expect(guest.button('添加设备')).toBeVisible()
})

test.for(['phone', 'pad'] as const)(
  '%s: who is made the administrator may add devices without signing in again',
  async (size, { start }) => {
    const heir = await start({ size, account: 'member' })
    await expect(heir.role('tab', '餐厅')).toBeVisible()
    // Without this check the tab seen after the handover would prove nothing.
    await expect(heir.role('tab', '厨房')).toHaveCount(0)
    const owner = await start({ route: '/pages/user/userDetail', parameters: { page: 5 } })
    await owner.tapEach(/^13800000002/, '权限移交', '确定')
    await owner.expectToast('移交成功!')

    // Going away and coming back is all that happens on the heir's side: no reload and no new
    // sign-in.
    await turn(heir, true)
    await turn(heir, false)
    await expect(heir.role('tab', '厨房')).toBeVisible()
    await heir.tap('添加设备')
    await expect(heir.button('完成 ( 3 )')).toBeVisible()
  },
)

test('who waits without a home is in it soon after the administrator has let them in', async ({
  start,
  control,
}) => {
  const guest = await start({ account: 'newcomer' })
  await expect(guest.text('还没有房间')).toBeVisible()
  // From here the guest's time passes only when it is wound, so the minute below is what lets the
  // membership reach it.
  await guest.stopClock()
  const owner = await start({ route: '/pages/user/userDetail', parameters: { page: 5 } })
  await owner.tap('+ 添加')
  await owner.field('请输入子账户账号').fill('13800000006')
  await owner.tap('确定')
  await owner.expectToast('添加成功!')
  await guest.wind(60_000)
  await expect.poll(() => guest.stored('loginInfo')).toMatchObject({ home: control.home().home })

  // Being a member gives no room yet. The right to one is granted separately, and takes another
  // wound minute to show.
  await owner.tapEach(/^13800000006/, '权限设置', '客厅')
  await owner.settle()
  await guest.settle()
  await guest.wind(60_000)
  await expect(guest.role('tab', '客厅')).toBeVisible()
})

test('that the sign-in has ended is told once, and again to whoever taps', async ({ start, control }) => {
  const app = await start()
  await control.waitForSocket()
  await app.settle()
  control.replyAlways('*', { code: -1, msg: '登录已过期' })
  // Five lost connections, each followed by a refused minute, may add up to one toast. The list is
  // compared whole, so a repeated toast fails the test.
  for (let minute = 0; minute < 5; minute++) {
    control.closeSockets()
    await app.wind(60_000)
    await app.settle()
  }
  expect(await app.toasts()).toEqual(['登录已过期'])
  await app.tap('设备')
  await expect.poll(app.toasts).toHaveLength(2)
})
