/*
 * Drives the device settings in a real page against a simulated home, on the phone, where they are
 * a screen of their own, and on the pad, where they are a pop-up over the tiles. `start` opens the
 * app, while `control` reads and changes the simulator's records and holds, refuses or replaces
 * single replies. A step is often checked on both sides, by what the screen shows and by what the
 * simulator has stored or been asked. Faults are armed before the tap that sends the request,
 * because they hit the next request of that operation.
 */
import { choice, device, rangeOf, raw, setting, toggle } from '../../simulator/kit'
import { firmwareOf } from '../../simulator/operations/firmware'
import { expect, test, type App } from '../kit'
import { findCuts } from './walk/cuts'

const LAMP = '餐边柜灯'
const SETTINGS = '/pages/home/deviceSetting'
const BOTH = ['phone', 'pad'] as const

/** By way of the control screen; on the pad, from the device's tile. */
async function openSettings(app: App, size: 'phone' | 'pad', name: string) {
  if (size === 'phone') await app.openDevice(name)
  else {
    // The room is fixed, so on the pad a device has to be listed under 餐厅 to be opened this way.
    await app.role('tab', '餐厅').click()
    await app.text(name).first().click()
  }
  await app.tap('设备设置')
  // The delete button is the sign that the settings are up. An account that isn't offered it can't
  // come in through this helper.
  await expect(app.button('删除设备')).toBeVisible()
}

/**
 * A row is one button that reads as its title followed by the current value, as in 告警推送关闭, so the
 * pattern is anchored at the start and left open at the end. The title goes in unescaped and must
 * hold no regex characters.
 */
const row = (app: App, title: string) => app.button(new RegExp(`^${title}`))

test('phone: a device is renamed, moved and deleted, and each change leads back past its screen', async ({
  start,
  control,
}) => {
  // The later checks read the new name and room from this same object, and `not.toContain` looks
  // for it by identity, so it has to be fetched once, before the rename.
  const lamp = control.device(LAMP)
  const others = [{ id: 1, name: '空调', imgUrl: '' }]
  // Two entries are stored so that the deletion can be seen to take the lamp's own picture and
  // leave the one with id 1.
  const app = await start({
    storage: { deviceImgSource: [...others, { id: lamp.equipment_id, name: '灯光', imgUrl: '' }] },
  })
  const expectHome = () => expect(app.front).toHaveAttribute('data-route', /index\/index/)

  await openSettings(app, 'phone', LAMP)
  await expect(app.text(/调试日志|功能同步|设备类型图片/)).toHaveCount(0)
  await row(app, '设备名称').click()
  // A lone space counts as no name.
  await app.field('请输入设备名称').fill(' ')
  await app.tap('确定')
  await app.expectToast('输入的名称不能为空!')
  // "% " is not a valid escape and makes `decodeURIComponent` throw, so this name shows up any
  // place that decodes it without having encoded it. It also serves as the lookup key for the rest
  // of the test.
  await app.field('请输入设备名称').fill('100% 柜灯')
  await app.tap('确定')
  await expectHome()
  expect(lamp.equipment_name).toBe('100% 柜灯')

  await app.openDevice('100% 柜灯')
  // Requests under way are let through first, so that the hold below applies to a room list asked
  // for after this point.
  await app.settle()
  const sendRooms = control.holdNext('getRoomList')
  await app.tap('设备设置')
  await row(app, '所属区域').click()
  await expect(app.dialog).toContainText('加载中…')
  sendRooms()
  await expect(app.role('spinbutton', '区域列表')).toHaveAttribute('aria-valuetext', '餐厅')
  // One step up from 餐厅 is 客厅, the room the record must show after the confirmation.
  await app.role('spinbutton', '区域列表').press('ArrowUp')
  await app.tap('确定')
  await expect(app.text('是否确定更换区域?')).toBeVisible()
  await app.declineThenConfirm('modifyDeviceRoom', '确定')
  await expectHome()
  expect(lamp.room_name).toBe('客厅')

  await openSettings(app, 'phone', '100% 柜灯')
  await app.tap('删除设备')
  await app.declineThenConfirm('deleteDevice', '删除设备')
  await expectHome()
  expect(control.home('wifi').devices).not.toContain(lamp)
  expect(await app.stored('deviceImgSource')).toEqual(others)
  // This toast would mean that something still asked for the lamp after it was gone.
  expect(await app.toasts()).not.toContain('设备不存在')
})

test('pad: a refused name stays in its dialog, and an untouched room list sends the own room', async ({
  start,
  control,
}) => {
  const app = await start({ size: 'pad' })
  await openSettings(app, 'pad', LAMP)
  await row(app, '设备名称').click()
  await app.field('请输入设备名称').fill('')
  await app.tap('确定')
  await app.expectToast('输入的名称不能为空!')
  // The empty name is stopped in the app: no request has reached the simulator.
  expect(control.requests('modifyDeviceName')).toEqual([])
  await app.field('请输入设备名称').fill('柜灯')
  control.refuseNext('modifyDeviceName', '名称已存在')
  await app.tap('确定')
  await app.expectToast('名称已存在')
  // Nothing is typed again. The second tap succeeds because the refusal left both the dialog and
  // the name 柜灯 in place.
  await app.tap('确定')
  await expect(app.dialog).toHaveCount(0)

  await openSettings(app, 'pad', '柜灯')
  await row(app, '位置管理').click()
  await expect(app.role('radio', '餐厅')).toBeChecked()
  await expect(app.role('radio', '全屋')).toHaveCount(0)
  // The labels differ by a space: 确 定 belongs to the room list, 确定 to the question that follows.
  // The room was not touched, so the one request must carry the preselected 餐厅.
  await app.tap('确 定')
  await app.tap('确定')
  await expect(app.dialog).toHaveCount(0)
  expect(control.requests('modifyDeviceRoom')).toHaveLength(1)
  expect(control.device('柜灯').room_name).toBe('餐厅')
})

// Both layouts run the same flow with different wording, so each row brings its submit label, the
// toast for an empty choice and the title of the placeholder list.
test.for([
  ['phone', '确定', '请先选择要替换的设备!', '未替换设备'],
  ['pad', '确 定', '请先选择需要替换的设备!', '未设备替换'],
] as const)(
  "%s: a device takes a placeholder's place",
  async ([size, submit, nothingChosen, listTitle], { start, control }) => {
    // Read before the swap, since afterwards the placeholder's record is the one expected to carry
    // this id.
    const { equipment_id } = control.device(LAMP)
    const app = await start({ size })
    await openSettings(app, size, LAMP)
    await row(app, '设备替换').click()
    await app.button(/替换.*\(\d+\)/).click()
    await expect(app.role('dialog', listTitle)).toContainText('预留插座')
    await app.tap('关闭')

    await app.tap(submit)
    await app.expectToast(nothingChosen)
    await expect(app.role('radio', /./).first()).toContainText('预留壁灯')
    await app.role('radio', /预留壁灯/).click()
    await app.tap(submit)
    await expect(app.text('是否确定替换 预留壁灯 设备?')).toBeVisible()
    await app.declineThenConfirm('replaceDevice', submit)
    await app.expectToast('替换成功!')
    expect(control.device('预留壁灯').equipment_id).toBe(equipment_id)
    // On the pad the settings stay open and go over to the placeholder's name; on the phone they
    // are left, so the delete button is gone.
    await expect(app.button('删除设备')).toHaveCount(size === 'pad' ? 1 : 0)
    if (size === 'pad') await expect(row(app, '设备名称')).toContainText('预留壁灯')
  },
)

test('pad: the home waits for no new name or deletion, and shows them when they are answered', async ({
  start,
  control,
}) => {
  const app = await start({ size: 'pad' })
  await openSettings(app, 'pad', LAMP)
  const rename = control.holdNext('modifyDeviceName')
  await row(app, '设备名称').click()
  await app.field('请输入设备名称').fill('柜灯')
  await app.tap('确定')
  await expect(app.mask).toBeVisible()
  // Two steps back leave the name dialog and the settings while the reply is still held, and the
  // mask must not outlive them.
  await app.back()
  await app.back()
  await expect(app.dialog).toHaveCount(0)
  await expect(app.mask).toHaveCount(0)
  rename()
  await expect(app.role('article', '柜灯')).toBeVisible()

  await openSettings(app, 'pad', '柜灯')
  const release = control.holdNext('deleteDevice')
  await app.tapEach('删除设备', '确定', '关闭窗口')
  // The tile stays until the deletion is answered, even though the pop-up has been closed.
  await expect(app.role('article', '柜灯')).toBeVisible()
  release()
  await expect(app.role('article', '柜灯')).toHaveCount(0)
})

test('pad: a change that was never answered shows on the tile', async ({ start, control }) => {
  const app = await start({ size: 'pad' })
  async function loseReply(operation: 'modifyDeviceName' | 'deleteDevice') {
    // The release function is thrown away, so the simulator's reply to this request never arrives.
    control.holdNext(operation)
    await app.tap('确定')
    await control.waitForRequest(operation)
    // The mask has to be gone by 5,000 ms, while the request itself runs on until 5,000 + 55,000 =
    // 60,000 ms, when the timeout is told.
    await app.wind(5000)
    await expect(app.mask).toHaveCount(0)
    await app.wind(55_000)
    await app.expectToast('请求超时！')
  }
  await openSettings(app, 'pad', LAMP)
  await row(app, '设备名称').click()
  await app.field('请输入设备名称').fill('柜灯')
  await loseReply('modifyDeviceName')
  await app.tapEach('取消', '删除设备')
  // The rename was told as timed out, yet the tile behind the pop-up must already carry the new
  // name.
  await expect(app.role('article', '柜灯')).toHaveCount(1)
  await loseReply('deleteDevice')
  await expect(app.role('article', '柜灯')).toHaveCount(0)
  await expect(app.dialog).toHaveCount(0)
})

test.for(BOTH)('%s: a function is hidden only when that was accepted', async (size, { start, control }) => {
  const app = await start({ size })
  await openSettings(app, size, LAMP)
  const hidden = app.role('switch', '隐藏开关')
  control.refuseNext('updateFallDownPushTime', '网关正忙')
  await hidden.click()
  await app.expectToast('网关正忙')
  await expect(hidden).toHaveAttribute('aria-checked', 'false')
  await hidden.click()
  await expect(hidden).toBeChecked()
  const [stored] = control.device(LAMP).equipment_act.map(rangeOf)
  // The flag is the third entry of the first function's range. The phone stores it as the string
  // '1' and the pad as the number 1, and `toEqual` keeps the two apart.
  expect(stored?.map(({ value }) => value)).toEqual(['1', '0', size === 'phone' ? '1' : 1])
})

test("phone: a long name leaves its row's label whole on a small screen", async ({ start, control }) => {
  const name = '二楼主卧卫生间镜前灯带'
  // The rename comes before `control.record(name)`, which looks the lamp up by its new name.
  control.device(LAMP).equipment_name = name
  const viewport = { width: 320, height: 568 }
  const app = await start({ viewport, route: SETTINGS, parameters: { device: control.record(name) } })
  await app.settle()
  // `evaluate` sends the function's source into the page, so `findCuts` can use nothing from
  // outside its own body.
  await expect.poll(() => app.page.evaluate(findCuts, [name])).toEqual([])
})

test('phone: parameters follow the device, also over a lost connection, and a held button steps on', async ({
  start,
  control,
}) => {
  const app = await start({ route: SETTINGS, parameters: { device: control.record(LAMP) } })
  await control.waitForSocket()
  control.closeSockets()
  // Reported while no socket is open, this change can't arrive as a frame; the page has to catch
  // up once it is connected again.
  control.report(LAMP, '上电状态', '关灯')
  await app.wind(3000)
  await expect(row(app, '上电状态')).toContainText('关灯')
  await row(app, '上电状态').click()
  await app.tap('开灯')
  await app.expectToast('请求成功!')
  await expect(row(app, '上电状态')).toContainText('开灯')

  // Accepted, but never reported.
  control.replyNext('controlDevice', { code: 200, msg: '' })
  await row(app, '渐变时间').click()
  await app.tap('4')
  await app.settle()
  // 4 was accepted but the row keeps 1, because it follows what the device reports and not what
  // was tapped.
  await expect(row(app, '渐变时间')).toContainText('1')

  await row(app, '最低亮度').click()
  await app.button('增加').hover()
  await app.page.mouse.down()
  await expect
    .poll(async () => Number(await app.role('slider', '最低亮度').getAttribute('aria-valuenow')))
    .toBeGreaterThan(12)
  await app.page.mouse.up()
  // Read after the button is released, since the value climbs for as long as it is held. Two more
  // seconds then pass, and a stepping that went on would make the row differ from this number.
  const reached = await app.role('slider', '最低亮度').getAttribute('aria-valuenow')
  await app.wind(2000)
  await app.tap('确定')
  await expect(row(app, '最低亮度')).toHaveText(`最低亮度${reached}`)
})

test('pad: a number is typed past the lower bound, and a refusal keeps its page', async ({
  start,
  control,
}) => {
  const app = await start({ size: 'pad' })
  await openSettings(app, 'pad', LAMP)
  await row(app, '最低亮度').click()
  await app.tap('10')
  // 50 arrives as 5 and then 0, so the field must put up with a first digit below the lower bound
  // instead of correcting it at once.
  await app.page.keyboard.type('50')
  control.refuseNext('controlDevice', '设备正忙')
  await app.tap('确 定')
  await app.expectToast('设备正忙')
  await app.tap('确 定')
  await expect(row(app, '最低亮度')).toContainText('50')
  expect(control.value(LAMP, '最低亮度')).toBe('50')
})

test("phone: a lock's key is switched, and its alarms are silenced on this phone", async ({
  start,
  control,
}) => {
  const push = choice('告警推送', { 关闭: 0, 开启: 1 }, '开启')
  const functions = [setting(raw('动态密钥', '', { value_type: 0 })), setting(push)]
  control.addDevice(device('后门锁', '玄关', 42, functions))
  const app = await start({ route: SETTINGS, parameters: { device: control.record('后门锁') } })
  await row(app, '动态密钥').click()
  await expect(row(app, '动态密钥')).toHaveText('动态密钥开')
  // Switched on, the value is 32 hex digits, the first of them not 0, followed by 012c. Switched
  // off it is 36 zeros, which is the same length.
  expect(control.value('后门锁', '动态密钥')).toMatch(/^[1-9a-f][0-9a-f]{31}012c$/)
  await row(app, '动态密钥').click()
  await expect(row(app, '动态密钥')).toHaveText('动态密钥关')
  expect(control.value('后门锁', '动态密钥')).toBe('0'.repeat(36))

  await row(app, '告警推送').click()
  await app.tap('关闭')
  // The silence is kept in the phone's own storage, by device id, apart from the value the
  // simulator holds.
  await expect
    .poll(() => app.stored('AlarmPush'))
    .toEqual([{ id: control.device('后门锁').equipment_id, status: false }])

  // Another phone wants the alarms; this one stays silent until its own row is tapped.
  control.report('后门锁', '告警推送', '开启')
  await app.settle()
  await expect(row(app, '告警推送')).toHaveText('告警推送关闭')
  await row(app, '告警推送').click()
  await app.tap('开启')
  await expect(row(app, '告警推送')).toHaveText('告警推送开启')
})

test("phone: an engineer sees a panel's updates, types its key, switches the log and synchronises", async ({
  start,
  control,
}) => {
  const key = choice('按键', ['关', '开'], '关', { act_type: 3, now_type: 1, subid: 9 })
  control.addDevice(device('楼梯面板', '玄关', 3, [key], { panel: true, types: 2 }))
  // A module whose `ver` differs from `new_ver` counts as an update, so this one entry gives the 1
  // in the row below.
  firmwareOf(control.device('楼梯面板')).push({
    ver_id: null,
    name: '引导',
    types: 'boot',
    ver: '1',
    new_ver: '2',
  })
  const app = await start({
    account: 'engineer',
    route: SETTINGS,
    parameters: { device: control.record('楼梯面板') },
  })
  await expect(row(app, '面板更新')).toHaveText('面板更新1')
  await row(app, '面板更新').click()
  await expect(app.role('heading', '面板更新')).toBeVisible()
  // Levelling the versions stands in for an installation. The settings must notice it on the way
  // back without being opened anew.
  for (const module of firmwareOf(control.device('楼梯面板'))) module.ver = module.new_ver
  await app.tap('返回')
  await expect(app.text('已是最新版本')).toBeVisible()

  await row(app, '按键').click()
  await app.tap('场景开关')
  await expect(app.text(/按键下创建的设备将被删除/)).toBeVisible()
  await app.declineThenConfirm('functionalTypeConversion', /^按键/, '场景开关')
  await expect(row(app, '按键')).toContainText('场景开关')

  await row(app, '调试日志').click()
  await expect(row(app, '调试日志')).toContainText('开启')
  // The log's state lives in two places, on the gateway and in the phone's storage, and both must
  // change.
  expect([control.home('wifi').gateway.debugLog, await app.stored('logicStatus')]).toEqual([true, true])

  await app.tap('功能同步')
  await app.expectToast('同步成功!')
  await expect(app.button('删除设备')).toHaveCount(0)
})

test("pad: the master controller's options keep the pop-up open, and a plain setting closes it", async ({
  start,
  control,
}) => {
  const options = (name: string, value_type: number) =>
    setting(choice(name, ['不勾选', '勾选'], '不勾选', { value_type }))
  // Apart from their names the two options differ in `value_type` alone: 0 leaves the pop-up open
  // after a choice, 3 closes it. Both are sent as `controlSet`, hence the two requests at the end.
  control.addDevice(
    device('餐厅总控', '餐厅', 44, [toggle('总开关'), options('地暖', 0), options('童锁', 3)]),
  )
  const app = await start({ size: 'pad' })
  await openSettings(app, 'pad', '餐厅总控')
  await row(app, '地暖').click()
  await app.tap('勾选')
  await expect(row(app, '地暖')).toHaveText('地暖勾选')
  await row(app, '童锁').click()
  await app.tap('勾选')
  await expect(app.dialog).toHaveCount(0)
  expect(control.requests('controlSet')).toHaveLength(2)
})
