// Restricted features, tried by users without the right.
import { expect, longPress, test } from '../kit'

const MEMBER = { account: 'member' } as const
const OFFLINE = { user: { online: false } } as const

test.for([
  ['a member', MEMBER, '客厅吊灯'],
  ['the administrator of a KNX home', { home: 'knx' }, '公寓主灯'],
] as const)('phone: a long press opens no settings for %s', async ([, options, lamp], { start }) => {
  const app = await start(options)
  await longPress(app.role('article', lamp).getByText(lamp), 2100)
  // A count of zero is met at once, so time is moved on and the app settles first; otherwise a
  // page that opens late would go unnoticed.
  await app.wind(2000)
  await app.settle()
  await expect(app.css('[data-route$="deviceSetting"]')).toHaveCount(0)
  await expect(app.button('添加设备')).toHaveCount(0)
})

test.for([
  ['a member', MEMBER],
  ['offline mode', OFFLINE],
] as const)('pad: no tile leads %s to the settings', async ([, options], { start, control }) => {
  // One that is a mere switch and one that has left the network: both lead an administrator there.
  for (const name of ['厨房灯', '花架灯']) control.device(name).room_id = control.device('客厅吊灯').room_id
  // The two lamps change rooms before the start, so the tab 客厅 shows them beside 客厅吊灯 from the
  // first load.
  const app = await start({ size: 'pad', ...options })
  const tapTile = (name: string) => app.role('article', name).getByText(name).click()
  await app.role('tab', '客厅').click()
  await tapTile('厨房灯')
  await tapTile('花架灯')
  // The toast proves that the taps were handled, which gives the missing dialog below its meaning.
  await app.expectToast(/离网/)
  await expect(app.dialog).toHaveCount(0)
  await expect(app.button('添加设备')).toHaveCount(0)

  // The counterpart: this lamp does open controls, and they lack only the button to the settings.
  await tapTile('客厅吊灯')
  await expect(app.role('slider', '亮度')).toBeVisible()
  await expect(app.button('设备设置')).toHaveCount(0)
})

test.for(['phone', 'pad'] as const)(
  '%s: a member manages no panels and chooses no server',
  async (size, { start }) => {
    const app = await start({ size, ...MEMBER })
    await app.tapEach('更多', '面板管理')
    await app.expectToast('您没有此权限!')
    await app.tap('我的')
    // The button for signing out shows that the page is drawn. Without this wait the zero count
    // below would also pass on a blank page.
    await expect(app.button('退出登录')).toBeVisible()
    await expect(app.button(/切换服务器|账户管理/)).toHaveCount(0)
  },
)

test('offline, an engineer chooses no server and a lock offers no management', async ({ start }) => {
  const engineer = await start({ account: 'engineer', ...OFFLINE })
  await engineer.tap('我的')
  await expect(engineer.button('退出登录')).toBeVisible()
  await expect(engineer.button(/切换服务器/)).toHaveCount(0)

  // A second start in the same test, now opened directly on the lock. The slider stays usable
  // offline, and its appearance again precedes the check for the missing button.
  const app = await start({ device: '公寓门锁', ...OFFLINE })
  await expect(app.role('slider', '滑动开门')).toBeVisible()
  await expect(app.button('成员管理')).toHaveCount(0)
})
