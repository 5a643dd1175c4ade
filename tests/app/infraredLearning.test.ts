/*
 * Teaches keys to a custom infrared remote in the add wizard and checks the toasts, key labels and
 * requests that follow. Refusals, held replies and dropped requests are queued on the simulated
 * controller before the tap that runs into them. Each taught key takes a numbered slot that counts
 * across the appliances of a controller, so the expected numbers depend on what the projector
 * already holds. Time moves by winding the app's clock, which is how a learning runs out.
 */
import { expect, longPress, test } from '../kit'
import { addButton, chooseWay, openWizard, point, sent, typeName } from './infraredKit'

test.for(['phone', 'pad'] as const)(
  '%s: buttons are taught, tried, deleted and saved',
  async (size, { start, control }) => {
    const app = await openWizard(start, control, size, '风扇')
    await chooseWay(app, '自定义')
    await addButton(app, '电源')
    await app.tap('添加按键')
    await app.expectToast('存在正在学习的按钮，请等待学习完成!')

    // Neither frame may end the learning: the first names another controller, the second has the
    // right number but the value 0. The failure dialog after 20 seconds proves that both were
    // ignored.
    const number = control.device('红外遥控器').ref_num
    control.pushFrame({ action: 'ir_button_num', topic: { number: 'another' }, payload: { value: 1 } })
    control.pushFrame({ action: 'ir_button_num', topic: { number }, payload: { value: 0 } })
    await app.settle()
    await app.wind(20_000)
    control.refuseNext('addInfraredSingleButton', '控制器正忙')
    await app.within(app.role('dialog', '学习失败!')).button('重新学习').click()
    await app.expectToast('控制器正忙')
    await expect(app.button('电源 未学习')).toBeVisible()
    await app.tap('添加按键')
    await app.expectToast('存在未学习的按钮，请先学习!')

    await app.tap('电源 未学习')
    await app.settle()
    point(control)
    await app.button('电源 已学习').click()
    await control.waitForRequest('controlInfrared')
    // The projector holds the slots before it.
    expect(sent(control, 'controlInfrared')).toMatchObject([{ equipment_id: 0, num: '0006', value: '' }])

    await addButton(app, '多余')
    // Deleting a key in mid-learning has to end its countdown too, or the failure dialog would
    // rise 20 seconds later for a key that is gone.
    await longPress(app.button('多余 学习中'), 1500)
    await app.button(size === 'phone' ? '删除按钮' : '删除按键').click()
    await app.wind(20_000)
    await expect(app.role('dialog', '学习失败!')).toBeHidden()

    await addButton(app, '摇头')
    // Only the phone refuses to finish while a key is unlearned. The pad gets no signal for 摇头 and
    // still saves it.
    if (size === 'phone') {
      await app.tap('完成')
      await app.expectToast('存在未学习的功能按键，请先完成学习！')
      point(control)
      await app.button('摇头 已学习').waitFor()
    }
    await app.tap('完成')
    await typeName(app, '设备名称', '老风扇')
    await app.expectToast('创建成功!')
    await app.wind(1500)
    await expect(app.button('添加按键')).toBeHidden()
    // The deleted 多余 leaves no gap in the numbers: 摇头 gets 0007, right after 0006.
    expect(control.device('老风扇')).toMatchObject({
      model: 'irfan_z',
      equipment_act: [
        { num: '0006', value_range: '[{"name":"电源","show_name":"电源","value":"~"}]' },
        { num: '0007', show_name: '摇头' },
      ],
    })
  },
)

test.for(['phone', 'pad'] as const)(
  '%s: a signal that overtakes a slow reply is kept, in a slot that no other phone has used',
  async (size, { start, control }) => {
    const app = await openWizard(start, control, size, '风扇')
    await chooseWay(app, '自定义')
    await app.button('添加按键').click()
    // Slot 0006 is taken after 添加按键 was clicked, so a number fixed before that click would
    // collide. The request must carry 0007.
    control
      .device('投影仪')
      .equipment_act.push({ ...control.device('投影仪').equipment_act[0]!, num: '0006' })
    const release = control.holdNext('addInfraredSingleButton')
    await typeName(app, '按键名称', '电源')
    await control.waitForRequest('addInfraredSingleButton')
    await expect(app.text(/按下要学习的按键/)).toBeHidden()
    // The listener is set up before the signal, since the message could pass unheard otherwise.
    // Releasing the reply only after it makes sure that the signal came first.
    const isHeard = app.page.waitForEvent('console', (message) => message.text().includes('学习的结果'))
    point(control)
    await isHeard
    release()
    await app.expectToast('学习成功!')
    await expect(app.button('电源 已学习')).toBeVisible()
    expect(sent(control, 'addInfraredSingleButton')).toMatchObject([{ num: '0007' }])
  },
)

test('phone: no slot is offered until the used ones are known, and a late brand stays behind', async ({
  start,
  control,
}) => {
  const app = await openWizard(start, control, 'phone', '电视')
  // This answer is held until the user has moved on to the custom way, where it must not open the
  // brand's remote with its 知道了 hint.
  const answerBrand = control.holdNext('matchingInfraredRemote')
  await app.button('海信').click()
  control.refuseNext('infraredCustomButtonGet', '读取失败')
  await chooseWay(app, '自定义')
  await app.expectToast('读取失败')
  answerBrand()
  await app.settle()
  await expect(app.button('知道了')).toBeHidden()
  await app.tap('完成')
  await app.expectToast('请先添加红外设备的功能按键!')

  // Without an answer the used slots stay unknown, so the naming dialog must not open.
  control.dropNext('infraredCustomButtonGet')
  await app.tap('添加按键')
  await app.expectToast('请求超时！')
  await expect(app.role('dialog', '按键名称')).toBeHidden()
  await app.wind(2000)

  await addButton(app, '电源')
  expect(sent(control, 'addInfraredSingleButton')).toMatchObject([{ num: '0006' }])
})

test('pad: learning opens only with the used slots, and a full controller says so', async ({
  start,
  control,
}) => {
  const app = await openWizard(start, control, 'pad', '电视')
  control.refuseNext('infraredCustomButtonGet', '读取失败')
  await chooseWay(app, '自定义')
  await app.expectToast('读取失败')
  await expect(app.button('添加按键')).toBeHidden()
  await app.wind(2000)

  // Makes 64 used numbers, two for each index: 0 gives 0000 and 0C00, 31 gives 001f and 0C1f. That
  // leaves no slot to offer.
  const indexes = Array.from({ length: 32 }, (_, index) => index.toString(16).padStart(2, '0'))
  const list = indexes.flatMap((index) => [`00${index}`, `0C${index}`])
  control.replyNext('infraredCustomButtonGet', { code: 200, content: { list } })
  await chooseWay(app, '自定义')
  await app.button('添加按键').click()
  await app.expectToast('超出最大按键数！')
})
