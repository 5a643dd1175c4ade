import { choice, defineFamily, device, power, toggle } from '../kit'

const channels = (...names: string[]) => names.map((show_name, at) => power(at === 0, { show_name }))

export default defineFamily({
  wifi: [
    device('电视插座', '客厅', 19, [power(true)]),
    device('热水器插座', '卫生间', 19, [power()]),
    // A socket with nothing but a switch is worked from its card; this one opens its screen.
    device('书桌插座', '书房', 19, [power(true), toggle('童锁')]),
    device('花园通断器', '阳台', 30, channels('喷泉', '浇花', '地灯')),
    device('热泵空开', '设备间', 37, [
      choice('开关1', { 关: 0, 暂停: 2 }, '暂停'),
      choice('开关2', { 开: 1, 暂停: 2 }, '暂停'),
    ]),
  ],
  knx: [device('公寓插座', '书房', 19, [power(true)])],
})
