/*
 * Takes accounts through signing in and out, registering, resetting a password and cancelling,
 * mostly from an app that starts signed out. The two helpers fill in the login form and the form
 * that asks for a code; the tests then follow the route in front, the stored token and what the
 * login form offers next. What is left in that form is a theme of its own: it depends on how the
 * user got there. Time matters for the splash and for the countdown on the code button, so there
 * the clock is wound by hand.
 */
import { expect, test, type App } from '../kit'

const ENTRY = '/pages/login/login'
/**
 * Phone and pad write the word with or without a space. The anchors keep out longer names such as
 * 退出登录.
 */
const LOGIN = /^登 ?录$/

async function signIn(app: App, phone: string, password: string) {
  await app.field('请输入手机号').fill(phone)
  await app.field('请输入登录密码').fill(password)
  await app.button(LOGIN).click()
}

async function askForCode(app: App, phone: string, password: string) {
  // Until the page has opened, the login form's own fields answer to the same names.
  await app.text('获取验证码').waitFor()
  await app.field('手机号').fill(phone)
  await app.field('密码').fill(password)
  await app.tap('获取验证码')
}

test.for([
  ['phone', '/pages/index/index'],
  ['pad', '/pages/index/pad_index'],
] as const)('%s: in, out and in again', async ([size, mainFrame], { start, control }) => {
  const app = await start({ size, signedOut: true })
  // This password is turned down by the app itself. The single login request counted below is
  // therefore the one with the wrong password.
  await signIn(app, '13800000001', 'abc')
  await app.expectToast('密码不正确!')
  await signIn(app, '13800000001', 'wrong')
  await app.expectToast('账号或密码错误')
  expect(control.requests('login')).toHaveLength(1)
  expect(await app.stored('request-token')).toBeUndefined()

  await signIn(app, '13800000001', 'home1234')
  await expect(app.front).toHaveAttribute('data-route', mainFrame)
  await control.waitForSocket()
  await control.waitForRequest('sendUserCID')
  // The form offers the password again after the logout, yet it must not lie readable in the
  // storage.
  expect(await app.page.evaluate(() => JSON.stringify(localStorage))).not.toContain('home1234')

  // Set before the logout, which has to run to its end with this request swallowed.
  control.swallowNext('enablePushNotifications')
  await app.tap('我的')
  await app.tap('退出登录')
  await app.decline()
  expect(await app.stored('request-token')).toBeDefined()
  // Read while it still exists: the logout removes it, but the request that stops the
  // notifications must carry it.
  const token = await app.stored('request-token')
  await app.tapEach('退出登录', '确定')
  await expect(app.field('请输入登录密码')).toHaveValue('home1234')
  await expect.poll(() => control.sockets()).toEqual([])
  // Stopping the notifications is expected of the phone alone. For the pad the empty array has to
  // match exactly, so any such request would fail the test.
  const stops = size === 'phone' ? [{ token }] : []
  await expect.poll(() => control.requests('enablePushNotifications')).toMatchObject(stops)
  expect(await app.stored('request-token')).toBeUndefined()

  await app.field('请输入登录密码').press('Enter')
  await expect(app.front).toHaveAttribute('data-route', mainFrame)
})

test('an account without a home is led to make one, and is then at home in it', async ({
  start,
  control,
}) => {
  const app = await start({ signedOut: true })
  await signIn(app, '138 0000 0006', 'home1234')
  await expect(app.text('请先创建或绑定一个家庭!')).toBeVisible()
  // There is no socket until a home exists; it is waited for after the creation below.
  expect(control.sockets()).toEqual([])
  await app.tap('确定')

  await app.open('/pages/user/userDetail', { page: 0 })
  await expect(app.text('暂未创建家庭,请先创建家庭!')).toBeVisible()
  await app.tap('确定')
  await app.tap('操作')
  await app.tap('创建家庭')
  await app.field('请输入家庭名称').fill('小屋')
  await app.tap('确定')
  await expect(app.button('小屋 当前')).toBeVisible()
  await control.waitForSocket()
  expect(await app.stored('loginInfo')).toMatchObject({ home_role: 3 })
})

test('the phone’s splash can be skipped, and ends when its film can’t play', async ({ start }) => {
  // Starting blank leaves time to stop the clock before the splash begins to count.
  const app = await start({ entry: 'blank' })
  await app.stopClock()
  // The film never comes, so only the clock and the user move things on.
  await app.page.route('**/*.mp4', () => {})
  await app.open(ENTRY)
  await app.wind(2000)
  // After two seconds the button shows one second left. Skipping now proves that the tap, and not
  // the end of the countdown, leads on.
  await app.tap('跳过 1')
  await expect(app.front).toHaveAttribute('data-route', '/pages/index/index')

  await app.store('request-token', '')
  // The handler registered last is asked first, so this one replaces the hanging one above. The
  // reply succeeds, but its body can't be played.
  await app.page.route('**/*.mp4', (route) => route.fulfill({ contentType: 'video/mp4', body: 'no film' }))
  await app.open(ENTRY)
  await expect(app.field('请输入手机号')).toBeVisible()
})

test('the pad’s splash follows the window and leads home; `exit` skips it', async ({ start }) => {
  const app = await start({ size: 'pad', entry: 'blank' })
  // With the clock stopped the splash can't end while the window is being turned.
  await app.stopClock()
  await app.open(ENTRY)
  await expect(app.picture('splash/Horizontal')).toBeVisible()
  await app.page.setViewportSize({ width: 800, height: 1280 })
  await expect(app.picture('splash/Vertical')).toBeVisible()
  await app.wind(3000)
  await expect(app.front).toHaveAttribute('data-route', '/pages/index/pad_index')

  // No time is wound after this, so the form appears without any splash before it. It still knows
  // the number of the account.
  await app.open(ENTRY, { exit: '1' })
  await expect(app.field('请输入手机号')).toHaveValue('13800000001')
})

test('phone: a person registers', async ({ start, control }) => {
  const app = await start({ signedOut: true })
  await app.tap('注册')
  await expect(app.button('获取验证码')).toBeVisible()
  await askForCode(app, '13800000001', 'new-pass')
  await app.expectToast('该手机号已注册')
  control.dropNext('getVerCode')
  await askForCode(app, '13900000000', 'new-pass')
  await app.expectToast('连接服务器失败，请检查网络')

  // Holding the answer shows the button's states one by one: disabled while the request is open,
  // disabled with the seconds on it, and enabled again when they have run out.
  const answer = control.holdNext('getVerCode')
  await app.tap('获取验证码')
  await expect(app.button('获取验证码')).toBeDisabled()
  answer()
  await expect(app.button(/^\d+s$/)).toBeDisabled()
  await app.wind(61_000)
  await expect(app.button('获取验证码')).toBeEnabled()
  await app.field('验证码').fill('123456')
  await app.tap('注册')
  await expect(app.front).toHaveAttribute('data-route', ENTRY)
  // Signing in proves that the account was really made and that its password holds.
  await signIn(app, '13900000000', 'new-pass')
  await app.expectToast('登录成功!')
})

test('pad: a reset frees the registration’s code button and fills in the login', async ({ start }) => {
  const app = await start({ size: 'pad', signedOut: true })
  await app.tap('注册')
  await askForCode(app, '13900000000', 'new-pass')
  // The registration's countdown is running when the user turns to the reset.
  await expect(app.button(/^\d+s$/)).toBeVisible()

  await app.role('tab', '登录').click()
  await app.tap('忘记密码')
  await askForCode(app, '13800000001', 'new-pass')
  await app.expectToast('验证码发送成功!')
  await expect(app.button(/^\d+s$/)).toBeVisible()
  await app.field('验证码').fill('123456')
  await app.tap('重置密码')
  await expect(app.button(LOGIN)).toBeVisible()
  await expect(app.field('请输入登录密码')).toHaveValue('new-pass')

  await app.tap('注册')
  // No time has been wound since the countdown was seen, so it is the reset that has freed the
  // button.
  await expect(app.button('获取验证码')).toBeEnabled()
  await app.field('验证码').fill('123456')
  await app.tap('注 册')
  await expect(app.button(LOGIN)).toBeVisible()
  await expect(app.field('手机号')).toHaveValue('13900000000')
})

test.for([
  ['phone', '重置密码'],
  ['pad', '确定'],
] as const)('%s: a change of password ends the sign-in', async ([size, submit], { start }) => {
  const app = await start({ size, signedOut: true })
  await signIn(app, '13800000001', 'home1234')
  await app.tap('我的')
  await app.tap('更多功能')
  // On the phone the form lies one tap deeper than on the pad.
  if (size === 'phone') await app.tap('修改密码')
  await askForCode(app, '13800000001', 'new-pass')
  await app.expectToast('验证码发送成功!')
  await app.field('验证码').fill('123456')
  await app.tap(submit)
  await expect(app.front).toHaveAttribute('data-route', ENTRY)
  expect(await app.stored('request-token')).toBeUndefined()
  await expect(app.field('请输入登录密码')).toHaveValue('new-pass')
  // The form already holds number and password, so a single tap is enough.
  await app.button(LOGIN).click()
  await expect(app.text('客厅吊灯')).toBeVisible()
})

test('phone: a reset password is offered to its own user, and not in place of a typed one', async ({
  start,
}) => {
  const app = await start({ signedOut: true })
  await signIn(app, '13800000001', 'home1234')
  await app.tapEach('我的', '退出登录', '确定')
  const password = app.field('请输入登录密码')
  await expect(password).toHaveValue('home1234')
  async function reset(phone: string) {
    await app.tap('忘记密码')
    await askForCode(app, phone, 'new-pass')
    await app.expectToast('验证码发送成功!')
    await app.field('验证码').fill('123456')
    await app.tap('重置密码')
    await expect(app.front).toHaveAttribute('data-route', ENTRY)
  }
  // This number isn't the one in the form. Its new password would be wrong there, so the form
  // keeps what it had.
  await reset('13800000002')
  await app.settle()
  await expect(password).toHaveValue('home1234')
  await reset('13800000001')
  await expect(password).toHaveValue('new-pass')

  await password.fill('typed')
  await app.tap('忘记密码')
  await app.tap('返回')
  await expect(app.front).toHaveAttribute('data-route', ENTRY)
  // A password filled in late would overwrite the typed one, so the page is given time before the
  // check.
  await app.settle()
  await expect(password).toHaveValue('typed')
})

test('phone: whoever signs out in offline mode gets no more notifications from the cloud', async ({
  start,
  control,
  simulator,
}) => {
  const app = await start({
    user: { online: false },
    storage: { urlType: 'local', localUrl: `http://${simulator.gateways[0]?.address}:8180` },
  })
  await app.tapEach('我的', '退出登录', '确定')
  await expect.poll(() => control.requests('enablePushNotifications')).toMatchObject([{ server: 'cloud' }])
})

test('a cancelled account leaves an empty form', async ({ start, control }) => {
  const app = await start({ signedOut: true })
  await signIn(app, '13800000002', 'home1234')
  await app.tap('我的')
  await app.tap('关于我们')
  // The refusal meets the confirmed attempt. The user stays signed in and can try again from the
  // same page.
  control.refuseNext('cancelAccount', '暂时不能注销')
  await app.tap('注销账户')
  await app.declineThenConfirm('cancelAccount', '注销账户')
  await app.expectToast('暂时不能注销')
  await app.tap('注销账户')
  await app.tap('确定')
  // After a logout the form keeps number and password; after a cancellation both would belong to
  // an account that is gone.
  await expect(app.field('请输入手机号')).toHaveValue('')
  await expect(app.field('请输入登录密码')).toHaveValue('')
  expect(await app.stored('loginInfo')).toBeUndefined()
})
