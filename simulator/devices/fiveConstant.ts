// The five-constant system: a host with its room terminals and mixing centre, and the plant's single parts.
import { choice, defineFamily, device, level, power, raw } from '../kit'

const running = (name: string, isOn: boolean) => choice(name, { 开机: 1, 关机: 0 }, isOn ? '开机' : '关机')

const terminal = (temperature: string) => [
  power(true),
  raw('室温', temperature),
  raw('湿度', '50'),
  level('设定温度', 16, 30, 24),
  choice('运行模式', ['手动', '自动', '速热', '速冷', '睡眠']),
  running('顶辐射开关', true),
  running('地辐射开关', false),
  running('风盘开关', true),
  choice('风盘风速', ['低速', '中速', '高速', '自动']),
]

const parent = '五恒主机'

export default defineFamily({
  wifi: [
    device(parent, '设备间', 58, [
      power(true),
      choice('模式', ['制冷', '制热', '通风', '除湿']),
      raw('生活热水', '48'),
    ]),
    device('客厅五恒末端', '客厅', 75, terminal('24.2'), { parent }),
    device('主卧五恒末端', '主卧', 75, terminal('23.6'), { parent }),
    device('混水中心', '设备间', 67, [raw('供水温度', '18.5'), raw('回水温度', '21.0')], { parent }),
    device('顶面毛细管', '设备间', 55, [power(true)]),
    device('风机盘管', '设备间', 56, [power()]),
    device('回风口', '设备间', 57, [power(true)]),
    device('电动抽屉', '设备间', 59, [power()]),
    device('数码显示屏', '设备间', 60, [power(true)]),
  ],
})
