// What the scene tabs of phone and pad do alike.
import { expect, test } from '../kit'
import { save, sceneNamed } from './sceneEditing'
import { listed, menuEntries, openSceneTab, verifyAs } from './sceneTab'

/**
 * Every test in this file runs once for each of these, and the `%s` in its title is filled with
 * the size.
 */
const SIZES = ['phone', 'pad'] as const

test.for(SIZES)('%s: a scene runs, and even a refused one stays marked', async (size, { start, control }) => {
  // The lamp starts off, so the 1 below has to come from the run.
  control.report('玄关灯', '开关', '关')
  const app = await openSceneTab(await start({ size }))
  await app.tap('回家')
  await app.expectToast('执行成功')
  await expect.poll(() => control.value('玄关灯', '开关')).toBe('1')
  await app.wind(1500)

  control.refuseNext('controlScene', '网关忙')
  await app.tap('离家')
  await app.expectToast('网关忙')
  await app.restart()
  await openSceneTab(app)
  await expect(app.button('离家')).toHaveAttribute('aria-current', 'true')
  // After the restart the mark is on the refused scene and on that one alone, so it has moved from
  // 回家 and not been added.
  await expect(app.css('.picture-card [aria-current]')).toHaveCount(1)
})

test.for(SIZES)(
  '%s: offline, the gateway runs scenes and all else is refused',
  async (size, { start, control, simulator }) => {
    // Without a gateway the `?? {}` would put "undefined" into the addresses below.
    const { address, gwid } = simulator.gateways[0] ?? {}
    const storage = {
      urlType: 'local',
      localUrl: `http://${address}:8180`,
      localUrlCon: `ws://${address}:8182/cloud/dws?home=${gwid}`,
    }
    const app = await openSceneTab(await start({ size, storage, user: { online: false } }))
    await expect(app.role('tab', '自动化')).toBeHidden()
    // The pad spares a Wi-Fi gateway the floors, and lists the rooms of all of them.
    await expect(app.role('tab', '书房')).toHaveCount(size === 'pad' ? 1 : 0)
    await expect(app.button(/^添加/)).toBeHidden()
    await app.tap('更多 回家')
    await app.expectToast('当前为离线模式!')
    await expect(app.dialog).toHaveCount(0)
    await app.tap('回家')
    await app.expectToast('执行成功')
    expect(control.requests('controlOfflineScene')).toHaveLength(1)
    expect(control.requests('getUsedSceneData')).toEqual([])
  },
)

test.for(SIZES)(
  '%s: a late list stays out of the other tab, whose switches tell the truth',
  async (size, { start, control }) => {
    const app = await openSceneTab(await start({ size, user: { debugging: true } }))
    // Forgets the requests made while the tab opened. Otherwise `waitForRequest` below could be
    // met by the list of scenes and would not wait for that of the automations.
    control.clearRequests()
    const release = control.holdNext('getSceneList')
    await app.role('tab', '自动化').click()
    await control.waitForRequest('getSceneList')
    await app.role('tab', /^场景/).first().click()
    await expect(app.button('回家')).toBeVisible()
    // The automations arrive only now, with the scenes on screen again. Settling before the names
    // are read gives a wrongly accepted list time to show.
    release()
    await app.settle()
    expect(await listed(app)).toEqual(['回家', '离家', '客厅全关'])

    await app.role('tab', '自动化').click()
    const enabled = app.role('switch', '清晨开帘')
    control.refuseNext('enableAutoScene', '不能启用')
    await enabled.click()
    await app.expectToast('不能启用')
    await expect(enabled).toHaveAttribute('aria-checked', 'false')
    await app.wind(2000)

    // Both taps ask for "on", so two replies must not flip it twice.
    const answer = control.holdNext('enableAutoScene')
    await enabled.dblclick()
    answer()
    await app.settle()
    await expect(enabled).toBeChecked()
    expect(sceneNamed(control, '清晨开帘').value).toBe(1)

    await app.stopClock()
    // The tap turns 隐藏 into 显示 for the same entry, so a second request could undo the first. One
    // of the two taps has to be ignored.
    await app.button('隐藏 清晨开帘').dblclick()
    await expect(app.button('显示 清晨开帘')).toBeVisible()
    expect(control.requests('sceneShowOrHide')).toHaveLength(1)
  },
)

test.for(SIZES)('%s: a scene is offered to others, copied and deleted', async (size, { start, control }) => {
  const app = await openSceneTab(await start({ size }))
  await app.tap('更多 客厅全关')
  await expect.poll(() => menuEntries(app)).toEqual(['更换背景', '第三方支持'])
  await app.role('switch', '第三方支持').click()
  await expect(app.role('switch', '第三方支持')).toBeChecked()
  expect(sceneNamed(control, '客厅全关').other_support).toBe(1)
  await app.tap('关闭')

  await app.tapEach('更多 回家', '复制场景')
  // Copying leads into the editor, whose save reports a creation, and the copy is then listed
  // last.
  await save(app, '创建成功!')
  await expect.poll(() => listed(app)).toEqual(['回家', '离家', '客厅全关', '复制的回家'])

  await app.tapEach('更多 回家', '删除场景')
  await expect(app.text('是否确定删除 回家 ?')).toBeVisible()
  // The question is open at this point. The two labels are the way to open it again after it has
  // been declined.
  await app.declineThenConfirm('deleteCustomScene', '更多 回家', '删除场景')
  await app.expectToast('删除成功!')
  await expect.poll(() => listed(app)).toEqual(['离家', '客厅全关', '复制的回家'])
})

test.for(SIZES)(
  '%s: an engineer changes a group address, and the next run goes there',
  async (size, { start, control }) => {
    const app = await openSceneTab(await start({ size, home: 'knx' }))
    await app.tapEach('更多 会客', '工程调试设置')
    await verifyAs(app, 'wrong')
    // Settles first, since a form that appeared a moment later would slip past a check made at
    // once.
    await app.settle()
    await expect(app.field('请输入组地址')).toBeHidden()

    await app.tapEach('更多 会客', '工程调试设置')
    await expect(app.field('请输入密码')).toHaveValue('')
    await verifyAs(app, 'home1234')
    await expect(app.field('请输入组地址')).toHaveValue('5/0/1')
    await app.field('请输入组地址').fill('5/0/9')
    // The empty value is refused but the form stays open with its new address, so only the value
    // is filled in again and 5/0/9 is still what gets saved.
    await app.field('请输入场景值').fill('')
    await app.tap('确定')
    await app.expectToast('场景值不正确')
    await app.field('请输入场景值').fill('7')
    await app.tap('确定')
    await app.expectToast('编辑成功!')
    expect(sceneNamed(control, '会客', 'knx')).toMatchObject({ ref_num: '5/0/9', value: 7 })
    await app.tap('会客')
    await app.expectToast('执行成功')

    // Only the phone's list stays in engineer mode, and neither stores it.
    await app.tapEach('更多 会客', '工程调试设置')
    await expect(app.field(size === 'phone' ? '请输入组地址' : '请输入账号')).toBeVisible()
    expect(await app.stored('loginInfo')).toMatchObject({ debugging: false })
  },
)

test.for(SIZES)(
  '%s: a failed or damaged list says so and can be loaded again',
  async (size, { start, control }) => {
    const app = await start({ size })
    control.replyAlways('getSceneList', { code: 500, msg: '服务器忙' })
    await openSceneTab(app)
    await expect(app.text('未能加载场景')).toBeVisible()
    control.heal()
    const { room_id } = sceneNamed(control, '回家')
    // None of the three entries is a usable scene. The last has the id of the room, so it can't
    // drop out merely for belonging elsewhere.
    control.replyNext('getSceneList', { code: 200, content: { list: [null, 7, { room_id }] } })
    await app.tap('重新加载')
    await expect(app.text('这个房间还没有场景')).toBeVisible()
    await app.tapEach('更多', '场景管理')
    await app.expectToast(size === 'phone' ? '场景数据为空!' : '场景数据为空！')
    await expect(app.role('menuitem')).toHaveCount(size === 'phone' ? 0 : 2)
  },
)

test.for(SIZES)('%s: the orders made in the managers show in the list', async (size, { start }) => {
  const app = await openSceneTab(await start({ size }))
  // Moves by keyboard: Space lifts the focused entry, ArrowUp takes it up one place, Space drops
  // it. The second goes to the top and the rest keep their order.
  async function moveSecondUp(...way: string[]) {
    await app.tapEach('更多', ...way)
    const second = app.role('listitem').nth(1)
    await second.focus()
    for (const key of ['Space', 'ArrowUp', 'Space']) await app.page.keyboard.press(key)
    await app.back()
  }

  await moveSecondUp('场景管理')
  await expect.poll(() => listed(app)).toEqual(['离家', '回家', '客厅全关'])
  // The phone's manager needs 编辑 before rooms can be moved. 餐厅 starts as the second room.
  await moveSecondUp('房间管理', ...(size === 'phone' ? ['编辑'] : []))
  await expect(app.role('tablist', '房间').getByRole('tab').first()).toHaveText('餐厅')
})
