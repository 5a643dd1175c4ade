/*
 * Works through the pad's editor for scenes and automations, with the phone's beside it in one
 * test, and checks what reaches the simulator's record. A test takes a record by name, opens it,
 * goes through the setters and saves; the record stays the same object, so it shows the result
 * once the save is through. Each setter has to close before the next row is tapped. `meaning`
 * makes records comparable whatever form their ranges have. Refusals are checked by their toasts.
 */
import type { GroupsFuncDetail, SceneFuncItem } from '../../src/types/scenes'
import { expect, test } from '../kit'
import { actionRows, chooseCyan, dragAction, edit, openEditor, save, sceneNamed, turn } from './sceneEditing'

/** A range may travel as text or as a list, and be offered "同步". */
function meaning(record: GroupsFuncDetail) {
  const plain = ({ value_range, ...item }: SceneFuncItem) => {
    // An empty text counts as an empty list, so '' and [] both give [].
    const range: { name: string }[] =
      typeof value_range === 'string' ? JSON.parse(value_range || '[]') : value_range
    return { ...item, range: range.filter(({ name }) => name !== '同步') }
  }
  // A deep copy, because the record itself changes with the saves and `before` would change along
  // with it.
  return structuredClone({
    ...record,
    condition: record.condition.map(plain),
    execute: record.execute.map(plain),
  })
}

test.for(['夜读', '书房联动'])(
  '%s means the same after being saved on phone and pad in turn',
  async (name, { start, control }) => {
    const phone = await start({ entry: 'blank' })
    const pad = await start({ entry: 'blank', size: 'pad' })
    const record = sceneNamed(control, name)
    const before = meaning(record)

    for (const app of [phone, pad, phone, pad]) {
      await edit(app, record)
      // Confirming a setter without touching it changes nothing either.
      for (const row of app === pad ? [/星空氛围灯/, /影音室空调.*温度/, /书房空调.*模式/] : []) {
        await app.tap(row)
        await app.within(app.dialog).button('保存').click()
        await expect(app.dialog).toHaveCount(0)
      }
      await save(app)
      // Compared with the state before the first save, not with the previous turn, so small losses
      // can't add up unseen.
      expect(meaning(record)).toEqual(before)
    }
  },
)

test('the values, delay, period and room of an automation are changed', async ({ start, control }) => {
  const app = await start({ entry: 'blank', size: 'pad' })
  const record = sceneNamed(control, '书房联动')
  await edit(app, record)
  // Looked up anew at each use, so this one name serves every dialog opened below.
  const dialog = app.within(app.dialog)
  async function set(row: RegExp, ...taps: string[]) {
    await app.tap(row)
    for (const name of [...taps, '保存']) await dialog.button(name).or(dialog.role('radio', name)).click()
    await expect(app.dialog).toHaveCount(0)
  }

  await app.tap(/大于 60%/)
  await dialog.button(/^60/).click()
  await dialog.role('textbox').fill('150')
  await dialog.button('保存').click()
  await app.expectToast('请输入正确的值!')
  await dialog.button('取消').click()
  // The refused 150 was dropped by cancelling, so this starts from 60 again: 增加 makes it 61, and
  // turning the sign to less and back must leave that 61.
  await set(/大于 60%/, '增加')
  await set(/书房空调.*温度: 同步/, '等于', '增加')
  await set(/大于 61%/, '小于')
  await set(/小于 61%/, '大于')
  await set(/次卧灯/, '关')
  await app.tap(/电视墙灯带/)
  await chooseCyan(dialog.role('slider', '颜色'))
  await dialog.button('保存').click()
  await set(/模式: 制热/, '同步')
  await app.tap(/星空氛围灯/)
  const brightness = dialog.role('slider', '明暗度')
  // At the dark end the dot is black. End must still bring out a colour: the record gets 0x64c8ff,
  // whose three bytes differ, and not a grey.
  await brightness.press('Home')
  await expect(brightness.locator('.slider__dot')).toHaveCSS('background-color', 'rgb(0, 0, 0)')
  await brightness.press('End')
  await expect(brightness.locator('.slider__dot')).toHaveCSS('background-color', /\b255\b/)
  await dialog.button('保存').click()

  await actionRows(app).first().getByRole('button', { name: /^延时/ }).click()
  // 59 h, 59 min and 59 s make 212400 + 3540 + 59 = 215999, the `timer` expected below. The
  // milliseconds have no part in that number.
  for (const wheel of ['时', '分', '秒', '毫秒']) await turn(app.role('spinbutton', wheel), 'End')
  await app.tap('确定')

  await app.tap(/^生效时间段/)
  await turn(app.role('group', '结束时间').getByRole('spinbutton').first(), 'End')
  await expect(dialog.text('次日 下午 06:30')).toBeVisible()
  await app.tap('周六')
  await dialog.button('保存').click()
  await expect(app.dialog).toHaveCount(0)

  await app.tap('二楼')
  await app.tap('一楼')
  await expect(app.button('客厅')).toBeVisible()
  await app.field('请输入自动化名称').fill('夜-读(新)')
  await save(app)

  // The hyphen is dropped from the name, the brackets stay.
  expect(record).toMatchObject({ groups_func_name: '夜读(新)', room_name: '客厅' })
  // Hours run on past midnight: 06:30 in the afternoon of the next day is 24 + 18 = 42, hence
  // 42:30. 周六 is stored as 7.
  expect(record.info.timerange).toEqual({ time: ['22:00', '42:30'], weekly: [7] })
  expect(record.condition[0]).toMatchObject({ gle: '>', value: '61' })
  expect([0, 2, 3, 4, 9, 10].map((place) => record.execute[place])).toMatchObject([
    { timer: 215_999 },
    { gle: '~', value: '~' },
    { value: String(0x7fff) },
    { value: String(0x64c8ff) },
    { gle: '=', value: '17' },
    { gle: '=', value: '0' },
  ])

  await edit(app, record)
  await app.tap(/星空氛围灯/)
  await chooseCyan(dialog.role('slider', '颜色'))
  await dialog.button('保存').click()
  await save(app)
  expect(record.execute[4]?.value).toBe(String(0x7fffff))

  const scene = sceneNamed(control, '回家')
  await edit(app, scene)
  await dragAction(app, '客厅窗帘', 0)
  await save(app)
  expect(scene.execute.map((action) => action.equipment_name)).toEqual(['客厅窗帘', '玄关灯', '客厅吊灯'])
})

test('a second timer fixes the logic; an automation is deleted after a question', async ({
  start,
  control,
}) => {
  const app = await start({ entry: 'blank', size: 'upright' })
  const record = sceneNamed(control, '清晨开帘')
  await edit(app, record)
  await expect(app.button('当满足任一条件时')).toBeVisible()
  await app.tap('添加条件')
  await app.tap(/^定时 例如/)
  await app.tap('每天')
  await app.tap('确定')
  await expect(app.text('周一、周二、周三、周四、周五、周六、周日')).toBeVisible()
  await expect(app.button('当满足任一条件时')).toHaveCount(0)

  await app.button('删除').first().click()
  await expect(app.text('是否确定删除 清晨开帘 ?')).toBeVisible()
  await app.decline('deleteCustomScene')
  await app.button('删除').first().click()
  await app.tap('确定')
  await app.expectToast('删除成功!')
  await expect(app.front).toHaveAttribute('data-route', /blank/)
  expect(control.home().scenes).not.toContain(record)
})

test('a timer task of a KNX home has one weekly timer and one action', async ({ start, control }) => {
  const app = await start({ entry: 'blank', size: 'pad', home: 'knx' })
  await edit(app, sceneNamed(control, '定时开帘', 'knx'))
  await app.tap('添加操作')
  await app.expectToast('定时任务中只允许编辑单个场景！')
  await app.tap('返回')

  await openEditor(app, { create: 'automation' })
  await app.tap('添加条件')
  await app.tap('确定')
  await app.expectToast('请先设置执行次数!')
  // A timer without a day is refused and its dialog stays open, so 周三 can still be ticked. With
  // that timer in place a second one is turned down.
  for (const name of ['周三', '确定', '添加条件']) await app.tap(name)
  await app.expectToast('已存在定时条件!')
})

test('the option page refuses a scene in a scene, and two pauses in a row', async ({ start, control }) => {
  const app = await start({ entry: 'blank', size: 'pad' })
  await edit(app, sceneNamed(control, '回家'))
  await app.open('/pages/scene/pad_EditorScene')
  await app.tap(/^场景/)
  await app.expectToast('场景中无法编辑添加场景!')
  // The editor beneath this page has a 保存 of its own, so the search is limited to the front page.
  // Saving here adds a pause, which is why the second save below is refused.
  await app.within(app.front).button('保存').click()
  await expect(app.front).toHaveAttribute('data-route', /pad_SceneEditor/)
  await app.open('/pages/scene/pad_EditorScene')
  await app.within(app.front).button('保存').click()
  await app.expectToast('不能连续添加多个延时指令!')
})
