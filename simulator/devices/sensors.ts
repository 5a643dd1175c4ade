/*
 * Declares the sensors of the wifi and knx homes and gives some of them a past. Small helpers
 * build the function lists that recur, so that the plain alarms differ in little more than name,
 * room, number and charge. The setUp step reads the devices that a home already holds, looks up
 * each pair of HISTORIES by device name and function name, and seeds rows where both are found. A
 * device or function renamed in the lists must be renamed in that table too, or it silently loses
 * its history.
 */
import {
  choice,
  defineFamily,
  device,
  functionNamed,
  level,
  power,
  raw,
  seedHistory,
  setting,
  toggle,
} from '../kit'

const battery = (percent: number) => level('电量', 0, 100, percent)
/**
 * A function and not a constant, so that each device makes its own call of toggle and no common
 * object is named in several lists.
 */
const alarmPush = () => toggle('告警推送', true)

/**
 * The first function can be swapped while the rest stay the same: 声光报警器 passes power(), and 阳台幕帘
 * passes the usual toggle with another show_name. The default is evaluated anew at each call.
 */
const security = (percent: number, state = toggle('报警开关')) => [
  state,
  battery(percent),
  toggle('防拆报警'),
  alarmPush(),
]

/**
 * The range is JSON text whose inner values are text again, so reading one takes two rounds of
 * parsing: the first yields the string '[480,1200]', the second the two numbers.
 */
const alarmWindow = raw('告警通知', '', {
  value_range: JSON.stringify([
    { name: 'time', show_name: '时间段', value: '[480,1200]' },
    { name: 'weekly', show_name: '星期', value: '[1,2,3,4,5]' },
    { name: 'switch', show_name: '开关', value: '1' },
    { name: 'date', show_name: '日期', value: '2024-05-06' },
  ]),
})

/**
 * The sensors that have a history, and its number of rows. It alternates between 0 and 1 and ends at the
 * present value.
 */
const HISTORIES: [device: string, fn: string, rows: number][] = [
  ['玄关人体感应', '报警开关', 120],
  ['厨房烟感', '报警开关', 2],
  ['厨房水浸', '报警开关', 4],
  ['入户门磁', '报警开关', 64],
  ['总水阀', '开关', 5],
  ['阳台幕帘', '报警开关', 120],
  ['阳台幕帘', '防拆报警', 60],
  ['书房存在雷达', '人体存在状态', 130],
  ['卫生间跌倒雷达', '人体存在状态', 110],
  ['卫生间跌倒雷达', '跌倒告警', 6],
  ['公寓人体感应', '报警开关', 70],
]

export default defineFamily({
  wifi: [
    device('玄关人体感应', '玄关', 9, security(86)),
    device('床头紧急按钮', '主卧', 10, security(95)),
    device('厨房燃气', '厨房', 11, security(100)),
    device('厨房烟感', '厨房', 12, security(72)),
    device('厨房水浸', '厨房', 13, security(64)),
    device('总水阀', '厨房', 14, [power(true), alarmPush()]),
    device('入户门磁', '玄关', 16, security(18)),
    device('声光报警器', '玄关', 17, security(100, power())),
    device('阳台幕帘', '阳台', 52, security(80, toggle('报警开关', false, { show_name: '红外报警' }))),
    device('全屋安防', '玄关', 64, [choice('告警推送', { 布防: 1, 撤防: 0 }, '撤防')]),
    device('客厅温湿度', '客厅', 15, [
      level('室温', -20, 50, 23.6),
      level('湿度', 0, 100, 52.4),
      battery(90),
    ]),
    device('空气盒子', '客厅', 18, [
      level('CO2', 0, 5000, 520),
      level('甲醛', 0, 2, 0.02),
      level('室温', -20, 50, 23.8),
      level('湿度', 0, 100, 51),
      level('TVOC', 0, 10, 0.15),
    ]),
    device('书房存在雷达', '书房', 45, [
      choice('人体存在状态', ['无人', '有人'], '有人'),
      raw('亮度', '320'),
      power(true),
      alarmPush(),
      ...[
        level('灵敏度设置', 0, 100, 70),
        level('最远距离', 10, 60, 45),
        level('延时关灯时间', 5, 600, 30),
        level('光感高值', 0, 1000, 400),
        level('光感低值', 0, 1000, 50),
        choice('是否联动关灯', ['否', '是'], '是'),
        choice('是否启用光感', ['否', '是']),
        choice('指示灯设置', ['常灭', '有人时亮']),
        choice('雷达侦测方式', ['存在侦测', '移动侦测']),
      ].map(setting),
    ]),
    device('卫生间跌倒雷达', '卫生间', 39, [
      choice('跌倒告警', ['解除跌倒', '跌倒告警', '跌倒关闭']),
      choice('人体存在状态', ['无人', '有人']),
      choice('人体移动状态', ['无人', '静止', '活跃']),
      choice('驻留告警', ['驻留关闭', '无驻留', '驻留告警']),
      toggle('跌倒开关', true),
      toggle('驻留开关'),
      alarmPush(),
      ...[
        level('跌倒时间', 5, 180, 30),
        level('驻留时间', 1, 60, 10),
        level('安装高度', 200, 300, 240),
        choice('灵敏度', { 1: 1, 2: 2, 3: 3, 4: 4, 5: 5 }, '3'),
        alarmWindow,
      ].map(setting),
    ]),
  ],
  knx: [
    device('公寓人体感应', '客厅', 9, [toggle('报警开关'), alarmPush()]),
    device(
      '公寓空气盒子',
      '客厅',
      18,
      Object.entries({
        室温: '23.1',
        湿度: '47',
        室内CO2: '612.5',
        '室内PM2.5': '14',
        室内PM10: '22',
        VOC: '0.1',
        AQI: '28',
        'AQI level': '1',
      }).map(([name, value]) => raw(name, value)),
      { vendor: 'Knx_Air_Monitor_Indoor' },
    ),
  ],
  setUp(home) {
    for (const [name, fnName, rows] of HISTORIES) {
      // HISTORIES names devices of both homes, while this runs for one home at a time. A device of
      // the other home isn't found and its row is skipped.
      const sensor = home.devices.find(({ equipment_name }) => equipment_name === name)
      const fn = sensor && functionNamed(sensor, fnName)
      // The present value stands first in the pair: a function at '1' gives [1, 0], and one at
      // another value gives [0, 1].
      if (fn) seedHistory(fn, rows, fn.value === '1' ? [1, 0] : [0, 1])
    }
  },
})
