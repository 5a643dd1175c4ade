/*
 * Drives the lists of panels in a browser page and checks both the screen and what the simulated
 * home holds afterwards. The tests change that home through `control` and use the app through
 * `app`. A record changed before `start` is in the first list; one changed later reaches the
 * screen by a pushed frame or a new read, and the order of steps tells these two apart.
 */
import { device } from '../../simulator/kit'
import { drag, expect, test, type App } from '../kit'
import { LIST, openPanel } from './panelsKit'

/**
 * The name is the source of a pattern anchored at the start, since a row's label goes on with its
 * state, such as 37%. A caller may therefore pass a pattern, as with 客厅.+ below.
 */
const row = (app: App, name: string) => app.button(new RegExp(`^${name}`))

async function holdDown(app: App, name: string, time: number) {
  // The mouse presses wherever the pointer stands, so it must be over the row first.
  await row(app, name).hover()
  await app.page.mouse.down()
  await app.wind(time)
  await app.page.mouse.up()
}

async function leaveAppAndReturn(app: App) {
  for (const value of [true, false]) {
    await app.page.evaluate((value) => {
      // The browser's own property can't be assigned, so one on the document itself covers it. It
      // must be configurable, or the second round, which sets false, would throw.
      Object.defineProperty(document, 'hidden', { value, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, value)
  }
}

test('phone: upgrades are followed, also after a visit to a panel or a time without frames, and can be cancelled', async ({
  start,
  control,
}) => {
  const screen = control.device('客厅智慧屏')
  const tell = (action: string, value: string) =>
    control.pushFrame({ action, topic: { number: screen.ref_num }, payload: { value } })
  screen.upgrade = 37
  const app = await start({ route: LIST.phone })
  await expect(row(app, '客厅智慧屏')).toContainText('37%')
  await row(app, '客厅智慧屏').click()
  await app.expectToast('请稍后，设备正在升级中!')
  await app.wind(2000)

  await row(app, '客厅波纹面板').click()
  await expect(app.button('数据同步')).toBeVisible()
  // Only the record changes and no frame is pushed, so 40% has to come from a new read on the way
  // back.
  screen.upgrade = 40
  await app.back()
  await expect(row(app, '客厅智慧屏')).toContainText('40%')
  await control.waitForSocket()
  tell('equipment_progress', '64')
  // Sent last, so a list that ignored the number in the topic would show 77% instead of 64%.
  control.pushFrame({ action: 'equipment_progress', topic: { number: 'another' }, payload: { value: '77' } })
  await app.settle()
  await expect(row(app, '客厅智慧屏')).toContainText('64%')
  tell('err_progress', '500')
  await app.expectToast('客厅 客厅智慧屏 升级失败!')
  await expect(app.text(/升级进度/)).toHaveCount(0)

  tell('equipment_progress', '5')
  await expect(row(app, '客厅智慧屏')).toContainText('5%')
  screen.upgrade = 8
  control.closeSockets()
  // Each poll winds three seconds before it reads the row, which gives the app's timers their turn
  // while the sockets are closed.
  await expect.poll(async () => (await app.wind(3000), row(app, '客厅智慧屏').innerText())).toContain('8%')
  // The new connection must be done with its own reading before 9 is stored, or 9% would not prove
  // that coming back to the app reads the list.
  await control.waitForSocket()
  await app.settle()
  screen.upgrade = 9
  await leaveAppAndReturn(app)
  await expect(row(app, '客厅智慧屏')).toContainText('9%')

  tell('equipment_progress', '10')
  await expect(row(app, '客厅智慧屏')).toContainText('10%')
  await app.stopClock()
  await holdDown(app, '客厅智慧屏', 1000)
  // A timer left running by the short press would raise the dialog by now: 1000 + 3000 is well
  // past the 2100 that does raise it.
  await app.wind(3000)
  await expect(app.dialog).toHaveCount(0)
  await holdDown(app, '客厅智慧屏', 2100)
  await expect(app.dialog).toContainText('是否确定取消升级?')
  await app.decline('cancelPanelUpdate')
  await holdDown(app, '客厅智慧屏', 2100)
  await app.tap('确定')
  await app.expectToast('取消升级成功!')
  expect(screen.upgrade).toBe(100)
  await expect(app.text(/升级进度/)).toHaveCount(0)
})

test('phone: a panel that has left the network opens only its settings', async ({ start, control }) => {
  control.device('客厅智慧屏').status = 2
  const app = await start({ route: LIST.phone })
  await expect(row(app, '客厅智慧屏')).toContainText('客厅 | 设备离网')
  control.device('客厅波纹面板').status = 2
  await row(app, '客厅波纹面板').click()
  await app.expectToast('设备已离网，请重新入网该设备!')
  await control.waitForRequest('getOffGridState')
  await expect(app.text('面板列表')).toBeVisible()
  await holdDown(app, '客厅智慧屏', 600)
  await expect(app.front).toHaveAttribute('data-route', /deviceSetting/)
})

test.for(['phone', 'pad'] as const)('%s: panels are sorted and moved', async (size, { start, control }) => {
  const app = await start({ size, route: LIST[size] })
  // On the phone 编辑 both opens this dialog and is a button inside it, so its buttons are looked up
  // within it.
  const manager = app.within(app.role('dialog', '面板管理'))
  const manage = () => app.tap(size === 'phone' ? '编辑' : '管理')
  await row(app, '客厅智慧屏').waitFor()
  await manage()
  await drag(app.role('listitem', '客厅波纹面板'), { to: app.role('listitem').first(), release: false })
  await expect(app.role('listitem').first()).toContainText('客厅波纹面板')
  await app.page.mouse.up()
  await manager.button('返回').click()
  await expect(row(app, '客厅.+').first()).toContainText('客厅波纹面板')

  await manage()
  await manager.button('编辑').click()
  await app.role('checkbox', '客厅智慧屏').click()
  await app.tap('移动设备')
  await app.role('radio', '厨房').click()
  await app.within(app.role('dialog', '选择房间')).button('确定').click()
  await app.expectToast('转移成功!')
  await app.wind(1500)
  await expect(app.role('dialog', '选择房间')).toHaveCount(0)
  await manager.button('返回').click()
  await app.role('tab', '厨房').click()
  await expect(row(app, '客厅智慧屏')).toBeVisible()
  expect(control.device('客厅智慧屏').room_name).toBe('厨房')
})

test('pad: a panel is renamed, upgraded, moved, takes a placeholder’s place and is deleted', async ({
  start,
  control,
}) => {
  control.addDevice(device('预留面板', '厨房', 3, [], { panel: true, unlisted: true, ref_num: '' }))
  const app = await openPanel(start, control, 'pad', '玄关面板', { account: 'engineer' })
  // The panel's pop-up and a question can be open together, so the question's text picks the
  // dialog to confirm.
  const confirm = (question: string) =>
    app
      .within(app.dialog.filter({ hasText: question }))
      .button('确定')
      .click()

  await row(app, '设备名称').click()
  await app.field('请输入名称').fill(' 门口 面板 ')
  await app.tap('确定')
  await expect(app.role('heading', '门口面板')).toBeVisible()
  await app.wind(1500)

  await expect(app.text('当前版本:2.1.1')).toBeVisible()
  await expect(row(app, '通信模块')).toHaveCount(0)
  await app.tap('发现新版本:1.3.0')
  await expect(app.text('是否确定升级?')).toBeVisible()
  await app.declineThenConfirm('updateDeviceVersion', '发现新版本:1.3.0')
  await app.tap('调试日志')
  await expect(row(app, '调试日志')).toContainText('开启')
  await app.tap('功能同步')
  await app.expectToast('同步成功!')

  await app.tap('位置管理')
  await expect(app.role('radio', '玄关')).toBeChecked()
  await app.role('radio', '卫生间').click()
  await app.tap('确定')
  await confirm('是否确定更换区域?')
  await expect(app.text('面板详情')).toHaveCount(0)
  await app.role('tab', '卫生间').click()
  // Confirming with nothing chosen gives a message and leaves the choice open. The one radio
  // offered is the placeholder added at the start.
  await app.tapEach('门口面板', '设备替换', '确定')
  await app.expectToast('请先选择需要替换的设备!')
  await expect(app.role('radio')).toHaveCount(1)
  await app.role('radio').click()
  await app.tap('确定')
  await confirm('是否确定替换 预留面板 设备?')
  await app.expectToast('替换成功!')
  await app.role('tab', '厨房').click()
  await app.tapEach('预留面板', '删除设备')
  await confirm('是否确定删除此设备?')
  await app.expectToast('删除成功!')
  await expect(app.text('这个房间还没有面板')).toBeVisible()
})

test('pad: a list that never came is read again, and the shown room stays within the rooms that exist', async ({
  start,
  control,
}) => {
  control.swallowNext('getPanelList')
  const app = await start({ size: 'pad', route: LIST.pad })
  await expect(app.text('加载中…')).toBeVisible()
  await expect(app.mask).toHaveCount(0)
  await app.wind(60_000)
  await app.tap('重试')
  await expect(app.button('客厅智慧屏')).toBeVisible()
  await app.role('tab').last().click()
  await app.tap('管理')
  // Two rooms are left, so the last tab, chosen above, is gone when the list is read again. The
  // selection then falls on 餐厅 and not past the end.
  control.home('wifi').rooms.splice(2)
  await app.within(app.role('dialog', '面板管理')).button('返回').click()
  await expect(app.role('tab', '餐厅')).toHaveAttribute('aria-selected', 'true')
  await expect(app.button('餐厅旋钮面板')).toBeVisible()
})
