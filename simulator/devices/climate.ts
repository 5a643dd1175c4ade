/*
 * Describes the climate devices of both homes: air conditioners, floor heating, fresh air and
 * combined thermostats. Small builder functions put together the function lists, and the family at
 * the end places them in rooms. Only the floor heating brings a command handler of its own, which
 * works out its valve again after each command.
 */
import {
  choice,
  defineFamily,
  device,
  functionNamed,
  level,
  optionName,
  power,
  setting,
  toggle,
  type Command,
} from '../kit'

/**
 * Other lists cut this one and SPEEDS by position: slice(0, 4) and slice(0, 3) both leave out 自动,
 * so it has to stay last.
 */
const AIR_MODES = ['制冷', '制热', '送风', '除湿', '自动']
const SPEEDS = ['低速', '中速', '高速', '自动']

const readings = (temperature = 24.5) => [level('室温', -20, 50, temperature), level('湿度', 0, 100, 48)]

const airConditioner = (isOn: boolean) => [
  power(isOn),
  level('温度', 16, 30, 26),
  choice('模式', AIR_MODES),
  choice('风速', SPEEDS, '中速'),
  ...readings(),
]

const floorHeating = () => [power(true), level('温度', 16, 32, 24), toggle('阀门', true), ...readings(22.5)]

const freshAir = () => [
  power(true),
  choice('风速', SPEEDS.slice(0, 3)),
  choice('模式', ['自动', '送风', '排风']),
  choice('循环', ['内循环', '外循环'], '外循环'),
]

/**
 * The names 空调开关, 地暖开关 and 新风开关 matter beyond this list: the set-up in panels.ts finds them by
 * pattern on devices marked as panels.
 */
const threeInOne = () => [
  toggle('空调开关', true),
  level('设置温度', 16, 30, 25),
  choice('空调模式', AIR_MODES.slice(0, 4)),
  choice('空调风速', SPEEDS),
  ...readings(),
  toggle('地暖开关'),
  level('地暖温度', 16, 32, 22),
  toggle('新风开关'),
  choice('新风风速', SPEEDS.slice(0, 3)),
  choice('新风模式', ['送风', '排风']),
  ...['空调', '地暖'].flatMap((part) => [
    setting(level(`${part}温度上限`, 16, 35, 30)),
    setting(level(`${part}温度下限`, 5, 30, 16)),
  ]),
  setting(level('温度校准', -9, 9, 0)),
  setting(level('湿度校准', -9, 9, 0)),
]

const shownParts = () => [
  setting(choice('空调', ['水机', '氟机', '不勾选'])),
  setting(choice('地暖', ['不勾选', '勾选'], '勾选')),
  setting(choice('新风', ['不勾选', '勾选'], '勾选')),
]

/** The valve is open while the heating is on and the room is colder than it should be. */
const heating = {
  // accept() comes first so that the comparison sees the values after the command. With the room
  // at 22.5, a target of 24 keeps the valve at 开; a target of 22 makes isCold false and reports 关.
  // Equal temperatures count as warm enough, and an unchanged valve is not reported.
  onCommand({ device, accept, report }: Command) {
    accept()
    const read = (name: string) => functionNamed(device, name)
    const isCold = Number(read('室温').value) < Number(read('温度').value)
    const valve = optionName(read('开关')) === '开' && isCold ? '开' : '关'
    if (optionName(read('阀门')) !== valve) report('阀门', valve)
  },
}

const DISPLAY_MODES = ['空调+地暖+新风', '空调', '新风', '地暖', '空调+新风', '空调+地暖', '地暖+新风']

export default defineFamily({
  wifi: [
    device('客厅空调', '客厅', 1, airConditioner(true)),
    device('主卧空调', '主卧', 2, airConditioner(false)),
    device('中央空调网关', '设备间', 26, [], { panel: true, unlisted: true }),
    device('书房空调', '书房', 4, airConditioner(false), { parent: '中央空调网关' }),
    device('客厅地暖', '客厅', 5, floorHeating(), heating),
    device('全屋新风', '客厅', 6, freshAir()),
    device('二楼新风控制器', '书房', 51, [
      power(true),
      choice('模式', ['自动', '手动', '睡眠', '强力', '节能模式'], '手动'),
      choice('风速', SPEEDS.slice(0, 3)),
      ...readings(),
      level('PM2.5', 0, 500, 18),
      level('二氧化碳', 0, 5000, 560),
      level('TVOC', 0, 10, 0.12),
    ]),
    device('次卧温控器', '次卧', 43, [...threeInOne(), ...shownParts()], { panel: true }),
    device('影音室温控器', '影音室', 44, [
      toggle('总开关', true),
      ...threeInOne(),
      setting(choice('显示模式', DISPLAY_MODES)),
    ]),
    device('餐厅温控器', '餐厅', 65, [...threeInOne(), ...shownParts()], { panel: true }),
  ],
  knx: [
    device('公寓空调', '客厅', 1, airConditioner(true)),
    device('公寓地暖', '主卧', 5, floorHeating(), heating),
    device('公寓新风', '客厅', 6, freshAir()),
  ],
})
