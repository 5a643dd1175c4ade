/*
 * Drives the phone's scene editor through whole user journeys and then compares what the simulated
 * server holds with what was entered. `sceneNamed` hands out the simulator's own object, so a save
 * shows up in the variable fetched before it, and a test that needs the former state must clone
 * it. Server behaviour is arranged on `control` ahead of the tap that sends the request.
 * Background pictures are checked apart from the scene, in the browser's storage under
 * `sceneImgs`, where they are filed by scene id.
 */
import { expect, test } from '../kit'
import {
  actionRows,
  chooseCyan,
  dragAction,
  edit,
  openEditor,
  save,
  sceneNamed,
  swipeAway,
  turn,
} from './sceneEditing'

test('a scene is renamed, moved, sorted, delayed and pictured, also after a refusal', async ({
  start,
  control,
}) => {
  const app = await start({ entry: 'blank' })
  const scene = sceneNamed(control, '回家')
  await edit(app, scene)
  const rows = actionRows(app)

  // The field drops `#`, the full-width brackets and the emoji but keeps letters, digits and
  // Chinese characters.
  await app.field('请输入名称').fill('客厅#1（主）🎉')
  await expect(app.field('请输入名称')).toHaveValue('客厅1主')
  // A refused character leaves the caret in its place.
  await app.field('请输入名称').press('Home')
  // After `Home` the caret stands at 0. `我` is entered, `-` is refused, and `的` has to follow `我`;
  // a caret thrown to the end by the refusal would give `我客厅1主的`.
  await app.page.keyboard.type('我-的')
  await expect(app.field('请输入名称')).toHaveValue('我的客厅1主')
  await app.tap(/^区域/)
  await turn(app.role('spinbutton'), 'ArrowDown')
  await app.tap('确定')
  await app.tap('选择背景')
  await app.tap('背景3')

  // The typed place belongs to its own row, though the field is left by touching another.
  await rows.nth(2).getByLabel('顺序').fill('0')
  // This click takes the focus from the third row, which commits its `0`. The rows are re-sorted
  // at that moment, so a commit that went by the newly touched row would move the wrong action to
  // the front.
  await rows.nth(1).getByLabel('顺序').click()
  await expect(rows.first()).toContainText('客厅窗帘')
  await dragAction(app, '客厅窗帘', 2)
  await expect(rows).toHaveText([/玄关灯/, /客厅吊灯/, /客厅窗帘/])
  // With the middle row gone, 客厅窗帘 becomes index 1, which is the row that gets the delay below.
  await swipeAway(rows.nth(1))
  await expect(rows).toHaveCount(2)

  await app.tap('显示延时')
  await rows.nth(1).getByRole('button', { name: /^延时/ }).click()
  // Minutes go to their end before hours do. The row must still read 05时00分, so reaching the fifth
  // hour has to pull the minutes back to 0: five hours is the most these wheels give.
  await turn(app.role('spinbutton', '分'), 'End')
  await turn(app.role('spinbutton', '时'), 'End')
  await app.tap('确定')
  await expect(rows.nth(1)).toContainText('05时00分00秒000毫秒')

  // A refused save has to keep the editor open with all its changes, because the second save sends
  // them without any being entered again. The picture may be stored only after the server has
  // accepted.
  control.refuseNext('editorCustomScene', '稍后再试')
  await app.tap('保存')
  await app.expectToast('稍后再试')
  expect(await app.stored('sceneImgs')).toBeUndefined()
  await save(app)
  // `timer` counts tenths of a second: 5 h are 18 000 s, hence 180 000.
  expect(scene).toMatchObject({
    groups_func_name: '我的客厅1主',
    room_name: '餐厅',
    execute: [
      { equipment_name: '玄关灯', timer: 0 },
      { equipment_name: '客厅窗帘', timer: 180_000 },
    ],
  })
  expect(await app.stored('sceneImgs')).toMatchObject([
    { id: scene.groups_func_id, img: '/static/sceneBackImgs/sb-img-3.png' },
  ])
})

test('a copy takes the current values, and keeps a delay that the wheels cannot show', async ({
  start,
  control,
}) => {
  // Both reports come before the copy is made, so that the devices differ from the values in the
  // scene. The raw `0c` has to be shown as 28℃ and yet be saved as `0c`.
  control.report('书房台灯', '亮度', 33)
  control.report('影音室空调', '温度', '0c')
  const app = await start({ entry: 'blank' })
  // Without the clone, the comparison at the end would hold the simulator's object against itself
  // and pass even if copying had changed the original.
  const source = structuredClone(sceneNamed(control, '夜读'))
  await edit(app, source, true)

  await app.tap('同步设备当前状态')
  await expect(app.text('温度: 28℃')).toBeVisible()
  await expect(app.text('亮度: 33%')).toBeVisible()
  await expect(app.button(/旧壁灯/)).toHaveCount(0)
  // The picker is opened and confirmed with no wheel turned. This delay lies above the five hours
  // at which the wheels end, so a picker that wrote back its own position would shorten it.
  await app.tap(/^延时 05时59分59秒900毫秒/)
  await expect(app.role('spinbutton', '时')).toBeVisible()
  await app.tap('确定')
  for (const lamp of [/电视墙灯带/, /星空氛围灯/]) {
    await app.tap(lamp)
    await chooseCyan(app.role('slider', '颜色'))
    await app.tap('确定')
    // The next lamp can be tapped only when the dialog of the previous one has gone.
    await expect(app.dialog).toHaveCount(0)
  }
  await save(app, '创建成功!')

  const copy = sceneNamed(control, '复制的夜读')
  // Only the RGBW lamp has a byte for its brightness.
  expect(copy.execute.slice(3, 5).map(({ value }) => Number(value))).toEqual([0x7fff, 0x7fffff])
  // The untouched delay is the last of the three: 5 h 59 min 59.9 s are 21 599.9 s, or 215 999
  // tenths.
  expect(copy.execute.slice(5, 8)).toMatchObject([{ value: '0c' }, { value: '01' }, { timer: 215_999 }])
  expect(sceneNamed(control, '夜读')).toEqual(source)
  // Array matching also compares lengths, so this proves that the source scene got no entry of its
  // own.
  expect(await app.stored('sceneImgs')).toMatchObject([{ id: copy.groups_func_id }])
})

test('an automation gets timers, a logic and a period over midnight', async ({ start, control }) => {
  const app = await start({ entry: 'blank' })
  const automation = sceneNamed(control, '进门亮灯')
  await edit(app, automation)

  // Taking the condition away first leaves the automation with nothing to start it, which the save
  // must refuse.
  await swipeAway(app.role('list', '条件').getByRole('listitem'))
  await app.tap('保存')
  await app.expectToast('请先添加执行条件!')

  await app.tap('添加触发条件')
  await app.tap(/^定时/)
  // With all three wheels at their ends the time is saved as `24:59`; the hours run up to 24 here.
  for (const wheel of ['上午或下午', '时', '分']) await turn(app.role('spinbutton', wheel), 'End')
  await app.tap('重复 仅限一次')
  await app.tap('周二')
  // Tuesday is ticked and then cancelled. The next opening has to start from the former choice, or
  // `weekly` would be saved as `[2, 5]` instead of `[5]`.
  await app.tap('取消')
  await app.tap('重复 仅限一次')
  await app.tap('周五')
  await app.tap('确定')
  await expect(app.button('重复 周五')).toBeVisible()
  await app.tap('确定')

  await app.tap('当满足任一条件时')
  await app.tap('当满足所有条件时')
  await app.tap('添加触发条件')
  // The longer pattern is needed now that the list holds a timer, whose own text may begin with
  // the same word. The refusal comes on confirming and leaves the dialog open, so it is closed by
  // hand.
  await app.tap(/^定时 如/)
  await app.tap('确定')
  await app.expectToast('不能添加多个定时条件!')
  await app.within(app.dialog).button('返回').click()

  await app.tap('生效时间段 全天')
  await app.tap('自定义')
  await app.tap('结束时间 24:00')
  // `Home` turns the end to 01:00, the same as the start. An end that isn't later than the start
  // counts as the next day, so it is saved with 24 hours added: 1 + 24 gives `25:00`.
  await turn(app.role('spinbutton', '时'), 'Home')
  await app.tap('确定')
  await expect(app.button('结束时间 01:00')).toBeVisible()
  await app.tap('确定')
  await expect(app.text('每天 当日01:00-次日01:00')).toBeVisible()

  await save(app)
  expect(automation.condition).toEqual([])
  expect(automation.info).toEqual({
    logic: 'and',
    timer: [{ timerType: '定时', time: '24:59', weekly: [5], date: '' }],
    timerange: { time: ['01:00', '25:00'], weekly: [1, 2, 3, 4, 5, 6, 7] },
  })
  expect(await app.stored('sceneImgs')).toBeUndefined()
})

test('a reply for an editor that was left leaves the next one alone', async ({ start, control }) => {
  const app = await start({ entry: 'blank' })
  const first = sceneNamed(control, '回家')
  await edit(app, first)
  const release = control.holdNext('editorCustomScene')
  // The second Enter goes to whatever has the focus while the first save is unanswered. It must
  // send nothing, as the count of one request at the end shows.
  await app.button('保存').press('Enter')
  await app.page.keyboard.press('Enter')
  await control.waitForRequest('editorCustomScene')
  await app.back()
  await expect(app.front).toHaveAttribute('data-route', /blank/)
  // Leaving has to lift the mask although the reply is still held back, or the next editor could
  // not be opened.
  await expect(app.mask).toBeHidden()

  await edit(app, sceneNamed(control, '用餐'))
  // Only now, with another editor in front, does the first save get its reply. It still brings its
  // toast and stores its picture under the first scene's id, but in the three seconds wound on it
  // must not close or refill the editor of 用餐.
  release()
  await app.expectToast('更新成功!')
  await app.wind(3000)
  await expect(actionRows(app)).toHaveCount(2)
  expect(control.requests('editorCustomScene')).toHaveLength(1)
  expect(await app.stored('sceneImgs')).toMatchObject([{ id: first.groups_func_id }])
})

test('a new KNX timer task says what it lacks, and asks for the floor before the room', async ({
  start,
  control,
}) => {
  const home = control.home('knx')
  // Floor and room are appended, since `chooseLast` turns a wheel to its end and would otherwise
  // pick others than 阁楼 and 茶室.
  home.floors.push({ floor_id: 9001, floor_name: '阁楼' })
  home.rooms.push({ room_id: 9002, room_name: '茶室', floor_id: 9001, home_id: home.home_id, sort: 9 })
  const app = await start({ entry: 'blank', home: 'knx' })
  await openEditor(app, { create: 'automation' })
  await expect(app.text('创建定时任务')).toBeVisible()
  // Saving names just the first thing that is missing, in the order name, room, time, repeat,
  // action. The calls below depend on that order, each filling one gap before asking for the next.
  async function lacks(text: string) {
    await app.tap('保存')
    await app.expectToast(text)
  }
  // Some pickers have several wheels, and only the first is turned. Waiting for the dialog to go
  // keeps the next tap from landing on it.
  async function chooseLast(row: RegExp) {
    await app.tap(row)
    await turn(app.role('spinbutton').first(), 'End')
    await app.tap('确定')
    await expect(app.dialog).toHaveCount(0)
  }

  await lacks('请先输入名称!')
  await app.field('请输入名称').fill('早茶')
  await lacks('请先选择房间!')
  await app.tap(/选择区域/)
  await app.expectToast('请先选择楼层!')
  await chooseLast(/选择楼层/)
  await chooseLast(/选择区域/)
  await expect(app.button('区域 茶室')).toBeVisible()
  await lacks('请先选择时间!')
  await chooseLast(/选择时间/)
  await lacks('请先选择重复!')
  await app.tap(/选择重复/)
  // Sunday is ticked before Saturday on purpose: the summary must read 周末 in whichever order the
  // days were chosen.
  for (const name of ['周日', '周六', '确定']) await app.tap(name)
  await expect(app.button('重复 周末')).toBeVisible()
  await lacks('请先添加执行任务!')
})

test('a KNX timer task holds one action, and saves its time and days', async ({ start, control }) => {
  const app = await start({ entry: 'blank', home: 'knx' })
  const task = sceneNamed(control, '定时开帘', 'knx')
  await edit(app, task)
  await app.tap('添加执行动作')
  await app.expectToast('定时任务中只允许编辑单个场景！')
  await app.tap('时间 07:00')
  // `PageDown` moves the minutes by five, so 07:00 becomes 07:05.
  await turn(app.role('spinbutton', '分'), 'PageDown')
  await app.tap('确定')
  await app.tap('重复 工作日')
  // Tapping Monday takes it out of the working days and leaves `[2, 3, 4, 5]`.
  for (const name of ['周一', '确定']) await app.tap(name)
  await app.tap(/^延时：/)
  await turn(app.role('spinbutton', '秒'), 'ArrowDown')
  await app.tap('确定')
  await save(app)
  expect(task.info.timer).toEqual([{ date: '', time: '07:05', weekly: [2, 3, 4, 5] }])
  expect(task.execute).toMatchObject([{ timer: 10 }])
})

test('a long name of a function leaves its value in sight', async ({ start, control }) => {
  const scene = sceneNamed(control, '回家')
  Object.assign(scene.execute[0] ?? {}, { show_name: '很长的名字'.repeat(8) })
  const app = await start({ entry: 'blank' })
  await edit(app, scene)

  const line = actionRows(app).first().locator('.summary__detail')
  await expect(line).toContainText('很长的名字: ')
  // A range measures the text itself, even where the line would clip it, so a value pushed out of
  // sight shows as a positive overhang. One pixel is allowed for fractions in the layout.
  const overhang = await line.evaluate((element) => {
    const text = document.createRange()
    text.selectNodeContents(element.lastElementChild ?? element)
    return text.getBoundingClientRect().right - element.getBoundingClientRect().right
  })
  expect(overhang).toBeLessThan(1)
})

test('a small phone tells two neighbouring lamps apart', async ({ start, control }) => {
  const scene = sceneNamed(control, '回家')
  Object.assign(scene.execute[0] ?? {}, { equipment_name: '主卧床头左侧壁灯', room_name: '二楼主卧' })
  const app = await start({ entry: 'blank', viewport: { width: 320, height: 568 } })
  await edit(app, scene)
  // Text cut off by styling is still whole in the DOM, so a text check would pass. Content wider
  // than its box gives the cut away.
  const isCut = (element: Element) => element.scrollWidth > element.clientWidth
  for (const text of ['主卧床头左侧壁灯', '二楼主卧'])
    expect(await app.text(text).evaluate(isCut)).toBe(false)
})
