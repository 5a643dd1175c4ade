// The five-constant system: a host with its room terminals and mixing centre, and the plant's single parts.
import { choice, defineFamily, device, groupAddress, level, power, raw, setting } from '../kit'

const running = (name: string, isOn: boolean) => choice(name, { 开机: 1, 关机: 0 }, isOn ? '开机' : '关机')

/** Marks a function for the engineer's data view. */
const DATA = { act_type: 4 }

const terminal = (temperature: string) => [
  power(true),
  raw('室温', temperature, DATA),
  raw('湿度', '50', DATA),
  level('设定温度', 16, 30, 24, DATA),
  choice('运行模式', ['手动', '自动', '速热', '速冷', '睡眠']),
  running('顶辐射开关', true),
  running('地辐射开关', false),
  running('风盘开关', true),
  choice('风盘风速', ['低速', '中速', '高速', '自动']),
  choice('顶辐射电动阀', { 打开: 1, 关闭: 0 }, '打开', DATA),
]

const host = () => [
  power(true),
  choice('模式', ['制冷', '制热', '通风', '除湿'], '制冷', DATA),
  raw('生活热水', '48'),
  setting(level('水箱温度', 30, 60, 45.5, DATA)),
  raw('室外温度', '31.2', DATA),
]

const mixingCentre = () => [
  raw('供水温度', '18.5', DATA),
  raw('回水温度', '21.0', DATA),
  level('阀门开度', 0, 100, 35, DATA),
]

const SYSTEM_CATEGORIES = [58, 67, 75]
const parent = '五恒主机'
const flat = { parent: '公寓五恒主机' }

export default defineFamily({
  // The system has a KNX bus of its own, so it has status objects in the Wi-Fi home too.
  setUp({ devices }) {
    const system = devices.filter(({ category_id }) => SYSTEM_CATEGORIES.includes(category_id))
    for (const fn of system.flatMap(({ equipment_act }) => equipment_act)) {
      fn.state_num = groupAddress(fn.equipment_act_id)
    }
  },
  knx: [
    device(flat.parent, '客厅', 58, host()),
    device('公寓客厅末端', '客厅', 75, terminal('25.1'), flat),
    device('公寓主卧末端', '主卧', 75, terminal('24.4'), flat),
    device('公寓混水中心', '客厅', 67, mixingCentre(), flat),
  ],
  wifi: [
    device(parent, '设备间', 58, host()),
    device('客厅五恒末端', '客厅', 75, terminal('24.2'), { parent }),
    device('主卧五恒末端', '主卧', 75, terminal('23.6'), { parent }),
    device('混水中心', '设备间', 67, mixingCentre(), { parent }),
    device('顶面毛细管', '设备间', 55, [power(true)]),
    device('风机盘管', '设备间', 56, [power()]),
    device('回风口', '设备间', 57, [power(true)]),
    device('电动抽屉', '设备间', 59, [power()]),
    device('数码显示屏', '设备间', 60, [power(true)]),
  ],
})
