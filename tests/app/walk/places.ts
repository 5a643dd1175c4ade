// Every place of the app: each route in each variant, each tab, each device, and what lies a few taps behind them.
import type { Control, HomeKind } from '../../../simulator'
import type { Equipment } from '../../../src/types/records'
import { as, page, trail, trails, type Origin, type Trail, type Twin } from './trail'

/**
 * Both ends count: `range(55, 60)` gives six numbers, 55 to 60.
 */
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index)

/**
 * Category ids that `devicePlaces` hands to `panelPlaces`. They are in both lists below as well,
 * so an id added here counts as without a screen on either twin.
 */
const PANELS = [3, 20, 26, 27, 33, 36, 61, 62, 63, 66]
/** Written apart from the app's own table, so that a kind which falls out of that is noticed. */
const WITHOUT_SCREEN = {
  phone: [...PANELS, ...range(55, 60), 64, 65, 67, 75],
  pad: [...PANELS, ...range(55, 60), 64, 65, 67, 75, 30, 37],
}

/** What lies behind a device's control screen. */
const BEHIND_DEVICES: Record<string, Partial<Record<Twin, string[]>>> = {
  书房存在雷达: { phone: ['最远距离', '感应变化记录'], pad: ['功能设置 > 指示灯模式', '监控记录'] },
  卫生间跌倒雷达: {
    phone: ['设备设置', '历史记录 > 功能设置', '历史记录 > 告警推送时间'],
    pad: ['历史记录 > 功能设置', '历史记录 > 告警推送时间'],
  },
  入户门锁: {
    phone: ['报警消息', '开门记录', '成员管理 > 爸爸'],
    pad: ['报警消息', '开门记录', '成员管理 > 爸爸'],
  },
  公寓门锁: { phone: ['远程动态密码'] },
  背景音乐: { phone: ['歌曲列表'] },
  次卧温控器: { phone: ['地暖 > 新风', '设备设置 > 功能设置'], pad: ['功能设置'] },
}

/** What lies behind a device's settings. */
const BEHIND_SETTINGS: Record<string, Partial<Record<Twin, string[]>>> = {
  客厅吊灯: {
    phone: ['设备名称', '所属区域', '设备替换', '删除设备', '创建群组 > /home/groupDeviceEditor'],
    pad: ['设备名称', '位置管理', '设备替换', '删除设备', '创建群组'],
  },
  二楼夜灯组: { phone: ['群组'], pad: ['编辑群组'] },
  影音室卷帘: { phone: ['最佳位置', '窗帘样式'], pad: ['最佳位置', '窗帘样式'] },
  预留壁灯: { phone: ['替换'], pad: ['替换'] },
}

/** What lies behind a panel's own screen. */
const BEHIND_PANELS: Record<string, string[]> = {
  客厅波纹面板: [
    '房间配置 > 编辑配置',
    '设备配置 > 编辑配置',
    '设备配置 > 1 客厅吊灯',
    '场景配置 > 编辑配置',
    '场景配置 > 1 回家 > 背景颜色',
    '场景配置 > 1 回家 > 图标',
  ],
  餐厅旋钮面板: ['添加设备'],
  客厅智慧屏: ['虚拟设备'],
  红外遥控器: ['添加 > 空调 > 格力 > 知道了 > 码库选择', '添加 > 电视 > 其他方式 > 自定义'],
}

/**
 * Takes the wifi home first, then the knx one, and keeps the home beside each record, since a
 * device's origin must sign in to the home that holds it.
 */
function devicesOf(control: Control) {
  return (['wifi', 'knx'] as HomeKind[]).flatMap((home) =>
    control
      .home(home)
      .devices.map(({ equipment_name }) => ({ home, record: control.record(equipment_name) })),
  )
}

/**
 * Turns each device into trails to its control screen and, for some, to its settings. `kinds`
 * lives for one call and fills in the order of `devicesOf`, so the first device of a kind stands
 * for it. Devices named in the BEHIND tables stand too, wherever they come, so that their taps
 * aren't lost with `kindsOnly`.
 */
function devicePlaces(control: Control, twin: Twin, kindsOnly: boolean) {
  const kinds = new Set<string>()
  return devicesOf(control).flatMap(({ home, record }) => {
    const { equipment_name: name, category_id, equipment_groups, ref_num } = record
    // A wifi device of category 12 without groups and with an empty `ref_num` has the kind "wifi
    // 12 false true"; the same device in the knx home is another kind.
    const kind = `${home} ${category_id} ${equipment_groups.length > 0} ${ref_num === ''}`
    const standsForKind =
      !kinds.has(kind) || name in { ...BEHIND_DEVICES, ...BEHIND_SETTINGS, ...BEHIND_PANELS }
    // Must follow the test above, or no device would ever be the first of its kind.
    kinds.add(kind)
    if (kindsOnly && !standsForKind) return []

    const isPlain = WITHOUT_SCREEN[twin].includes(category_id)
    const screen: Origin = { name: `device ${name}`, start: { device: record }, home, isPlain }
    // Without parameters of its own, one kind's settings are like another's.
    const hasOwnSettings = name in BEHIND_SETTINGS || record.equipment_act.some(({ is_set }) => is_set === 2)
    // Settings are walked in the wifi home alone and for the devices that stand for a kind. With
    // `kindsOnly` these must also have settings of their own: an entry in the table or a function
    // whose `is_set` is 2.
    const isSetUpHere = standsForKind && home === 'wifi' && (hasOwnSettings || !kindsOnly)
    // Panels leave here, so neither `screen` nor the settings trails are used for them.
    if (PANELS.includes(category_id)) return panelPlaces(record, twin)
    // The fallback [''] makes one trail without taps, the bare screen; an empty list would drop
    // the device. A plain device keeps its trail in a full walk, marked `isPlain`, and loses it
    // with `kindsOnly`.
    return [
      ...(kindsOnly && isPlain ? [] : trails(screen, ...(BEHIND_DEVICES[name]?.[twin] ?? ['']))),
      ...(isSetUpHere ? settingsPlaces(screen, record, twin) : []),
    ]
  })
}

/**
 * The phone opens the settings as a route of their own, the pad by a tap on the device's screen.
 * The phone's origin names no home, which suits the one caller: it asks for wifi devices only.
 */
function settingsPlaces(screen: Origin, device: Equipment, twin: Twin) {
  const ways = BEHIND_SETTINGS[device.equipment_name]?.[twin] ?? ['']
  // For 预留壁灯 the pad's taps are 设备设置, then 替换. With the fallback '' the way ends in " > ", and
  // `trail` drops the empty word, which leaves 设备设置 alone.
  return twin === 'phone'
    ? trails(page('home/deviceSetting', { device }, device.equipment_name), ...ways)
    : trails(screen, ...ways.map((way) => `设备设置 > ${way}`))
}

/**
 * The phone starts on the panel's own page. The pad starts on the list of panels and taps the
 * room, then the panel, so there the names must match what is on the screen. One table of ways
 * serves both twins.
 */
function panelPlaces(device: Equipment, twin: Twin) {
  const { equipment_name: name, room_name } = device
  const ways = BEHIND_PANELS[name] ?? ['']
  return twin === 'phone'
    ? trails(page('home/panelDetail', { device }, name), ...ways)
    : trails(page('home/pad_panelManage'), ...ways.map((way) => `${room_name} > ${name} > ${way}`))
}

/**
 * Finds a scene by its name, because the start needs its id. The search and the sign-in use the
 * same home, so a knx scene such as 定时开帘 must be asked for with 'knx'. An unknown name throws
 * while the places are being listed, before any walk.
 */
function editor(control: Control, name: string, home: HomeKind = 'wifi'): Origin {
  const scene = control.home(home).scenes.find(({ groups_func_name }) => groups_func_name === name)
  if (!scene) throw new Error(`There is no scene ${name}`)
  return { name: `editor ${name}`, start: { scene: { edit: scene.groups_func_id } }, home }
}

/**
 * Nothing is looked up for a new scene or automation, so these two need no `control` and can be
 * constants.
 */
const newScene: Origin = { name: 'editor new scene', start: { scene: { create: 'scene' } } }
const newAutomation: Origin = { name: 'editor new automation', start: { scene: { create: 'automation' } } }

/**
 * Flattens a device and its first function into one alarm. Later spreads win: the function's
 * fields replace the device's of the same name, and the fixed category name and value replace
 * both.
 */
function alarmOf(device: Equipment) {
  const { equipment_act, ...fields } = device
  const alarm_info = { ...fields, ...equipment_act[0], category_name: '水浸传感器', value: '1' }
  return { time: '2026-01-05 03:12:45', alarm_info }
}

/**
 * Routes that the phone and the pad have in common; `placesOf` adds them for either twin.
 */
function sharedPlaces(control: Control) {
  const call = { rid: 'room-1', inviteID: 'door-1', exit: '1' }
  const panel = control.record('玄关面板')
  // The index is also the variant, which tells the three pages apart by name: "settings 0",
  // "settings 1" and "settings 2".
  return [
    ...[0, 1, 2].map((index) => trail(page('settings/settings', { page: index }, `${index}`))),
    trail(page('home/deviceAdd')),
    trail(page('home/updatePage', { info: panel }), '立即更新'),
    trail(page('home/alertPage', { info: panel })),
    trail(page('user/alarmPage', { info: alarmOf(control.record('厨房水浸')) })),
    trail(page('home/webrtc/answerPhone', call)),
    trail(page('home/webrtc/webRTCView', call), '门禁'),
    trail(page('home/webrtc/iOSWebRTCView', call), '门禁'),
  ]
}

/**
 * The phone's own routes and the taps behind them. A word that begins with "/" is no tap but a
 * route that must appear, and routes.test.ts counts it as walked. To drop the last mention of a
 * route here makes that test fail, unless another list names it.
 */
function phonePlaces(control: Control) {
  const main = page('index/index')
  // The page number goes into the name: `user(3)` is "userDetail 3", and as an engineer
  // "userDetail 3 engineer".
  const user = (index: number) => page('user/userDetail', { page: index }, `${index}`)
  const knob = control.record('餐厅旋钮面板')
  return [
    ...trails(
      as({ signedOut: true }, page('login/login', { exit: 1 })),
      '注册 > /login/regist',
      '忘记密码 > /login/forget',
    ),
    ...trails(
      main,
      '卡片样式 > 列表样式 > 一楼 > 二楼',
      '杭州',
      '搜索设备 > /home/searchPage > =灯',
      '更多 > 房间管理 > /home/manageDetail > 新增房间',
      '更多 > 房间管理 > 编辑',
      '更多 > 设备管理 > 编辑 > 设备全选 > 移动设备',
      ...['照明', '窗帘', '地暖', '空调', '音乐'].map((family) => `设备 > ${family} > /home/aggregationPage`),
      '设备 > 智能五恒 > /home/constantSystemPage > 全屋环境 > 客厅五恒末端',
      '设备 > 监控 > /home/videoMonitoring',
      '场景 > 小卡片样式 > 列表样式 > 大卡片样式 > 更多 回家',
      '场景 > 更多 > 房间管理',
      '场景 > 更多 > 场景管理',
      '场景 > 添加',
      '场景 > 自动化 > 玄关 > 更多 > 自动化管理',
      '我的 > 切换模式',
      '我的 > 工程师调试',
      '我的 > 扫一扫',
      '我的 > 退出登录',
    ),
    trail(as({ home: 'knx' }, main), '设备 > 场景 > 定时 > 我的'),
    trail(as({ account: 'member' }, main), '设备 > 场景 > 我的'),
    trail(as({ account: 'engineer' }, main), '我的'),
    trail(as({ account: 'newcomer' }, main)),
    trail(as({ account: 'engineer' }, main), '设备 > 智能五恒 > 数据 > 末端数据 > 混水中心'),
    trail(as({ account: 'engineer' }, page('home/deviceHidePage'))),
    trail(as({ account: 'engineer' }, user(3)), '湖畔小院'),
    trail(as({ account: 'engineer' }, page('home/deviceSetting', { device: control.record('客厅吊灯') }))),
    trail(user(0), '确认'),
    trail(user(1)),
    ...trails(user(3), '云顶公寓 > 编辑家庭', '操作 > 创建家庭', '操作 > 移交家庭'),
    ...trails(user(5), '13800000002 > 权限设置', '+ 添加'),
    ...trails(user(7), '视频监控 > /user/video_income > 添加地址', '修改密码'),
    trail(user(8), '注销账户'),
    trail(page('user/sync_scene'), '立即备份'),
    trail(page('found/foundDetail'), '查看第1张图片'),
    trail(page('home/deviceAggregation')),
    trail(page('home/deviceManual'), '智能照明 > 筒射灯系列 > /home/deviceConnectMethod'),
    trail(page('home/panelManage'), '编辑'),
    trail(page('home/groupDeviceEditor', { device: knob, funcData: knob.equipment_act[0] }, 'knob')),
    trail({ name: 'device 客厅吊灯', start: { device: control.record('客厅吊灯') } }, '/home/deviceDetail'),
    ...trails(
      editor(control, '夜读'),
      '/scene/sceneEditor > 选择背景',
      '选择图标',
      '区域',
      '延时',
      '书房台灯 书房 亮度',
    ),
    ...trails(editor(control, '书房联动'), '生效时间段', '添加触发条件 > 定时'),
    trail(newScene, '添加执行动作 > 设备 > 客厅吊灯 > 下一步 > 亮度'),
    trail(newScene, '添加执行动作 > 自动化'),
    trail(newAutomation, '添加触发条件 > 设备'),
    trail(editor(control, '定时开帘', 'knx'), '/scene/KNX_TimerTaskPage > 重复'),
    trail(page('scene/deviceOption', { pageType: 0 }, 'devices'), '客厅吊灯 > /scene/funcEditor > 亮度'),
    trail(page('scene/deviceOption', { pageType: 1 }, 'scenes')),
  ]
}

/**
 * The pad's counterpart of `phonePlaces`. Its routes and some of its labels differ, such as 添加操作
 * for 添加执行动作, so a change to one list doesn't carry over to the other.
 */
function padPlaces(control: Control) {
  const main = page('index/pad_index')
  return [
    ...trails(as({ signedOut: true }, page('login/login', { exit: 1 })), '注册', '忘记密码'),
    ...trails(
      main,
      '客厅吊灯…',
      '一楼 > 二楼',
      '搜索设备 > /home/pad_searchPage > =灯',
      '更多 > 房间管理 > /home/areaDeviceManage > 编辑 > 新增房间',
      '更多 > 设备管理 > 编辑',
      ...['照明', '窗帘', '地暖', '空调', '音乐'].map(
        (family) => `设备 > ${family} > /home/pad_deviceAggregation`,
      ),
      '设备 > 智能五恒 > /home/pad_constantSystemPage',
      '设备 > 监控 > /home/pad_videoMonitoring',
      '场景 > 更多 回家',
      '场景 > 更多 > 房间管理',
      '场景 > 更多 > 场景管理',
      '场景 > 自动化 > 玄关 > 更多 > 自动化管理',
      '我的 > 下一步',
      '我的 > 蓝牙配网 > 家庭管理 > 云顶公寓的更多操作',
      '我的 > 账户管理 > 13800000002',
      '我的 > 场景与自动化备份 > 更多功能 > 关于我们 > 更换主题',
      '我的 > 在线模式',
      '我的 > 工程师调试',
    ),
    trail(as({ home: 'knx' }, main), '设备 > 场景 > 定时 > 我的'),
    trail(as({ account: 'member' }, main), '设备 > 场景 > 我的'),
    trail(as({ account: 'engineer' }, main), '我的 > 家庭管理'),
    trail(as({ account: 'engineer' }, main), '设备 > 智能五恒 > 数据 > 末端数据 > 混水中心'),
    trail(as({ account: 'newcomer' }, main)),
    trail(page('found/foundDetail')),
    trail(page('home/pad_deviceManual'), '吊灯'),
    trail(page('home/pad_panelManage'), '管理'),
    trail(
      { name: 'device 客厅吊灯', start: { device: control.record('客厅吊灯') } },
      '/home/pad_deviceDetail/pad_deviceDetail',
    ),
    ...trails(editor(control, '夜读'), '/scene/pad_SceneEditor > 延时', '书房台灯 书房 亮度'),
    ...trails(editor(control, '书房联动'), '生效时间段', '添加条件 > 定时'),
    trail(newScene, '添加操作 > 设备 > 客厅吊灯 > 确定 > 亮度'),
    trail(newScene, '添加操作 > 自动化'),
    trail(newAutomation, '添加条件 > 设备'),
    trail(editor(control, '定时开帘', 'knx')),
    ...trails(page('scene/pad_EditorScene'), '场景', '设备'),
  ]
}

/** The phone's cards of every room, in each of their styles. */
function cardPlaces(control: Control) {
  const { floors, rooms } = control.home('wifi')
  // One long way through all floors. The first room of each floor gets no tap, and from the second
  // floor on the previous floor's name is tapped before the new one. Floors A and B with the rooms
  // a1, a2 and b1, b2 give a2 > A > B > b2, so the order of `floors` matters.
  const way = floors.flatMap(({ floor_id, floor_name }, index) => [
    ...(index > 0 ? [floors[index - 1]!.floor_name, floor_name] : []),
    ...rooms
      .filter((room) => room.floor_id === floor_id)
      .slice(1)
      .map(({ room_name }) => room_name),
  ])
  // The style '' stands for the one shown at the start: `trail` drops the empty word, and the way
  // begins with the first room.
  return ['', '卡片样式', '列表样式'].map((style) => trail(page('index/index'), [style, ...way].join(' > ')))
}

/** `kindsOnly` takes one device of each kind in place of all. */
export function placesOf(control: Control, twin: Twin, { kindsOnly = false } = {}): Trail[] {
  const ownPlaces = twin === 'phone' ? phonePlaces(control) : padPlaces(control)
  // `kindsOnly` leaves out the cards and thins out the devices; the twin's own places and the
  // shared ones stay complete.
  const cards = twin === 'phone' && !kindsOnly ? cardPlaces(control) : []
  return [...ownPlaces, ...cards, ...sharedPlaces(control), ...devicePlaces(control, twin, kindsOnly)]
}
