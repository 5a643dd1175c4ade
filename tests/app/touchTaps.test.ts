// Taps of a real finger on the app's own screens. Its swipes are in `touchGestures.test.ts`.
import { aimAt, describe, doubleTap, expect, holdAnimations, tapAt, test, touchTap, type App } from '../kit'
import { sent } from './infraredKit'
import { openPanel } from './panelsKit'
import { actionRows, openEditor } from './sceneEditing'

/** Opens the phone's function editor for two lamps, with all their switches ticked and on. */
async function editTwoLamps(app: App) {
  await openEditor(app, { create: 'scene' })
  await app.role('textbox').first().fill('小憩')
  await app.tapEach(
    /^区域/,
    '确定',
    '添加执行动作',
    /^设备/,
    '客厅吊灯',
    '客厅筒灯',
    '下一步',
    '开关全选',
    '开',
  )
}

// Both taps of a double tap land at one place, so the second may meet whatever the first has
// brought there. Animations change what lies there and when, so the tests run with and without
// them.
describe.for([
  { motion: true, touch: true },
  { motion: false, touch: true },
])('motion $motion', (screen) => {
  test('a double tap on "删除家庭" only asks', async ({ start, control }) => {
    const app = await start({ ...screen, size: 'pad' })
    await app.tapEach('我的', '家庭管理', '云顶公寓的更多操作')
    await doubleTap(app.button('删除家庭'), { at: { x: 0.7, y: 0.15 } })
    await app.settle()
    await expect(app.text(/^是否确定删除/)).toBeVisible()
    // The question is still open and the home still exists: the second tap has neither dismissed
    // nor confirmed it.
    expect(control.home('knx')).toBeDefined()
  })

  test('a double tap on "注销账户" only asks', async ({ start, control }) => {
    const app = await start({ ...screen, viewport: { width: 412, height: 915 } })
    await app.tapEach('我的', '关于我们')
    await doubleTap(app.button('注销账户'), { at: { x: 0.7 } })
    await app.settle()
    await expect(app.dialog).toBeVisible()
    // Not a single request was sent, so the second tap did not confirm, and the open dialog shows
    // that it did not cancel either.
    expect(control.requests('cancelAccount')).toEqual([])
  })

  test('a double tap on a row that stays asks the server once', async ({ start, control }) => {
    const app = await start(screen)
    await app.tap('我的')
    await doubleTap(app.button('数据同步'))
    await app.settle()
    expect(control.requests('knxSyncInfo')).toHaveLength(1)
  })

  test('a double tap on a favourite scene runs it once, however soon it is answered', async ({
    start,
    control,
  }) => {
    const app = await start(screen)
    // The answer to the first tap can arrive within these 250 ms, so a guard that ends with the
    // reply would let the second tap run the scene again.
    await doubleTap(app.button('回家'), { gap: 250 })
    await app.settle()
    expect(control.requests('controlScene')).toHaveLength(1)
  })

  test.for(['数据同步', '删除设备'])(
    'the question of "%s" takes no tap for 400 ms, wherever it lands',
    async (name, { start, control }) => {
      // The first is asked in the platform's layer, the second in a pop-up.
      const app = await openPanel(start, control, 'phone', '客厅波纹面板', screen)
      if (name === '删除设备')
        await app.open('/pages/home/deviceSetting', { device: control.record('客厅吊灯') })
      // Hovering scrolls the row into view and waits until it stands still. That has to happen
      // before the animations are held.
      await app.button(name).hover()
      // From here on the time of the animations is set by hand, so 390 and 410 ms lie exactly on
      // either side of the limit, however slow the machine.
      const moveTo = await holdAnimations(app.page)
      await touchTap(app.button(name))
      await expect(app.dialog).toHaveCount(1)
      await moveTo(390)
      await touchTap(app.button('取消'))
      // The tap before this one hit the question's own key, and this one hits the corner outside
      // it. At 390 ms both must be ignored.
      await tapAt(app.page, { x: 5, y: 5 })
      await app.settle()
      await expect(app.dialog).toBeVisible()
      // Past the 400 ms the same key has to work, or the question could never be answered.
      await moveTo(410)
      await touchTap(app.button('取消'))
      await expect(app.dialog).toHaveCount(0)
    },
  )

  test('a finger on its way hits no neighbour when a lost or returned line moves the cards', async ({
    start,
    control,
  }) => {
    const app = await start({ ...screen, storage: { mainStyle: 2 } })
    const lamp = app.role('switch', '沙发射灯')
    const banner = app.text('网络异常，请检查网络连接')
    const moveTo = await holdAnimations(app.page)
    // The loss brings the banner and the return takes it away, so the cards are moved in both
    // directions.
    for (const isLost of [true, false]) {
      // The aim is a point of the window, taken before the cards move. Tapping it after the banner
      // has changed is what a finger already on its way does.
      const aim = await aimAt(lamp)
      // Passing false lets sockets in again. A loss also needs the open ones closed, while the
      // return needs the clock wound past the 3 s between two tries.
      control.refuseSockets(isLost)
      if (isLost) control.closeSockets()
      else await app.wind(3500)
      await expect(banner).toHaveCount(isLost ? 1 : 0)
      await tapAt(app.page, aim)
      await app.settle()
      expect(control.requests('controlDevice')).toEqual([])
      await expect(lamp).toBeVisible()
      // Lets the time pass in which taps are ignored, so that the next round starts afresh and the
      // last tap on the lamp counts.
      await moveTo(410)
    }
    await touchTap(lamp)
    await control.waitForRequest('controlDevice')
  })

  test('a double tap deletes one row, not the one that moves up', async ({ start, control }) => {
    const cameras = ['前门', '车库'].map((name) => ({ name, video_url: name }))
    // The list is stored under a key that ends in the home of the signed-in user, so the user is
    // signed in before the app starts.
    const key = `video_info${control.signIn().loginInfo.home}`
    const app = await start({ ...screen, route: '/pages/user/video_income', storage: { [key]: cameras } })
    await doubleTap(app.button('删除前门'))
    await expect(app.button('删除前门')).toBeHidden()
    // Only the second camera is left. It moved up to where the first one was, right under the
    // second tap.
    expect(await app.stored(key)).toEqual(cameras.slice(1))
  })

  test('a double tap on a "确定" that waits for its reply sends once', async ({ start, control }) => {
    const app = await start({ ...screen, size: 'pad', device: '客厅吊灯' })
    await app.tapEach('设备设置', /^设备名称/)
    // The reply is held back until both taps are done, so the second one surely meets a dialog
    // that still waits.
    const release = control.holdNext('modifyDeviceName')
    await doubleTap(app.button('确定'))
    release()
    await app.settle()
    expect(control.requests('modifyDeviceName')).toHaveLength(1)
  })

  test('a closing sheet or picker passes no tap to what lies below', async ({ start }) => {
    const app = await start({ ...screen, entry: 'blank' })
    await editTwoLamps(app)
    await app.button('功能设置 开').first().click()
    await doubleTap(app.within(app.role('dialog', '功能设置')).button('确定'), { at: { x: 0.8 } })
    // Both lamps still read "开", so the tap that came after the sheet closed changed no row below
    // it.
    await expect(app.button('功能设置 开')).toHaveCount(2)

    await doubleTap(app.button('完成'))
    await app.settle()
    // One row for each lamp and no toast: the second tap set nothing off in the editor below.
    await expect(actionRows(app)).toHaveCount(2)
    expect(await app.toasts()).toEqual([])
  })

  test('a double tap on the ripple picker saves no key', async ({ start, control }) => {
    const app = await openPanel(start, control, 'phone', '客厅波纹面板', screen)
    await app.tapEach('房间配置', '编辑配置', '客厅')
    await doubleTap(app.button('下一步'))
    await app.settle()
    await expect(app.button('编辑配置')).toBeVisible()
    expect(await app.toasts()).toEqual([])
  })

  test('a page that closes, and a pane that is swapped, take one tap', async ({ start }) => {
    const phone = await start({ ...screen, device: '客厅吊灯' })
    await phone.tap('设备设置')
    // The device's page has a "返回" of its own, so the settings must be in front before the double
    // tap is aimed.
    await expect(phone.text('设备名称')).toBeVisible()
    await doubleTap(phone.button('返回'), { gap: 280 })
    await phone.settle()
    // This page lies directly below the settings. Two steps back would have left it as well.
    await expect(phone.front).toHaveAttribute('data-route', '/pages/home/deviceDetail')

    await phone.open('/pages/user/userDetail', { page: 5 })
    await phone.tapEach(/^13800000002/, '权限设置')
    await doubleTap(phone.button('返回'))
    await phone.settle()
    await expect(phone.text('账户管理')).toBeVisible()

    const pad = await start({ ...screen, size: 'pad', device: '客厅吊灯' })
    await pad.tap('设备设置')
    // The pad swaps the two panes within one window, so a second tap that counted could swap them
    // back.
    await doubleTap(pad.button('设备控制'))
    await expect(pad.button('设备设置')).toBeVisible()
  })

  test("quick taps on a remote's key all count", async ({ start, control }) => {
    const app = await start({ ...screen, device: '影音室电视' })
    await app.button('音量＋').hover()
    // The guard against double taps must not reach keys that people press repeatedly: four taps
    // have to send four commands.
    await touchTap(app.button('音量＋'), { times: 4, at: { x: 0.03 } })
    await expect.poll(() => sent(control, 'controlInfrared')).toHaveLength(4)
  })
})

test("a tap beside the pad's settings keeps a half-made group; beside a control it closes", async ({
  start,
}) => {
  const app = await start({ size: 'pad', touch: true })
  // A fifth of the dialog's width to the left of its edge. It is worked out at each call, as the
  // dialog may have changed with its pane.
  const tapBeside = async () => tapAt(app.page, await aimAt(app.dialog, { x: -0.2 }))
  await app.tapEach(/^客厅吊灯 /, '设备设置', '创建群组')
  await app.field('请输入群组名称').fill('餐厨灯')
  await tapBeside()
  // Gives the dialog time to close, so that a wrong closing would be noticed by the next line.
  await app.settle()
  await expect(app.field('请输入群组名称')).toHaveValue('餐厨灯')

  await app.tap('设备控制')
  await expect(app.button('设备设置')).toBeVisible()
  await tapBeside()
  await expect(app.dialog).toHaveCount(0)
})
