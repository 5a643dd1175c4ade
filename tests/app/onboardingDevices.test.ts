/*
 * Takes new devices into the home and upgrades firmware, in the app and in the simulated home at
 * once. An upgrade is a chain: the app starts one module, progress and version frames tell how it
 * goes, and the end of one module starts the next. Where the simulator is held, the test plays the
 * device itself, setting its state first and then pushing the frame that tells of it. The phone
 * that began an upgrade drives the chain, while another one on the same page just shows it.
 */
import { switchboardOf } from '../../simulator/core/switchboard'
import { firmwareOf, upgradeOf } from '../../simulator/operations/firmware'
import { expect, test } from '../kit'

const UPDATE_PAGE = '/pages/home/updatePage'
/**
 * The id equals the name, so the lists of ver_id below read as the order of the modules. A version
 * such as '1300' appears on the page as 1.3.0.
 */
const outdated = (name: string, types = name) => ({ name, types, ver_id: name, ver: '1203', new_ver: '1300' })

test.for(['phone', 'pad'] as const)(
  "%s: new devices are tested, named, placed and put in a placeholder's place",
  async (size, { start, control }) => {
    control.world.pace = 0.1
    const app = await start({ size, route: '/pages/home/deviceAdd' })
    await expect(app.button('完成 ( 3 )')).toBeVisible()
    const display = control.record('新门磁')
    // The second frame carries a number where a device record belongs. The page has to get over
    // it, as the steps below go on working on the same list.
    for (const payload of [{ display }, { display: 7 }])
      control.pushFrame({ action: 'add_panel', topic: { info_id: display.equipment_id }, payload })

    await app.tapEach('新双键面板', '右键')
    await expect(app.role('switch', '右键')).toBeChecked()
    expect(control.value('新双键面板', '右键')).toBe('1')
    control.report('新双键面板', '左键', '开')
    await expect(app.role('switch', '左键')).toBeChecked()

    const name = app.field('请输入设备名称')
    await name.fill(' ')
    await name.press('Enter')
    await app.expectToast('请先输入设备名称!')
    // Held from here on, so the first request that really goes out gets no answer yet. Neither the
    // blank name nor the declined one may use up the hold: the count of 1 below proves that they
    // sent nothing.
    const release = control.holdNext('modifyDeviceName')
    await name.fill('走廊开关')
    await name.press('Enter')
    await app.decline('modifyDeviceName')
    await name.fill('走廊开关')
    await name.press('Enter')
    await app.tap('确定')
    await expect(app.text('是否确定修改设备名称？')).toBeHidden()
    // A second name or room can't overtake the first.
    await expect(app.mask).toContainText('loading...')
    release()
    await expect(app.text('走廊开关')).toBeVisible()
    await app.tapEach('取消', '新调光灯')
    await expect(name).toHaveValue('新调光灯')
    expect(control.requests('modifyDeviceName')).toHaveLength(1)

    // A call that rings while the field has the focus must neither change the name nor raise the
    // question, as nothing has been typed.
    await name.focus()
    await control.waitForPhone()
    switchboardOf(control.world).ring()
    await app.button('挂断').click()
    await expect(name).toHaveValue('新调光灯')

    // Enter isn't pressed here. The question has to come from the first alarm breaking into the
    // typing.
    await name.fill('书房灯')
    // One interrupts the typing, the next takes the question away.
    for (let alarms = 0; alarms < 2; alarms++) {
      control.alarm()
      await app.button('关闭').click()
      await expect(app.text('是否确定修改设备名称？')).toBeVisible()
    }
    await app.tap('确定')
    await expect(app.text('书房灯')).toBeVisible()

    const answer = control.holdNext('modifyDeviceRoom')
    await app.tapEach(/选择区域/, '书房')
    await expect(app.mask).toContainText('loading...')
    answer()
    await expect(app.button(/选择区域/)).toContainText('书房')
    // Without a chosen placeholder the replacement stops at a toast, and the dialog stays open for
    // the choice that follows.
    await app.tapEach('替换', '确定')
    await app.expectToast('请先选择要替换的设备!')
    await app.tapEach(/预留壁灯/, '确定')
    await expect(app.text('是否确定替换 预留壁灯 设备?')).toBeVisible()
    await app.tap('确定')
    // The new device goes into the placeholder, so the list falls from 3 to 2, and 预留壁灯 now has a
    // reference of its own.
    await expect(app.button('完成 ( 2 )')).toBeVisible()
    expect(control.device('预留壁灯').ref_num).not.toBe('')

    // While the page is open it repeats its request to look for devices. After 完成 twice that time
    // passes, and not one more may be sent.
    await app.wind(40_000)
    await control.waitForRequest('addNewDevice', 2)
    await app.tap('完成 ( 2 )')
    await control.waitForRequest('stopAddNewDevice')
    control.clearRequests()
    await app.wind(80_000)
    await app.settle()
    expect(control.requests('addNewDevice')).toEqual([])
  },
)

test('modules are upgraded in turn, and the settings learn of it by the back key too', async ({
  start,
  control,
}) => {
  control.world.pace = 0.1
  // Replaces the first two modules by three in the simulator's own array. They are upgraded from
  // the last to the first, hence B, A, W below.
  firmwareOf(control.device('玄关面板')).splice(
    0,
    2,
    outdated('W', 'websocketWirelServer'),
    outdated('A'),
    outdated('B'),
  )
  const app = await start({
    account: 'engineer',
    route: '/pages/home/deviceSetting',
    parameters: { device: control.record('玄关面板') },
  })
  await app.tapEach(/(网关|面板)更新/, '立即更新')
  await app.declineThenConfirm('updateDeviceVersion', '立即更新')
  await expect(app.text('当前版本: 1.3.0')).toHaveCount(3)
  await expect(app.button('返回')).toBeVisible()
  expect(control.requests('updateDeviceVersion').map(({ fields }) => fields.ver_id)).toEqual(['B', 'A', 'W'])
  await app.back()
  // The pattern allows no digit in the button's text, so the settings must have learnt of the
  // upgrade although the page was left with the back key.
  await expect(app.button(/(网关|面板)更新/)).toHaveText(/^\D*$/)
})

test('a phone that looks on while another upgrades a panel starts nothing itself', async ({
  start,
  control,
}) => {
  const panel = control.device('玄关面板')
  // The held upgrade doesn't move by itself. The test sets percent and version, and each push
  // tells the phones of it.
  const upgrade = Object.assign(upgradeOf(panel), { isHeld: true })
  const modules = firmwareOf(panel)
  modules.splice(0, 2, outdated('A'), outdated('B'))
  // The topic names the panel by its reference, which is how a phone tells whether a frame
  // concerns the page it shows.
  const push = (action: string, payload: object) =>
    control.pushFrame({ action, topic: { number: panel.ref_num }, payload })
  const page = { route: UPDATE_PAGE, parameters: { info: control.record('玄关面板') } }
  const watcher = await start(page)
  await expect(watcher.button('立即更新')).toBeVisible()
  const app = await start(page)
  await app.tapEach('立即更新', '确定')
  await expect(app.text('0%')).toBeVisible()

  // One expression sets the simulator's percentage and the pushed one, so a phone that reads and a
  // phone that listens learn the same number.
  push('equipment_progress', { value: (upgrade.percent = 40) })
  await expect(watcher.text('40%')).toBeVisible()
  // The phone that looks on may leave. The one that began the upgrade has no 返回 while it runs, as
  // the next test shows.
  await expect(watcher.button('返回')).toBeVisible()
  await expect(watcher.button('取消')).toBeVisible()
  push('equipment_progress', { value: (upgrade.percent = 100) })
  // B's new version is in place before the frame announces it, so a phone that reads the versions
  // on hearing the frame finds 1300.
  Object.assign(modules[1]!, { ver: '1300' })
  push('push_version', { versionList: [{ types: 'B' }] })
  await control.waitForRequest('updateDeviceVersion', 2)
  await expect(watcher.text('当前版本: 1.3.0')).toBeVisible()
  await watcher.settle()
  // B was started by hand and A by the chain of the first phone. A watcher that drove the chain as
  // well would add another entry.
  expect(control.requests('updateDeviceVersion').map(({ fields }) => fields.ver_id)).toEqual(['B', 'A'])
})

test('an upgrade holds the page until it is cancelled, fails or its chain breaks', async ({
  start,
  control,
}) => {
  const panel = control.device('玄关面板')
  const upgrade = Object.assign(upgradeOf(panel), { isHeld: true })
  const modules = firmwareOf(panel)
  modules.splice(0, 2, outdated('A'), outdated('B'))
  const push = (action: string, payload: object, number = panel.ref_num) =>
    control.pushFrame({ action, topic: { number }, payload })
  const app = await start({ route: UPDATE_PAGE, parameters: { info: control.record('玄关面板') } })
  // Waits for 0% so that the frames pushed next meet an upgrade that is running.
  async function begin() {
    await app.tapEach('立即更新', '确定')
    await expect(app.text('0%')).toBeVisible()
  }

  await begin()
  // The percentage comes as text here and as a number elsewhere, and both must be understood. The
  // version frame comes while B is still at 1203, and the error belongs to another device, so
  // neither may end the upgrade: 99% stays.
  push('equipment_progress', { value: '99' })
  push('push_version', { versionList: [{ types: 'B' }] })
  push('err_progress', { value: 500 }, 'another')
  await expect(app.text('99%')).toBeVisible()
  await app.back()
  await expect(app.button('返回')).toBeHidden()
  // The cancel is refused once. The page gives 返回 back but keeps 取消, and the second try succeeds.
  control.refuseNext('cancelPanelUpdate')
  await app.tap('取消')
  await app.declineThenConfirm('cancelPanelUpdate', '取消')
  await expect(app.button('返回')).toBeVisible()
  await app.tapEach('取消', '确定')
  await app.expectToast('取消升级成功!')

  await app.settle()
  await begin()
  upgrade.percent = 100
  push('err_progress', { value: '500' })
  await app.expectToast('升级失败!')

  await app.settle()
  await begin()
  upgrade.percent = 100
  // B ends well, but the start of A is refused, which breaks the chain. The page shows the
  // refusal's own text and is free again.
  Object.assign(modules[1]!, { ver: '1300' })
  control.refuseNext('updateDeviceVersion', '固件不可用')
  push('equipment_progress', { value: 100 })
  // The list of versions is a single object here and an array in the other frames. The chain has
  // to go on from either form.
  push('push_version', { versionList: { types: 'B' } })
  await app.expectToast('固件不可用')
  await expect(app.button('立即更新')).toBeVisible()
  await expect(app.button('返回')).toBeVisible()
})

test('an upgrade whose start was never answered is found running', async ({ start, control }) => {
  Object.assign(upgradeOf(control.device('玄关面板')), { isHeld: true })
  const app = await start({ route: UPDATE_PAGE, parameters: { info: control.record('玄关面板') } })
  // The answer is kept back for good. Until the request times out after 60 s the start key is
  // disabled, which prevents a second start; then the page must find the upgrade running and offer
  // to cancel it.
  control.holdNext('updateDeviceVersion')
  await app.tapEach('立即更新', '确定')
  await expect(app.button('立即更新')).toBeDisabled()
  await app.wind(60_000)
  await app.expectToast('请求超时！')
  await expect(app.button('取消')).toBeEnabled()
})

test('the prompt leads to a gateway that is upgraded as a whole', async ({ start, control }) => {
  control.world.pace = 0.3
  const gateway = control.device('家庭网关')
  firmwareOf(gateway).push(outdated('系统', 'websocketWirelServer025'))
  const { category_id, equipment_id, ref_num } = gateway
  const app = await start({
    route: '/pages/home/alertPage',
    parameters: { info: JSON.stringify({ category_id, equipment_id, ref_num }) },
  })
  // The back key doesn't dismiss the prompt: 立即前往 can still be tapped after it.
  await app.back()
  await app.tapEach('立即前往', '立即更新', '确定')
  await expect(app.text('网关更新')).toBeVisible()
  await expect(app.text('当前版本: 1.3.0')).toHaveCount(2)
  // Two modules reach 1.3.0 through one request, unlike a panel, where each module needs its own.
  expect(control.requests('updateDeviceVersion')).toHaveLength(1)
  await app.tap('返回')
  await expect(app.text('网关更新')).toBeHidden()
  await expect(app.button('立即前往')).toBeHidden()
})

test('the catalogue opens complete instructions on a phone, and any on a pad', async ({ start }) => {
  const phone = await start({ route: '/pages/home/deviceManual' })
  await phone.tap('智能照明')
  // 吊灯 is disabled on the phone because its instructions aren't complete. The pad opens the same
  // entry and shows what there is.
  await expect(phone.button('吊灯')).toBeDisabled()
  await phone.tap('筒射灯系列')
  await expect(phone.text('* 此入网配置适用以下产品')).toBeVisible()

  const pad = await start({ size: 'upright', route: '/pages/home/pad_deviceManual' })
  await pad.tap('吊灯')
  await expect(pad.dialog).toContainText('连续断电')
  await expect(pad.text('* 此入网配置适用以下产品')).toBeHidden()
})
