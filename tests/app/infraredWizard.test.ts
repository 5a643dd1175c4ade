/*
 * Goes through the wizard that adds an infrared remote: pick a type, find a brand or have a remote
 * recognised, try its code, name it and save. The tests steer the simulated controller with
 * refusals, held replies and signals, then check both the screen and the requests. Codes are shown
 * in decimal but sent and stored as four hex digits. Phone and pad share the steps but differ in
 * some labels, in how lists are shown and in what closes after saving.
 */
import { controllerOf, savedCodeOf } from '../../simulator/core/infraredController'
import { HUB } from '../../simulator/devices/infrared'
import { expect, test } from '../kit'
import { backFrom, chooseWay, openWizard, point, sent, typeName } from './infraredKit'

const SIZES = ['phone', 'pad'] as const

test.for(SIZES)('%s: an appliance is saved with the code that is shown', async (size, { start, control }) => {
  const app = await openWizard(start, control, size, '空调')
  await app.button('格力').click()
  await app.button('知道了').click()
  await app.button('温度＋').click()
  await expect(app.role('status', '温度')).toHaveText('25℃')
  // The appliance is not saved yet, so the trial press goes out with equipment_id 0. The value 09
  // is 9 above 16℃, the 25℃ on show.
  expect(sent(control, 'controlInfrared')).toMatchObject([{ equipment_id: 0, num: '0102', value: '09' }])

  const codeRow = app.button(/码库选择/)
  await codeRow.click()
  await app.tap('0019')
  await expect(codeRow).toContainText('0019')
  // A refused match must leave the row on 0019, the last code that was accepted.
  control.refuseNext('matchingInfraredRemote', '匹配失败')
  await codeRow.click()
  await app.tap('0003')
  await app.expectToast('匹配失败')
  await app.wind(2000)
  if (size === 'pad') await app.role('menuitem', '0003').press('Escape')
  await expect(codeRow).toContainText('0019')

  const title = size === 'phone' ? '名称' : '设备名称'
  await app.button('确定').click()
  // Nothing of this name survives the filter, so it counts as empty.
  await typeName(app, title, '#😀')
  await app.expectToast('输入的名称不能为空!')
  control.refuseNext('addInfraredSubDevice', '保存失败')
  // The brackets and the exclamation mark are dropped and the inner space stays, which gives 客房空调
  // 2. The refused saving must keep that text in the box, because the second try below confirms it
  // without typing.
  await typeName(app, title, '【客房】空调 2!')
  await app.expectToast('保存失败')
  await app.wind(2000)
  await expect(app.role('textbox', title)).toHaveValue('客房空调 2')
  // Another phone tries a code on the same controller.
  controllerOf(control.device(HUB)).codes['01'] = '0003'
  await app.within(app.role('dialog', title)).button('确定').click()
  await app.expectToast('创建成功!')
  await app.wind(1500)

  // The stored 0013 is hex for 19, the code on show. Had the controller's present code been saved,
  // the other phone's 0003 would stand here.
  const saved = control.device('客房空调 2')
  expect([saved.model, saved.equipment_act.length, savedCodeOf(saved).brand_num]).toEqual([
    'irair',
    15,
    '0013',
  ])
  // On the pad the new appliance is in sight at once. The phone has two wizard pages left to go
  // back through.
  if (size === 'pad') return expect(app.text('客房空调 2')).toBeVisible()

  await expect(codeRow).toBeHidden()
  await backFrom(app, '设置遥控器')
  await backFrom(app, '添加遥控器')
  await app.button('客房空调 2').click()
  await expect(app.text('影音室 | 客房空调 2')).toBeVisible()
})

test('pad: an appliance whose saving was never answered is listed', async ({ start, control }) => {
  const app = await openWizard(start, control, 'pad', '空调')
  await app.tapEach('格力', '知道了', '确定')
  // This reply is never released, so the request runs into its timeout.
  control.holdNext('addInfraredSubDevice')
  await typeName(app, '设备名称', '客房空调')
  await control.waitForRequest('addInfraredSubDevice')
  await app.wind(60_000)
  await app.expectToast('请求超时！')
  // Listed from the top layer down, since each back press has to close just the one in front.
  const layers = [
    app.role('dialog', '设备名称'),
    app.button(/码库选择/),
    app.role('dialog', '设置遥控器'),
    app.role('dialog', '添加遥控器'),
  ]
  for (const layer of layers) {
    await app.back()
    await expect(layer).toBeHidden()
  }
  // The app never heard that the saving worked, so the entry cannot rest on that reply.
  await expect(app.text('客房空调')).toBeVisible()
})

test.for(SIZES)('%s: a remote is recognised, also by a short code', async (size, { start, control }) => {
  const app = await openWizard(start, control, size, '电视')
  await app.button('Vidda(Vidda)').click()
  await app.expectToast('暂未收录您输入的品牌')
  await chooseWay(app, '识别未知遥控器')
  // A brand without codes must be turned down before anything is sent to the controller.
  expect(sent(control, 'matchingInfraredRemote')).toEqual([])

  async function recognise() {
    await app.button('识别').click()
    await app.settle()
  }
  await recognise()
  await expect(app.button('识别')).toBeDisabled()
  await app.wind(20_000)
  await app.expectToast('识别失败!')

  await recognise()
  // A signal does arrive here, but its code belongs to no known remote. That gives another message
  // than the silence above.
  point(control, 60_000)
  await app.expectToast('未识别到遥控器!')

  await recognise()
  await app.button('取消识别').click()
  // The signal comes after the cancelling and must not be taken as a success.
  point(control, 26)
  await chooseWay(app, '识别未知遥控器')
  expect(await app.toasts()).not.toContain('识别成功!')

  await recognise()
  point(control, 26)
  await app.expectToast('识别成功!')
  await app.wind(1500)
  await app.button('知道了').click()
  // A code below 1000 is shown without leading zeros: 0026 would not match.
  await expect(app.button(/码库选择/)).toHaveText(/码库选择\s*26/)
  // The four recognitions send one request each, and only the recognised code adds a fifth: 26 is
  // 1a in hex, padded to 001a. The timeout, the unknown remote and the cancelled run add none.
  expect(sent(control, 'matchingInfraredRemote').map(({ brand_num }) => brand_num)).toEqual([
    '',
    '',
    '',
    '',
    '001a',
  ])
  for (const { ir_types } of sent(control, 'matchingInfraredRemote')) expect(ir_types).toBe('02')
})

test.for(SIZES)('%s: a long list of codes opens at the chosen one', async (size, { start, control }) => {
  const app = await openWizard(start, control, size, '空调')
  await chooseWay(app, '识别未知遥控器')
  await app.button('识别').click()
  await app.settle()
  point(control, 389)
  await app.expectToast('识别成功!')
  await app.wind(1500)
  await app.tapEach('知道了', /码库选择/)
  // Code 389 lies far down the list. Its position is polled because the list may still be
  // scrolling.
  const chosen = app.role(size === 'phone' ? 'radio' : 'menuitem', '0389')
  await expect.poll(async () => (await chosen.boundingBox())?.y).toBeLessThan(780)
})

test.for(SIZES)(
  '%s: brands are found by letter and by search, and the back key steps back',
  async (size, { start, control }) => {
    const app = await openWizard(start, control, size, '空调')
    // A brand scrolled out of sight still has a box, so its top edge is compared with the visible
    // part of the list. A brand without a box counts as -1, which is out of view.
    const isInView = async (brand: string) => {
      const top = (await app.button(brand).boundingBox())?.y ?? -1
      return top > 100 && top < 780
    }
    await app.button('C').click()
    await expect(app.button('C')).toHaveAttribute('aria-current', 'true')
    await expect.poll(() => isInView('长虹(Changhong)')).toBe(true)

    await app.field('品牌中文名或英文名').fill('没有的牌子')
    await app.button('搜索').click()
    await app.expectToast('暂未收录您输入的品牌')
    // Spaces around the word and the case of its letters must not matter: this finds
    // 松下(Panasonic).
    await app.field('品牌中文名或英文名').fill(' panasonic ')
    await app.button('搜索').click()
    await expect.poll(() => isInView('松下(Panasonic)')).toBe(true)
    await app.field('品牌中文名或英文名').fill('三菱')
    await app.button('搜索').click()
    await expect.poll(() => isInView('三菱(Mitsubishi)')).toBe(true)
    await app.field('品牌中文名或英文名').fill('格力')
    await app.button('搜索').click()
    await expect.poll(() => isInView('格力(Gree)')).toBe(true)
    // A search moves the list but leaves the marked letter alone. Only scrolling by hand marks G,
    // and the hover puts the mouse over the list so that the wheel reaches it.
    await expect(app.button('C')).toHaveAttribute('aria-current', 'true')
    await app.button('格力(Gree)').hover()
    await app.page.mouse.wheel(0, 10)
    await expect(app.button('G')).toHaveAttribute('aria-current', 'true')

    await app.button('格力(Gree)').click()
    await app.button('知道了').click()
    // The first step back returns to the brands at the place that was left, the second to the
    // types.
    await app.back()
    await expect.poll(() => isInView('格力(Gree)')).toBe(true)
    await app.back()

    for (const [type, brand] of Object.entries({ 机顶盒: '东方有线', 风扇: '艾美特', 电视: '海信' })) {
      await app.within(app.role('dialog', '添加遥控器')).button(type).click()
      await app.button(brand).first().click()
      if (size === 'phone') await app.button('知道了').click()
      await app.button(/码库选择/).waitFor()
      await app.back()
      await app.back()
    }
    // One request for each type in the order visited: the air conditioner first, then the three of
    // the loop.
    const families = sent(control, 'matchingInfraredRemote').map(({ ir_types }) => ir_types)
    expect(families).toEqual(['01', '03', '05', '02'])
  },
)
