/*
 * Gives an unpacked gateway the home's Wi-Fi in three ways, over Bluetooth, by a smart-config
 * broadcast and through its own hotspot, and follows each to success, failure or a stop. The
 * simulated radios and the gateway's state are shared by app and test, so a test can set the Wi-Fi
 * that the phone is in and read what the gateway was handed. The hotspot way closes the app's live
 * socket first, and however it ends the socket must come back. Time is wound in small steps, as
 * each step of the app waits for an answer.
 */
import { radiosOf } from '../../simulator/services/radio'
import { HOME_WIFI, UNPACKED_GWID, unpackedOf } from '../../simulator/services/unpackedGateway'
import { expect, test } from '../kit'
import type { App } from '../kit/app'

const USER_PAGE = '/pages/user/userDetail'
const FAILED = '配网失败，请检查后重试!'

/** Lets the app's time pass, slowly enough for each step's answer, until something has happened. */
async function windUntil(app: App, hasHappened: () => boolean | Promise<boolean>) {
  // The loop has no limit of its own: if the awaited thing doesn't come, the test's time limit
  // ends it.
  while (!(await hasHappened())) {
    await app.wind(1000)
    await app.settle()
  }
}

/**
 * The toasts are kept in a list, so one with the same text from an earlier attempt would end the
 * wait at once.
 */
const windToToast = (app: App, text: string) =>
  windUntil(app, async () => (await app.toasts()).includes(text))

test.for(['phone', 'pad'] as const)(
  '%s: a gateway gets the Wi-Fi over Bluetooth',
  async (size, { start, control }) => {
    control.world.pace = 0
    // The pad goes through its menu to the Bluetooth page, while the phone opens it directly as
    // page 1. Page 0 of the same route is the hotspot way.
    const app = await start(
      size === 'pad' ? { size, android: true } : { route: USER_PAGE, parameters: { page: 1 } },
    )
    if (size === 'pad') await app.tapEach('我的', '蓝牙配网')
    await expect(app.text('velmora_gw_00C3')).toBeVisible()
    await expect(app.field('请输入wifi名称')).toHaveValue(HOME_WIFI.ssid)
    await app.field('请输入wifi密码').fill(HOME_WIFI.password)
    await app.tap('velmora_gw_00C3')
    await expect(app.text('蓝牙连接成功,正在等待网关注册...')).toBeVisible()
    await windToToast(app, '配网成功!')
    await expect(app.mask).toBeHidden()
    // The app asks after the very gateway it handed the Wi-Fi to, by its id.
    expect(control.requests('isOnlineGateway')[0]?.fields).toEqual({ ref_num: UNPACKED_GWID })
  },
)

test('Android phone: beside a gateway that is online, one with a mistyped password has failed', async ({
  start,
  control,
}) => {
  control.world.pace = 0
  const app = await start({ android: true, route: USER_PAGE, parameters: { page: 1 } })
  await expect(app.field('请输入wifi名称')).toHaveValue(HOME_WIFI.ssid)
  await app.field('请输入wifi密码').fill('mistyped')
  await app.tap('velmora_gw_00C3')
  // Waits for any toast and then compares the whole list. A success wrongly taken from the gateway
  // that is already online would show up here.
  await windUntil(app, async () => (await app.toasts()).length > 0)
  expect(await app.toasts()).toEqual([FAILED])
})

test('a smart-config broadcast is stopped, and a second one binds the gateway', async ({
  start,
  control,
}) => {
  control.world.pace = 0
  const app = await start({ route: '/smartConfig' })
  await expect(app.field('请输入wifi名称')).toHaveValue(HOME_WIFI.ssid)
  await app.field('请输入wifi密码').fill(HOME_WIFI.password)
  // The broadcast is stopped as soon as it has begun. If its timers lived on, 20 s would be enough
  // for a question about the gateway, and none may be sent.
  await app.tapEach('配置网络', '停止配网')
  await app.wind(20_000)
  await app.settle()
  expect(control.requests('gatewayIsOnline')).toEqual([])

  await app.tap('配置网络')
  await windToToast(app, '配网绑定成功')
  await expect(app.mask).toBeHidden()
  // The toast alone isn't trusted: the simulated gateway must be online in the user's own home.
  expect(unpackedOf(control.world.state).onlineIn).toBe(control.home().home)
})

test('without radios nothing asks for the location, and Bluetooth says what is missing', async ({
  start,
  simulator,
}) => {
  simulator.settings.radioUrl = ''
  const app = await start({ size: 'pad', android: true })
  // A handle keeps the counter in the page, where the replaced geolocation call goes on raising
  // it. Returned by value, it would stay a copy with 0.
  const asked = await app.page.evaluateHandle(() => {
    const asked = { times: 0 }
    navigator.geolocation.getCurrentPosition = () => void asked.times++
    return asked
  })
  await app.tap('我的')
  await app.tap('下一步')
  await app.tap('蓝牙配网')
  await app.expectToast('请先打开蓝牙!')
  await expect(app.dialog).toBeHidden()
  expect(await asked.jsonValue()).toEqual({ times: 0 })
})

test('phone: the hotspot hand-over remembers the Wi-Fi, its password apart', async ({ start, control }) => {
  control.world.pace = 0
  const radios = radiosOf(control.world.state)
  // The phone begins inside the gateway's own hotspot. That name is filled in, but it isn't a
  // Wi-Fi to hand over, so confirming it must bring the toast.
  radios.ssid = 'velmora_ap001'
  const app = await start({ route: USER_PAGE, parameters: { page: 0 } })
  // Listening begins before the password is typed, so the check below covers the whole hand-over.
  const logged: string[] = []
  app.page.on('console', (message) => logged.push(message.text()))
  await app.tap('确认')
  await expect(app.field('WiFi名称')).toHaveValue('velmora_ap001')
  await app.field('WiFi密码').fill(HOME_WIFI.password)
  await app.tap('确认连接')
  await app.expectToast('请先输入wifi名称和密码！')

  await app.field('WiFi名称').fill(HOME_WIFI.ssid)
  await app.tap('确认连接')
  // The live socket closes for the hand-over. After the success it must be opened again, once.
  await expect.poll(() => control.sockets()).toEqual([])
  await windToToast(app, '配网成功!')
  await windUntil(app, () => control.sockets().length === 1)
  await expect(app.button('确认连接')).toBeHidden()
  expect(control.requests('/smartconfig').map(({ fields, token }) => [fields.action, token])).toEqual([
    ['smartconfig', ''],
    ['successful', ''],
  ])
  // The exact match shows that the password isn't in this record. It is kept elsewhere, because
  // the page fills it in again when it is next opened.
  expect(await app.stored('WiFiInfo')).toEqual({ name: HOME_WIFI.ssid })
  expect(logged.join()).not.toContain(HOME_WIFI.password)

  radios.ssid = HOME_WIFI.ssid
  await app.open(USER_PAGE, { page: 0 })
  await app.tap('确认')
  await expect(app.field('WiFi密码')).toHaveValue(HOME_WIFI.password)

  // A mistyped password takes no remembered one's place.
  const { handed } = unpackedOf(control.world.state)
  await app.field('WiFi密码').fill('mistyped')
  await app.tap('确认连接')
  await windUntil(app, () => handed.length === 2)
  await app.back()
  await app.open(USER_PAGE, { page: 0 })
  await app.tap('确认')
  await expect(app.field('WiFi密码')).toHaveValue(HOME_WIFI.password)

  // With a cable there is no Wi-Fi to hand over, so the name and password go out empty and the
  // home is what counts.
  await app.tapEach('切换有线', '确认连接')
  await windUntil(app, () => handed.length === 3)
  expect(handed[2]).toEqual({
    ssid: '',
    password: '',
    home: control.home().home,
  })
})

test('pad: every end of a hotspot hand-over shows a toast and opens the live socket again', async ({
  start,
  control,
}) => {
  const app = await start({ size: 'pad' })
  await app.tapEach('我的', '下一步')

  // Runs one hand-over that must end in the given toast and returns how many requests it made. The
  // toasts are counted before and after, since the same text is expected several times. The order
  // is part of the test: the socket closes, the toast comes, the mask goes and the socket returns.
  async function attempt(word: string) {
    control.clearRequests()
    const count = async () => (await app.toasts()).filter((text) => text === word).length
    const before = await count()
    await app.tap('确认连接')
    await expect.poll(() => control.sockets()).toEqual([])
    await windUntil(app, async () => (await count()) > before)
    await expect(app.mask).toBeHidden()
    await windUntil(app, () => control.sockets().length === 1)
    await app.settle()
    return control.requests('/smartconfig').length
  }

  // An answer with another action and one that isn't JSON both end the attempt after a single
  // request.
  for (const odd of [{ action: 'other' }, 'no JSON']) {
    control.replyNext('/smartconfig', odd)
    expect(await attempt(FAILED)).toBe(1)
  }
  // Without the password the gateway takes the request and never comes online.
  expect(await attempt(FAILED)).toBe(2)
  // With every request lost, the app tries five times before it gives up.
  const heal = control.dropAlways('/smartconfig')
  expect(await attempt(FAILED)).toBe(5)
  heal()

  control.swallowNext('/smartconfig')
  control.clearRequests()
  await app.tap('确认连接')
  // The request must be out before the 60 s are wound, because its time limit runs from the moment
  // it is sent.
  await app.wind(3000)
  await control.waitForRequest('/smartconfig')
  await app.wind(60_000)
  await app.expectToast('网络异常，请检查后重试!')
  await app.wind(4000)
  await control.waitForSocket()
})

test('phone: leaving a hotspot hand-over ends it', async ({ start, control }) => {
  const app = await start({ route: USER_PAGE, parameters: { page: 0 } })
  await app.tapEach('确认', '切换有线', '确认连接')
  // The hand-over has begun once the socket is closed, so going back now really interrupts it.
  // Afterwards the socket returns and nothing asks for the gateway.
  await expect.poll(() => control.sockets()).toEqual([])
  await app.back()
  await expect(app.mask).toBeHidden()
  await app.wind(30_000)
  await control.waitForSocket()
  expect(control.requests('isOnlineGateway')).toEqual([])
})
