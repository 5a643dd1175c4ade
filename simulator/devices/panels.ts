/*
 * Builds the wall panels, smart screens and the gateway entry of the Wi-Fi home, then adjusts
 * panels across the whole home. The key builders give each key its current type and whether it may
 * change. The set-up works on the finished device list, so it also reaches panels that other
 * families define.
 */
import {
  choice,
  defineFamily,
  device,
  deviceNamed,
  functionNamed,
  level,
  power,
  raw,
  setting,
  toggle,
  type DevicePlan,
  GATEWAY_CLASS,
} from '../kit'

const PLAIN_KEY = 1
const SCENE_KEY = 2
/** Values of `act_type`: a device can be made of such a key, and the second can also change its type. */
const FIXED_KEY = 1
const CONVERTIBLE_KEY = 3
const PANEL_TYPE = 2

/**
 * Numbers the keys from one and keeps the given text as the shown name: keys('门厅', '走廊') makes 开关1
 * shown as 门厅 and 开关2 shown as 走廊.
 */
const keys = (...names: string[]) =>
  names.map((show_name, at) =>
    toggle(`开关${at + 1}`, false, { show_name, now_type: PLAIN_KEY, act_type: CONVERTIBLE_KEY }),
  )

const sceneKey = (show_name: string) =>
  choice('场景', { 单击: 1, 双击: 2 }, '单击', { show_name, now_type: SCENE_KEY })

const climateKey = { now_type: PLAIN_KEY, act_type: FIXED_KEY }

/** The settings that show or hide a Wi-Fi temperature panel's three keys. */
const keyVisibility = () =>
  ['空调', '地暖', '新风'].map((part, at) =>
    setting(
      choice(`${part}显示`, { 显示: 1, 隐藏: 0 }, '显示', { num: String(at + 1), act_type: CONVERTIBLE_KEY }),
    ),
  )

const knobButtons = (...names: string[]) => names.map((name) => toggle(name))

const rippleKeys = () => ['显示风格', '房间配置', '设备配置', '场景配置'].map((name) => setting(raw(name)))

/**
 * The caller's options are spread last, so they can add to or override panel and unlisted.
 */
const panel = (...[name, room, category, functions, more]: Parameters<typeof device>): DevicePlan =>
  device(name, room, category, functions, { panel: true, unlisted: true, ...more })

export default defineFamily({
  wifi: [
    panel('家庭网关', '设备间', 3, [], { classif: GATEWAY_CLASS, category_name: '网关;网关' }),
    panel('玄关面板', '玄关', 3, [...keys('门厅', '走廊'), sceneKey('离家'), setting(toggle('背光', true))]),
    panel('主卧温控面板', '主卧', 20, [
      power(false, { act_name: '空调开关', show_name: '空调开关', ...climateKey }),
      level('设置温度', 16, 30, 25),
      level('室温', -20, 50, 23.9),
      level('湿度', 0, 100, 50),
      toggle('地暖开关', false, { num: '7', ...climateKey }),
      level('地暖温度', 16, 32, 22, { num: '8' }),
      toggle('新风开关', false, { num: '9', ...climateKey }),
      ...keyVisibility(),
    ]),
    panel('客厅智慧屏', '客厅', 27, keys('筒灯', '壁灯'), { model: 'android' }),
    panel('主卧智慧屏', '主卧', 36, keys('衣帽间', '阅读灯'), { model: 'android4' }),
    panel('餐厅旋钮面板', '餐厅', 33, knobButtons('旋钮一', '旋钮二', '旋钮三')),
    panel('书房波纹屏', '书房', 61, keys('顶灯', '书架灯')),
    panel('客厅波纹面板', '客厅', 62, rippleKeys()),
    panel('次卧波纹屏', '次卧', 66, keys('顶灯', '夜灯')),
    device('客厅筒灯', '客厅', 8, [power()], { model: 'androidlight', virtual: true, parent: '客厅智慧屏' }),
  ],

  // The thermostats and hubs of other families are wall panels too.
  setUp(home) {
    // The gateway entry is built with panel() too, so it carries the same trait and has to be
    // excluded by its class.
    for (const each of home.devices.filter(
      ({ traits, classif }) => traits.panel && classif !== GATEWAY_CLASS,
    )) {
      each.types = PANEL_TYPE
      for (const fn of each.equipment_act)
        if (/^(空调|地暖|新风)开关$/.test(fn.act_name)) Object.assign(fn, climateKey)
    }
    // The screen and its lamp below exist in the Wi-Fi home only.
    if (home.kind !== 'wifi') return
    // Ties the screen's first key, shown as 筒灯, to the lamp it stands for. The link is the lamp's
    // id, so the lamp must already have one.
    functionNamed(deviceNamed(home, '客厅智慧屏'), '筒灯').subid = deviceNamed(home, '客厅筒灯').equipment_id
  },
})
