import { choice, defineFamily, device, level, optionName, setting, toggle, type Command } from '../kit'

/** One motor's functions. The position is how far it is closed, in percent. */
const motor = (position: number, layer = '') => [
  toggle(`${layer}开关`, position < 100),
  choice(`${layer}暂停`, { 暂停: 2 }),
  level(`${layer}位置`, 0, 100, position),
]

/** Keeps switch and position in step. `openAt` is the position that "开" drives to. */
const moves = (openAt = 0) => ({
  onCommand({ device, fn, value, accept, report }: Command) {
    accept()
    const [, named = '', part] = /^(.*)(开关|位置)$/.exec(fn.act_name) ?? []
    if (!part) return
    const shutAt = 100 - openAt
    const position = part === '位置' ? Number(value) : optionName(fn, value) === '开' ? openAt : shutAt

    for (const layer of named === '双帘' ? ['双帘', '布帘', '纱帘'] : [named]) {
      for (const other of device.equipment_act.filter((other) => other !== fn)) {
        if (other.act_name === `${layer}位置`) report(other, position)
        if (other.act_name === `${layer}开关`) report(other, position === shutAt ? '关' : '开')
      }
    }
  },
})

const twoLayers = () => [...motor(30, '双帘'), ...motor(30, '布帘'), ...motor(30, '纱帘')]

export default defineFamily({
  wifi: [
    device('客厅窗帘', '客厅', 7, motor(30), moves()),
    device('主卧双层帘', '主卧', 40, twoLayers(), moves()),
    device(
      '次卧日夜帘',
      '次卧',
      48,
      [toggle('日帘开关', true), toggle('夜帘开关'), ...motor(40).slice(1)],
      moves(),
    ),
    device('书房百叶帘', '书房', 49, [...motor(50), choice('角度调节', ['角度上', '角度下'])], moves()),
    device('餐厅梦幻帘', '餐厅', 50, [...motor(20), choice('左右调光暗', ['左调光', '右调光'])], moves()),
    device(
      '影音室卷帘',
      '影音室',
      34,
      [
        ...motor(100),
        setting(choice('有无限位', ['无', '有'], '有')),
        setting(level('最佳位置', 0, 100, 60)),
        setting(choice('窗帘样式', ['百叶', '卷帘'], '卷帘')),
      ],
      moves(),
    ),
    device(
      '厨房推窗器',
      '厨房',
      32,
      [...motor(40), setting(choice('开启方向', ['左', '右'])), setting(level('行程长度', 5, 120, 20))],
      moves(100),
    ),
    device('天窗推杆', '阳台', 54, [
      choice('开关1', { 关: 0, 暂停: 2 }, '暂停'),
      choice('开关2', { 开: 1, 暂停: 2 }, '暂停'),
    ]),
  ],
  knx: [
    device('公寓窗帘', '客厅', 7, motor(0), moves()),
    device('公寓双层帘', '主卧', 40, twoLayers(), moves()),
  ],
})
