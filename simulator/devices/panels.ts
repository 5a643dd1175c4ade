import { choice, defineFamily, device, level, power, raw, setting, toggle, type DevicePlan } from '../kit'

const PLAIN_KEY = 1
const SCENE_KEY = 2

const keys = (...names: string[]) =>
  names.map((show_name, at) => toggle(`开关${at + 1}`, false, { show_name, now_type: PLAIN_KEY }))

const sceneKey = (show_name: string) =>
  choice('场景', { 单击: 1, 双击: 2 }, '单击', { show_name, now_type: SCENE_KEY })

const rippleKeys = () => ['首页', '房间', '设备', '场景'].map((name) => raw(name))

const panel = (...[name, room, category, functions, more]: Parameters<typeof device>): DevicePlan =>
  device(name, room, category, functions, { panel: true, unlisted: true, ...more })

export default defineFamily({
  wifi: [
    panel('家庭网关', '设备间', 3, [], { classif: 1, category_name: '网关;网关' }),
    panel('玄关面板', '玄关', 3, [...keys('门厅', '走廊'), sceneKey('离家'), setting(toggle('背光', true))]),
    panel('主卧温控面板', '主卧', 20, [
      power(false, { act_name: '空调开关', now_type: PLAIN_KEY }),
      level('设置温度', 16, 30, 25),
      raw('室温', '23.9'),
      raw('湿度', '50'),
      toggle('地暖开关', false, { num: '7', now_type: PLAIN_KEY }),
      toggle('新风开关', false, { num: '9', now_type: PLAIN_KEY }),
    ]),
    panel('客厅智慧屏', '客厅', 27, keys('筒灯', '壁灯'), { model: 'android' }),
    panel('主卧智慧屏', '主卧', 36, keys('衣帽间', '阅读灯'), { model: 'android4' }),
    panel('餐厅旋钮面板', '餐厅', 33, keys('旋钮一', '旋钮二')),
    panel('书房波纹屏', '书房', 61, keys('顶灯', '书架灯')),
    panel('客厅波纹面板', '客厅', 62, rippleKeys()),
    panel('次卧波纹屏', '次卧', 66, keys('顶灯', '夜灯')),
    device('客厅筒灯', '客厅', 8, [power()], { model: 'androidlight', virtual: true, parent: '客厅智慧屏' }),
  ],
})
