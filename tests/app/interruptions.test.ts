// What screens show after a gap in the frames, a late reply or a failed load.
import type { Control } from '../../simulator'
import { switchboardOf } from '../../simulator/core/switchboard'
import type { Target } from '../../simulator/core/traffic'
import { firmwareOf, upgradeOf } from '../../simulator/operations/firmware'
import { device, power } from '../../simulator/kit'
import { newestVersions } from '../../simulator/services/update'
import { expect, test, type App, type AppOptions } from '../kit'
import { LIST } from './panelsKit'
import { sceneNamed } from './sceneEditing'

/** Takes the live socket away while something happens, and lets it return. */
async function duringGap(app: App, control: Control, happen: () => unknown) {
  // The app must be connected and quiet first. Otherwise there might be no socket to close, and
  // requests from the start could pass for ones made after the gap.
  await control.waitForSocket()
  await app.settle()
  // New sockets are refused before the open ones are closed, or the app could reconnect before
  // anything has happened.
  control.refuseSockets()
  control.closeSockets()
  // Cleared here so that later waits and counts see only what is asked from the gap on.
  control.clearRequests()
  await happen()
  control.refuseSockets(false)
  // Each poll winds the clock by a second, which lets the app's reconnect delay run out. Exactly
  // one socket must come back.
  await expect.poll(async () => (await app.wind(1000), control.sockets())).toHaveLength(1)
}

test.for([
  { size: 'phone', tab: '首页', spoiled: 'getFloorList' },
  { size: 'pad', tab: '首页', spoiled: 'getRoomList' },
  { size: 'phone', tab: '设备', spoiled: 'getFloorList' },
] as const)(
  '$size, $tab: the devices are read after a gap, also when $spoiled fails',
  async ({ size, tab, spoiled }, { start, control }) => {
    // With a single lamp in the home the summary depends on it alone: 1/1 turns into 0/1.
    control.home().devices = [control.device('客厅吊灯')]
    const app = await start({ size })
    await app.role('tab', tab).click()
    await expect(app.text(tab === '首页' ? '已开启' : '1/1')).toBeVisible()
    // The change is reported while no socket is open, so only a new reading can show it. The other
    // list fails on every try, and the devices must not wait for it.
    await duringGap(app, control, () => {
      control.report('客厅吊灯', '开关', '关')
      control.dropAlways(spoiled)
    })
    await expect(app.text(tab === '首页' ? '已关闭' : '0/1')).toBeVisible()
  },
)

test.for(['请求超时！', '服务器繁忙'])(
  'cards whose reading failed after a gap with "%s" catch up by themselves, with one complaint',
  async (complaint, { start, control }) => {
    control.home().devices = [control.device('客厅吊灯')]
    const app = await start({ size: 'pad' })
    await expect(app.text('已开启')).toBeVisible()
    // The failure is set up inside the gap, so that even the first reading after the return meets
    // it.
    await duringGap(app, control, () => {
      control.report('客厅吊灯', '开关', '关')
      if (complaint === '请求超时！') control.dropAlways('getDeviceList')
      else control.replyAlways('getDeviceList', { code: 500, msg: complaint })
    })
    // More than two readings without a tap prove that the app goes on trying by itself.
    await expect
      .poll(async () => (await app.wind(5000), control.requests('getDeviceList').length))
      .toBeGreaterThan(2)
    control.heal()
    await app.wind(20_000)
    await expect(app.text('已关闭')).toBeVisible()
    // Several readings have failed by now, yet the list of toasts must hold the complaint once.
    expect(await app.toasts()).toEqual([complaint])
  },
)

test.for(['phone', 'pad'] as const)(
  '%s: a device that joins while the line is down is listed when it returns',
  async (size, { start, control }) => {
    // Those of the simulated scan stay away.
    control.world.pace = 1000
    const app = await start({ size, route: '/pages/home/deviceAdd' })
    // The joining is announced to nobody, as the socket is away. The button can come only from a
    // reading after the return, and the count of 1 shows that no other device got in.
    await duringGap(app, control, () => control.addDevice(device('新插座', '客厅', 10, [power()])))
    await expect(app.button('新插座')).toBeVisible()
    await expect(app.button('完成 ( 1 )')).toBeVisible()
  },
)

test('phone: a controller keeps its chosen part over a gap', async ({ start, control }) => {
  const app = await start({ device: '次卧温控器' })
  await app.role('tab', '地暖').click()
  await duringGap(app, control, () => control.report('次卧温控器', '室温', 11))
  // The new temperature proves that the page was read again. Without this wait the check of the
  // tab could pass on the page from before the gap.
  await expect(app.text(/^11\.0/)).toBeVisible()
  await expect(app.role('tab', '地暖')).toHaveAttribute('aria-selected', 'true')
})

test('a late list of panels puts no progress back over a finished upgrade', async ({ start, control }) => {
  const screen = Object.assign(control.device('客厅智慧屏'), { upgrade: 90 })
  const app = await start({ route: LIST.phone })
  await expect(app.text(/90%/)).toBeVisible()
  // The hold is placed inside the gap, where release gets its real value; an earlier one could
  // catch a reading from before it.
  let release = () => {}
  // Three figures are told apart: 90 was on screen, the held list says 97, and the frame pushed
  // below says 100. Applying the list blindly would bring back the progress at 97.
  await duringGap(app, control, () => {
    screen.upgrade = 97
    control.dropAlways('getRoomList')
    release = control.holdNext('getPanelList')
  })
  await control.waitForRequest('getPanelList')
  const topic = { number: screen.ref_num }
  control.pushFrame({ action: 'equipment_progress', topic, payload: { value: '100' } })
  // Checked before the release as well, so that the second check can fail only through the late
  // list.
  await expect(app.text(/升级进度/)).toHaveCount(0)
  release()
  await app.settle()
  await expect(app.text(/升级进度/)).toHaveCount(0)
})

test.for(['phone', 'pad'] as const)(
  '%s: an automation that another phone has switched during a gap shows it afterwards',
  async (size, { start, control }) => {
    const app = await start({ size })
    await app.tapEach('场景', '自动化')
    const automation = app.role('switch', '清晨开帘')
    await expect(automation).not.toBeChecked()
    // The simulator's scene is changed directly and with no socket open, so the switch can turn
    // only by reading the list again.
    await duringGap(app, control, () => (sceneNamed(control, '清晨开帘').value = 1))
    await expect(automation).toBeChecked()
  },
)

test('a late list of automations undoes no accepted switch', async ({ start, control }) => {
  const app = await start()
  await app.role('tab', '场景').click()
  await app.role('tab', '自动化').click()
  const automation = app.role('switch').first()
  await expect(automation).not.toBeChecked()
  let release = () => {}
  await duringGap(app, control, () => (release = control.holdNext('getSceneList')))
  // The list has to be asked for before the tap and answered after it. Otherwise it would not be
  // older than the accepted switch.
  await control.waitForRequest('getSceneList')
  await automation.click()
  await expect(automation).toBeChecked()
  release()
  await app.settle()
  await expect(automation).toBeChecked()
})

test('a chain of upgrades goes on over gaps and late reads, and one that failed unheard ends', async ({
  start,
  control,
}) => {
  const panel = control.device('玄关面板')
  const upgrade = Object.assign(upgradeOf(panel), { isHeld: true })
  const modules = firmwareOf(panel)
  const outdated = (name: string) => ({ name, types: name, ver_id: name, ver: '1203', new_ver: '1300' })
  // Four outdated modules take the place of the first two. They are listed from D to A while the
  // upgrades are expected from A to D, so the chain cannot just follow the list.
  modules.splice(0, 2, ...['D', 'C', 'B', 'A'].map(outdated))
  const push = (action: string, payload: object) =>
    control.pushFrame({ action, topic: { number: panel.ref_num }, payload })
  // Changes the simulator without a word to the app. The frame is a separate step, announce, so
  // that a test can let an upgrade finish unheard.
  const install = (name: string) => {
    upgrade.percent = 100
    modules.find(({ types }) => types === name)!.ver = '1300'
  }
  const announce = (types: string) => push('push_version', { versionList: [{ types }] })
  // The comparison wants exactly one request. It relies on the gap before each call having cleared
  // the request of the previous module.
  async function expectStarted(ver_id: string) {
    await expect.poll(() => control.requests('updateDeviceVersion')).toMatchObject([{ fields: { ver_id } }])
    await expect(app.text('0%')).toBeVisible()
    // The percentage is set in the simulator and pushed in one go, so a later reading agrees with
    // the frame.
    push('equipment_progress', { value: (upgrade.percent = 90) })
    await expect(app.text('90%')).toBeVisible()
  }

  const app = await start({
    route: '/pages/home/updatePage',
    parameters: { info: control.record('玄关面板') },
  })
  await app.tapEach('立即更新', '确定')
  await expectStarted('A')
  // Module A finishes wholly inside the gap. Neither its 100 nor its version frame is heard, so B
  // must be started from what is read afterwards.
  await duringGap(app, control, () => install('A'))
  await expectStarted('B')

  // A read between "100" and the version frame.
  await duringGap(app, control, () => (upgrade.percent = 100))
  // The module's version is still the old one here, so 100% alone must not start C. The version
  // frame two lines below does that.
  await expect(app.text('100%')).toBeVisible()
  install('B')
  announce('B')
  await expectStarted('C')

  // A progress of 90 that arrives after the frame of 100.
  let release = () => {}
  await duringGap(app, control, () => (release = control.holdNext('versionUpgradeGet')))
  await control.waitForRequest('versionUpgradeGet')
  // Only the frame says 100; the simulator's own figure is still 90, and that is what the held
  // reply brings.
  push('equipment_progress', { value: 100 })
  await expect(app.text('100%')).toBeVisible()
  release()
  await app.settle()
  // If the late 90 had upset the chain, this version frame would not lead on to D.
  install('C')
  announce('C')
  await expectStarted('D')

  // The last module reaches 100 but its new version never comes, neither by frame nor by reading.
  // After 30 seconds the page has to give up waiting and offer its buttons again.
  await duringGap(app, control, () => (upgrade.percent = 100))
  await expect(app.text('100%')).toBeVisible()
  await app.wind(30_000)
  await expect(app.button('立即更新')).toBeVisible()
  await expect(app.button('返回')).toBeVisible()
  // The gap cleared the earlier requests, so an empty list shows that the failed module was not
  // started a second time.
  expect(control.requests('updateDeviceVersion')).toEqual([])
})

test.for([
  ['phone', '蓝牙配置'],
  ['pad', '蓝牙配网'],
] as const)(
  '%s: a Bluetooth hand-over blocks no ring, and goes on below it',
  async ([size, entry], { start, control }) => {
    const app = await start({ size })
    await app.tapEach('我的', entry)
    await control.waitForPhone()
    await expect(app.text('velmora_gw_00C3')).toBeVisible()
    await app.field('请输入wifi密码').fill('home1234')
    // From here time moves only by winding, so a ring can be placed at a chosen step of the
    // hand-over.
    await app.stopClock()
    await app.tap('velmora_gw_00C3')
    // Rings, then winds the clock second by second with the ring in front until the awaited event
    // has happened below it.
    async function ringUntil(hasHappened: () => unknown) {
      switchboardOf(control.world).ring()
      await expect(app.button('接听')).toBeVisible()
      await expect.poll(async () => (await app.wind(1000), hasHappened())).toBeTruthy()
    }

    const logged: string[] = []
    // Listening starts before the ring, or the line about the disconnection could be missed.
    app.page.on('console', (line) => logged.push(line.text()))
    await ringUntil(() => logged.join().includes('[断开设备成功]'))
    await app.tap('挂断')
    // The hand-over went on while the ring covered it: the mask already tells of the next stage.
    await expect(app.mask).toHaveText('蓝牙连接成功,正在等待网关注册...')

    // Each unanswered poll brings a toast that blocks touches.
    control.dropAlways('isOnlineGateway')
    // Hanging up has to work while such a toast is on screen.
    await ringUntil(() => app.toast.isVisible())
    await app.tap('挂断')
    await expect(app.button('接听')).toBeHidden()
    // The form comes back with the typed password still in it.
    await expect(app.field('请输入wifi密码')).toHaveValue('home1234')
  },
)

test('a dialog or question that the page below raises late is no bar to a ring', async ({
  start,
  control,
  simulator,
}) => {
  // Raises the offered version, so that the check below finds an update to ask about.
  newestVersions(control.world.state).androidversion++
  // The version file is fetched by its own path and not by an action name, hence the cast.
  const versionFile = new URL(simulator.settings.updateUrl).pathname as Target
  const app = await start({ account: 'engineer', android: true })
  await control.waitForPhone()
  // The ring comes first and the page below raises its dialog afterwards. The tap on 挂断 must still
  // land, which it could not with the dialog in front.
  async function ringWhile(happen: () => unknown) {
    switchboardOf(control.world).ring()
    await expect(app.button('挂断')).toBeVisible()
    happen()
    await app.settle()
    await app.tap('挂断')
    await expect(app.button('挂断')).toBeHidden()
  }

  // The reply carries no address. The addresses come in the gwip frame, which is pushed only
  // during the ring.
  control.replyNext('usergwIp', { code: 200 })
  await app.tapEach('我的', '更多功能', '查看网关ip')
  await app.settle()
  await ringWhile(() => control.pushFrame({ action: 'gwip', topic: {}, payload: { gwip: ['192.168.1.7'] } }))

  // Held before the check is tapped; its release is what happens during the second ring.
  const answer = control.holdNext(versionFile)
  await app.tapEach('返回', '关于我们', '版本检查')
  await ringWhile(answer)
})

test('a name that is being typed outlasts a ring and an alarm, whose own questions come first', async ({
  start,
  control,
}) => {
  const app = await start({ android: true })
  await control.waitForPhone()
  await app.tapEach('我的', '家庭管理', '操作', '创建家庭')
  await app.field('请输入家庭名称').fill('外婆')
  switchboardOf(control.world).ring()
  await app.tapEach('接听', '门禁')
  // The door's question is told by its description, since the dialog with the name is still open
  // further below.
  await expect(app.page.getByRole('dialog', { description: '是否确认打开门禁?' })).toBeVisible()
  control.alarm()
  // The alarm takes the door's question away, and the name's dialog stays out of sight until alarm
  // and call are closed, in that order.
  await expect(app.dialog).toBeHidden()
  await app.tapEach('关闭', '挂断')
  await expect(app.field('请输入家庭名称')).toHaveValue('外婆')
  // Typed without touching the field, so the focus must have returned with the caret behind 外婆.
  // Only then does 外婆家 get sent.
  await app.page.keyboard.type('家')
  await app.tap('确定')
  await expect.poll(() => control.requests('creatHome')).toMatchObject([{ fields: { home_name: '外婆家' } }])
})

test('phone: a change of home that is answered during a ring leaves the ring in front', async ({
  start,
  control,
}) => {
  const app = await start({ android: true })
  await control.waitForPhone()
  // The answer is held so that the ring can come between the confirmation and the change of home.
  const answer = control.holdNext('changeHome')
  await app.tapEach('我的', '家庭管理', '云顶公寓', '切换家庭', '确定')
  await control.waitForRequest('changeHome')
  switchboardOf(control.world).ring()
  await expect(app.button('挂断')).toBeVisible()
  // Cleared before the answer goes out, so that the two requests counted below are later than the
  // change.
  control.clearRequests()
  answer()
  // The new home's list is asked for by the page that opens below.
  await control.waitForRequest('homeListPage', 2)
  await app.settle()
  await app.tap('挂断')
  await expect(app.button('云顶公寓 当前')).toBeVisible()
})

/**
 * One row of the table below. A page is opened, the taps lead on to the list if it is not in sight
 * at once, and the named request fails until the simulator is healed.
 */
interface FailedLoad {
  /**
   * A function, because the records it needs come from a simulator that exists only once the test
   * runs.
   */
  open: (control: Control) => AppOptions
  taps?: (string | RegExp)[]
  fails: Target
  /** What is shown once the retry has worked. */
  shows: string | RegExp
}

const groupEditor = (control: Control) => ({
  route: '/pages/home/groupDeviceEditor',
  parameters: { device: control.record('餐边柜灯') },
})
const settings = (control: Control) => ({
  route: '/pages/home/deviceSetting',
  parameters: { device: control.record('客厅吊灯') },
})

// The group editor has two rows because it depends on two readings, and the failure of either must
// be told.
test.for<[string, FailedLoad]>([
  ['the devices tab', { open: () => ({}), taps: ['设备'], fails: 'getRoomList', shows: '照明' }],
  [
    'the pad’s devices tab',
    { open: () => ({ size: 'pad' }), taps: ['设备'], fails: 'getDeviceList', shows: '照明' },
  ],
  ['the group editor', { open: groupEditor, fails: 'getRoomList', shows: '添加群组设备' }],
  ['the group editor’s lamps', { open: groupEditor, fails: 'getDeviceList', shows: '添加群组设备' }],
  [
    'the hidden devices',
    {
      open: () => ({ route: '/pages/home/deviceHidePage' }),
      fails: 'invisibleDevicesGet',
      shows: /将被隐藏/,
    },
  ],
  [
    'the room manager',
    {
      open: () => ({ route: '/pages/home/manageDetail', parameters: { pageType: 0 } }),
      fails: 'getRoomList',
      shows: '客厅',
    },
  ],
  [
    'the firmware page',
    {
      open: (control) => ({
        route: '/pages/home/updatePage',
        parameters: { info: control.record('玄关面板') },
      }),
      fails: 'getDeviceVersion',
      shows: '主控模块',
    },
  ],
  [
    'the replacement chooser',
    { open: settings, taps: [/^设备替换/], fails: 'getAllDevicesData', shows: '主卧吸顶灯' },
  ],
  [
    'the song list',
    { open: () => ({ device: '背景音乐' }), taps: ['歌曲列表'], fails: 'getLocalMusicList', shows: '晚风' },
  ],
])('%s says that its load failed, and tries again', async ([, load], { start, control }) => {
  // Set before the start, so that the first load already fails, and for every try until the
  // healing.
  control.replyAlways(load.fails, { code: 500, msg: '服务器繁忙' })
  const app = await start(load.open(control))
  await app.tapEach(...(load.taps ?? []))
  await expect(app.text(/^未能加载/)).toBeVisible()
  // A failed load must not pass for an empty one: no 暂无 and no 0/0 beside the complaint.
  await expect(app.text(/^(暂无|0\/0)/)).toHaveCount(0)
  // Healed before the tap, since the retry would fail again otherwise.
  control.heal()
  await app.tap('重试')
  await expect(app.text(load.shows).first()).toBeVisible()
  await expect(app.text(/^未能加载/)).toHaveCount(0)
})
