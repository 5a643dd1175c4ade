// A screen on the wall or on a stand, which nobody touches while others change the home.
import { expect, test } from '../kit'
import type { App } from '../kit/app'

const card = (app: App, name: string) => app.role('article', name)
/**
 * This makes 305 seconds. The first test shows why that is enough: no reading after 4 minutes, and
 * one within the next 65 seconds.
 */
const READ_AGAIN = 5 * 60_000 + 5000

test.for(['phone', 'pad'] as const)(
  '%s: what others rename or remove shows by itself, in a pause',
  async (size, { start, control }) => {
    const app = await start({ size })
    await expect(card(app, '电视墙灯带')).toBeVisible()
    // The start reads the list too. Its requests must be over before they are cleared, or the
    // check for an empty list after four minutes would count them.
    await app.settle()
    control.clearRequests()
    const { devices } = control.home()
    // The device must still be in the home: for one that isn't, `indexOf` gives -1 and `splice`
    // would take out the last device instead.
    const remove = (name: string) => devices.splice(devices.indexOf(control.device(name)), 1)
    remove('电视墙灯带')
    control.device('客厅吊灯').equipment_name = '客厅大灯'
    // With the order turned round, a tab remembered by its position would now be another room. The
    // check of the selected tab below relies on this.
    control.home().rooms.reverse()
    await app.wind(4 * 60_000)
    expect(control.requests('getDeviceList')).toEqual([])

    // The finger comes while the reply is on its way.
    const release = control.holdNext('getDeviceList')
    // Together with the four minutes before, this is 5:05. The hold is set up beforehand, so the
    // request goes out but its reply waits for `release`.
    await app.wind(65_000)
    await control.waitForRequest('getDeviceList')
    await app.button(/^客厅吊灯/).hover({ position: { x: 5, y: 5 } })
    await app.page.mouse.down()
    release()
    await app.settle()
    await app.wind(1000)
    // The reply has arrived, but the button is still down, so the removed device must keep its
    // card until the press ends.
    await expect(card(app, '电视墙灯带')).toBeVisible()
    // The pointer leaves the card before the button is let go, so that the press doesn't end as a
    // click on it.
    await app.page.mouse.move(0, 0)
    await app.page.mouse.up()
    await app.wind(6000)
    await expect(card(app, '客厅大灯')).toBeVisible()
    await expect(card(app, '电视墙灯带')).toHaveCount(0)
    await expect(app.role('tab', size === 'pad' ? '全屋' : '客厅')).toHaveAttribute('aria-selected', 'true')

    // The app still shows this device, as it hasn't read the list since. The refused switching
    // must remove the card within 8 seconds, well before the next regular reading.
    remove('沙发射灯')
    await app.role('switch', '沙发射灯').click()
    await app.expectToast('设备不存在')
    await app.wind(8000)
    await expect(card(app, '沙发射灯')).toHaveCount(0)

    // Two kinds of failure at once: one request gets no reply, the other a refusal. A reading that
    // nobody asked for must fail without a message and leave the known home on screen.
    control.dropAlways('getDeviceList')
    control.refuseNext('getFloorList', '请稍后再试')
    await app.wind(READ_AGAIN)
    await app.settle()
    expect(await app.toasts()).toEqual([])
    await expect(card(app, '客厅大灯')).toBeVisible()
  },
)

test('a refusal at the start voids no reply that is still on its way', async ({ start, control }) => {
  // The start itself sends these requests, so the refusal and both holds must be in place before
  // `start`.
  control.refuseNext('getUsedSceneData', '服务器忙')
  const releases = [control.holdNext('getDeviceList'), control.holdNext('getDeviceList')]
  const app = await start()
  await app.expectToast('服务器忙')
  await app.wind(5000)
  // The button is down when the replies come, yet the card must appear. A press holds back changes
  // to a home already shown, not the first list.
  await app.page.mouse.down()
  releases.forEach((release) => release())
  await expect(card(app, '客厅吊灯')).toBeVisible()
})

test('a pad keeps its place while others add rooms and floors before it', async ({ start, control }) => {
  const app = await start({ size: 'pad', state: 'large' })
  const tiles = app.css('.room-page')
  const room = app.role('tab', '103室')
  await room.click()
  // The place to keep has two parts, the selected room and the scroll position, and both are
  // compared at the end.
  await tiles.evaluate((page) => page.scrollTo(0, 150))
  const { rooms, floors } = control.home()
  // Adding at the front moves every existing room up by one, so a selection kept by index would
  // land on another room. The copy needs an id of its own to count as a new room.
  rooms.unshift({ ...rooms[0]!, room_id: 9001, room_name: '门厅' })
  floors.unshift({ floor_id: 9002, floor_name: '地下室' })
  // A press whose end is lost, since what was pressed has gone.
  await app.page.mouse.down()
  await app.wind(READ_AGAIN)
  await expect(app.role('tab', '门厅')).toBeVisible()
  await app.settle()
  await expect(room).toHaveAttribute('aria-selected', 'true')
  expect(await tiles.evaluate((page) => page.scrollTop)).toBe(150)
})

test('devices and scenes are read again when the app comes back to their tab', async ({ start, control }) => {
  const app = await start()
  await app.tap('设备')
  const curtains = app.button(/^窗帘/)
  // The text is read only once it contains a slash. Read earlier, it could differ later merely
  // because loading had finished, and the comparison below would prove nothing.
  await expect(curtains).toContainText('/')
  const before = await curtains.innerText()
  await app.settle()
  await app.cover(true)
  const { devices, scenes } = control.home()
  devices.splice(devices.indexOf(control.device('客厅窗帘')), 1)
  // The network is slower to wake.
  control.dropNext('getFloorList')
  await app.cover(false)
  // The new text isn't spelled out: with one curtain fewer, it only has to differ from the one
  // noted before.
  await expect.poll(() => curtains.innerText()).not.toBe(before)

  await app.tap('场景')
  await expect(app.text('离家')).toBeVisible()
  await app.cover(true)
  // The scene is renamed while the app is covered, so the new name can only come from a reading
  // after the return.
  scenes.find((scene) => scene.groups_func_name === '离家')!.groups_func_name = '出门'
  await app.cover(false)
  await expect(app.text('出门')).toBeVisible()
  expect(await app.toasts()).toEqual([])
})
