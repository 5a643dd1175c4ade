/*
 * Puts the pad's scene tab through late, missing and doubled events, and through the limits of a
 * member. A reply is held before the tap that asks for it, and released once the screen has moved
 * on, or not at all. The outcome is then read from the screen, the app's storage and the requests
 * the simulator has seen.
 */
import { expect, test } from '../kit'
import { sceneNamed } from './sceneEditing'
import { listed, openSceneTab } from './sceneTab'

test('while a run is pending, a tap only moves the mark', async ({ start, control }) => {
  sceneNamed(control, '离家').is_show = 0
  const app = await openSceneTab(await start({ size: 'pad' }))
  const release = control.holdNext('controlScene')
  await app.tapEach('回家', '离家')
  await expect(app.button('离家')).toHaveAttribute('aria-current', 'true')
  // The run belongs to 回家, so its id stays stored although the mark has moved to 离家.
  expect(await app.stored('controlSceneID')).toBe(sceneNamed(control, '回家').groups_func_id)
  release()
  await app.expectToast('执行成功')
  expect(control.requests('controlScene')).toHaveLength(1)
  await app.wind(1500)
  await app.tap('离家')
  await control.waitForRequest('controlScene', 2)
})

test('a floor whose scenes never come locks no tablet', async ({ start, control }) => {
  const app = await openSceneTab(await start({ size: 'pad' }))
  control.clearRequests()
  // The release function is dropped, so this list never arrives and the mask has to go by the
  // passing of time.
  control.holdNext('getSceneList')
  await app.tapEach('一楼', '二楼')
  await control.waitForRequest('getSceneList')
  await expect(app.mask).toBeVisible()
  await app.wind(5000)
  await expect(app.mask).toHaveCount(0)
})

test('a member may change a background and nothing else', async ({ start, control }) => {
  const app = await openSceneTab(await start({ size: 'upright', account: 'member' }))
  await expect(app.button('添加场景')).toBeHidden()
  await app.tapEach('更多 回家', '删除场景')
  await app.expectToast('您没有此权限!')
  await app.role('switch', '第三方支持').click()
  await app.settle()
  // The switch was tapped, so it is the app that keeps the request back, not the server that
  // refuses it.
  expect(control.requests('sceneOtherSupport')).toEqual([])
  await app.tap('更换背景')
  await expect(app.role('radio', '常用模式')).toBeChecked()
  await app.tapEach('全开模式', '确定')
  await expect(app.dialog).toBeHidden()
  await expect(app.picture('sceneBackImg14')).toBeVisible()
  expect(await app.stored('sceneImgs')).toEqual([
    {
      id: sceneNamed(control, '回家').groups_func_id,
      img: '/static/padGroupImgs/autoEditorImgs/sceneBackImg14.png',
    },
  ])
  expect(control.requests('sceneOtherSupport')).toEqual([])
})

test('a double tap on an automation opens one editor, and the list is read again after it', async ({
  start,
  control,
}) => {
  const app = await openSceneTab(await start({ size: 'pad' }))
  await app.role('tab', '自动化').click()
  const release = control.holdNext('getSceneDetail')
  await app.button('清晨开帘').dblclick()
  release()
  await expect(app.button('保存')).toBeVisible()
  // Changed behind the open editor, so 早安 can show only if the list is read again on the way back.
  sceneNamed(control, '清晨开帘').groups_func_name = '早安'
  await app.back()
  await expect(app.button('早安')).toBeVisible()

  await app.tap('场景控制')
  await expect.poll(() => listed(app)).toContain('回家')

  // A record that comes after the tab was left opens no editor.
  const releaseLate = control.holdNext('getSceneDetail')
  await app.tapEach('更多 回家', '编辑场景')
  await app.role('tab', '设备').click()
  await expect(app.role('tablist', '场景与自动化')).toBeHidden()
  releaseLate()
  await app.settle()
  await expect(app.front).toHaveAttribute('data-route', /pad_index/)
})
