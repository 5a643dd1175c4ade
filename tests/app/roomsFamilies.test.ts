/*
 * Drives the device page and the list of lamps by room, on the phone and on the pad, against a
 * simulated home. `control` shapes that home before `start` and then plays the server: it reports
 * values, holds or scripts replies and records requests. The expectations compare what the page
 * counts, what was sent and what value the simulator holds afterwards. `openLighting` leads to the
 * lamps, and `turn` presses a key inside one named group. Where reported values matter, the socket
 * is awaited first, since a value reported earlier could pass unheard.
 */
import { expect, test } from '../kit'
import type { App } from '../kit/app'

/**
 * Keys such as 全开 recur in several groups on one page, so the button is sought only within the
 * group of the given name.
 */
const turn = (app: App, group: string, key: string) =>
  app.within(app.role('group', group)).button(key).click()

/**
 * The button carries its count after the name, hence the pattern with a digit. The wait for the
 * heading keeps later steps from acting on the page before.
 */
async function openLighting(app: App) {
  await app.role('tab', '设备').click()
  await app.button(/^照明 \d/).click()
  await expect(app.role('heading', '灯光')).toBeVisible()
}

test.for(['phone', 'pad'] as const)(
  '%s: the counts follow the frames, not the reply',
  async (size, { start, control }) => {
    control.home().devices = control.home().devices.filter((device) => device.category_id !== 5)
    const { ref_num } = control.record('阳台灯')
    // Only the app's storage says that 阳台灯 is offline; the simulator is left as it was, so the two
    // disagree from the start.
    const app = await start({ size, storage: { equipment_online: { [ref_num]: 0 } } })
    await app.role('tab', '设备').click()
    await control.waitForSocket()
    await turn(app, '全部照明', '全关')
    await expect(app.button(/^照明 0\//)).toBeVisible()
    // A device that is only thought to be offline must not stay on.
    expect(control.requests('controlCluster')[0]?.fields.equipment_list).toContainEqual({ ref_num, num: '1' })
    // The command reaches lamps in several rooms, and the socket keeps its 1 because it is no
    // lamp.
    expect(['客厅吊灯', '床头灯', '电视插座'].map((name) => control.value(name, '开关'))).toEqual([
      '0',
      '0',
      '1',
    ])
    // This reply claims success without any lamp having reported. The single report for 厨房灯 then
    // brings the count to 1; counting from the reply would have lit every lamp of the group.
    control.replyNext('controlCluster', { code: 200 })
    await turn(app, '全部照明', '全开')
    await control.waitForRequest('controlCluster', 2)
    control.report('厨房灯', '开关', '开')
    await expect(app.button(/^照明 1\//)).toBeVisible()

    await expect(app.role('group', '全部音乐')).toHaveCount(0)
    await expect(app.button('智能五恒')).toBeVisible()
    await turn(app, '全部地暖', '全开')
    await app.expectToast('当前类型设备不存在!')
    // Still two requests: a group without devices is turned down in the app, and nothing is sent.
    expect(control.requests('controlCluster')).toHaveLength(2)

    await turn(app, '全部窗帘', '全关')
    await turn(app, '全部空调', '全开')
    await openLighting(app)
    const lamps = () => ['客厅吊灯', '厨房灯', '床头灯'].map((name) => control.value(name, '开关'))
    // The page shows one floor, and its buttons reach them all.
    await turn(app, '全部灯光', '全开')
    await expect.poll(lamps).toEqual(['1', '1', '1'])
    await turn(app, '全部灯光', '全关')
    await expect.poll(lamps).toEqual(['0', '0', '0'])
    // The whole sequence in order: two commands for the lamps, then curtains and air conditioners,
    // then two from the page of lamps. The floor heating is absent, as it was never sent.
    const commands = control.requests('controlCluster').map(({ fields }) => `${fields.types}=${fields.value}`)
    expect(commands.join(' ')).toBe('light=0 light=1 curtain=0 air=1 light=1 light=0')
  },
)

test('a pinned card stays on top after a restart', async ({ start, control }) => {
  const app = await start()
  await app.role('tab', '设备').click()
  await app.tap('置顶空调')
  await app.restart()
  await app.role('tab', '设备').click()
  await expect(app.role('region').first()).toContainText('空调')
  // Once pinned, the card no longer offers the button, so its absence shows that the pin itself
  // survived the restart.
  await expect(app.button('置顶空调')).toHaveCount(0)
  await expect(app.button('监控')).toHaveCount(0)
  // The pinned id 4 moves to the front and the others keep their order, each taking its position
  // as `sort`: id 4 gets 0, id 0 gets 1, id 3 gets 4 and id 5 stays at 5.
  expect(await app.stored(`${control.signIn().loginInfo.home}aggregaSort`)).toEqual(
    [4, 0, 1, 2, 3, 5, 6].map((id, sort) => ({ id, sort })),
  )
})

test('phone: a room is switched alone, and frames are applied during and after a visit', async ({
  start,
  control,
}) => {
  const { room_id } = control.record('客厅吊灯')
  // With four more lamps in the room, one frame carries enough devices for the intermediate counts
  // to be seen.
  for (const name of ['厨房灯', '玄关灯', '镜前灯', '餐边柜灯']) control.device(name).room_id = room_id
  const app = await start()
  await openLighting(app)
  await control.waitForSocket()
  const room = app.role('region', '客厅')

  // One frame switches them all. It is written a few devices at a time, and not at once by the tab below.
  const counts = await room.evaluateHandle((element) => {
    // The set lives in the page and gathers each distinct count the room shows, while the handle
    // lets the test read it later. Polling from outside could miss counts that last only a moment.
    const seen = new Set<string | undefined>()
    const note = () => seen.add(/\d+个/.exec(element.textContent ?? '')?.[0])
    new MutationObserver(note).observe(element, { subtree: true, childList: true, characterData: true })
    return seen
  })
  await turn(app, '客厅的灯光', '全开')
  await expect(room).toContainText(`${await app.within(room).role('article').count()}个灯光开着`)
  // One entry would mean that the count jumped straight to its end; more than one proves that it
  // passed through values between.
  expect(await counts.evaluate((seen) => seen.size)).toBeGreaterThan(1)
  await turn(app, '客厅的灯光', '全关')
  await expect(room).toContainText('0个灯光开着')
  expect(control.value('餐厅吊灯', '开关')).toBe('1')

  await app.button(/^客厅吊灯/).click()
  await expect(app.front).toHaveAttribute('data-route', /deviceDetail/)
  control.report('沙发射灯', '开关', '开')
  // The list that is read again on the way back is held, so the counts 1 and 2 can come only from
  // frames: the first arrived while the detail page was in front, the second while the list is
  // still pending.
  const release = control.holdNext('getDeviceList')
  await app.back()
  await expect(room).toContainText('1个灯光开着')
  control.report('电视墙灯带', '开关', '开')
  await expect(room).toContainText('2个灯光开着')
  release()

  await app.role('tab', '二楼').click()
  await app.role('tab', '阳台').click()
  await expect(app.role('article', '阳台灯')).toContainText('设备离线')
  await app.button(/^花架灯/).click()
  await app.expectToast('设备已离网，请重新入网该设备!')
})

test('room tabs and the list follow each other in a large home', async ({ start }) => {
  const app = await start({ state: 'large' })
  await openLighting(app)
  await app.role('tab', '109室').click()
  await expect(app.within(app.role('region', '109室')).role('article').first()).toBeVisible()
  // Scrolling takes time, so the position is polled until the heading stands near the top.
  await expect.poll(async () => (await app.role('heading', '109室').boundingBox())?.y).toBeLessThan(320)
  await expect(app.role('tab', '109室')).toHaveAttribute('aria-selected', 'true')
  // The bound shows that only part of the large home is in the document at once, so rows far from
  // the view must not be expected there.
  expect(await app.role('article').count()).toBeLessThan(40)
  // The wheel acts on what lies under the pointer, so the mouse goes over the list first. The
  // distance is far more than needed and ends at the top.
  await app.page.mouse.move(200, 600)
  await app.page.mouse.wheel(0, -50_000)
  await expect(app.role('tab', '101室')).toHaveAttribute('aria-selected', 'true')
})

test('pad: tiles switch in place, and the page reads again after the settings', async ({
  start,
  control,
}) => {
  const app = await start({ size: 'pad' })
  await openLighting(app)
  await control.waitForSocket()
  await app.button(/^客厅吊灯 /).click()
  // Reported while the dialog is open, so 35% in it must come from the frame and not from what was
  // loaded on opening.
  control.report('客厅吊灯', '亮度', 35)
  await expect(app.dialog).toContainText('35%')
  await app.tap('关闭窗口')
  await app.role('tab', '厨房').click()
  await app.role('switch', '厨房灯').click()
  await expect(app.role('region', '厨房')).toContainText('1个灯光开着')
  await turn(app, '厨房的灯光', '全关')
  await expect(app.role('region', '厨房')).toContainText('0个灯光开着')
  // Neither the single switch nor the button of the kitchen touched the lamp in the other room.
  expect(control.value('客厅吊灯', '开关')).toBe('1')

  await app.button(/^厨房灯 /).click()
  await app.tapEach('删除设备', '确定')
  await expect(app.dialog).toBeHidden()
  // A remaining lamp is awaited first, so the zero count below is taken from a drawn list and not
  // from an empty one.
  await expect(app.role('article', '客厅吊灯')).toBeVisible()
  await expect(app.role('article', '厨房灯')).toHaveCount(0)
})

test('pad: offline, a family has no floors and a plain switch opens no settings', async ({
  start,
  control,
}) => {
  const app = await start({ size: 'pad', user: { online: false } })
  await app.settle()
  // Counted once the start has settled; the comparison at the end then covers only what opening
  // and using the list sends.
  const floorRequests = control.requests('getFloorList').length
  await openLighting(app)
  await expect(app.role('tab', '主卧')).toBeVisible()
  await app.role('tab', '厨房').click()
  await app.button(/^厨房灯 /).click()
  await app.settle()
  await expect(app.dialog).toHaveCount(0)
  expect(control.requests('getFloorList')).toHaveLength(floorRequests)
})

test('the choice of families is kept per user', async ({ start }) => {
  const key = 'device_aggregation13800000001'
  const app = await start({ route: '/pages/home/deviceAggregation', storage: { [key]: [3] } })
  await expect(app.role('switch', '空调聚合')).toBeChecked()
  await app.role('switch', '灯光聚合').click()
  // The stored 3 stood for 空调聚合, and switching on 灯光聚合 adds 0. The result is in ascending order,
  // not in the order of the clicks.
  await expect.poll(() => app.stored(key)).toEqual([0, 3])
})
