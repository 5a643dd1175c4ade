import {
  choice,
  defineFamily,
  defineStore,
  device,
  level,
  optionName,
  setting,
  toggle,
  type Command,
  type Device,
} from '../kit'

/** One motor's functions. The position is how far it is closed, in percent. */
const motor = (position: number, layer = '') => [
  toggle(`${layer}开关`, position < 100),
  choice(`${layer}暂停`, { 暂停: 2 }),
  level(`${layer}位置`, 0, 100, position),
]

const REPORT_EVERY_MS = 500
const USUAL_TRAVEL_SECONDS = 10

/** How to stop each layer that is on its way. */
const travelsOf = defineStore<Device, Map<string, () => void>>(() => new Map())

const named = (device: Device, name: string) => device.equipment_act.find(({ act_name }) => act_name === name)

/** Moves one layer step by step, reporting its position on the way and its switch when it is there. */
function travel({ world, device, report }: Command, layer: string, target: number, shutAt: number) {
  const position = named(device, `${layer}位置`)
  if (!position) return
  const seconds = Number(named(device, '行程长度')?.value) || USUAL_TRAVEL_SECONDS
  const stride = Math.max(1, Math.round(REPORT_EVERY_MS / 10 / seconds))
  // A day-night curtain has one position for both its switches.
  const switches = device.equipment_act.filter(({ act_name }) =>
    [`${layer}开关`, '日帘开关', '夜帘开关'].includes(act_name),
  )

  const step = () => {
    const left = target - (Number(position.value) || 0)
    if (Math.abs(left) > stride) {
      report(position, target - left + Math.sign(left) * stride)
      return goOn()
    }
    const state = target === shutAt ? '关' : '开'
    for (const power of switches) if (optionName(power) !== state) report(power, state)
    report(position, target)
  }
  const goOn = () => void travelsOf(device).set(layer, world.after(REPORT_EVERY_MS, step))
  goOn()
}

/** A cover that takes its time. `openAt` is the position that "开" drives to. */
const moves = (openAt = 0) => ({
  onCommand(command: Command) {
    const { device, fn, value, accept, report } = command
    const [, prefix = '', part] = /^(.*)(开关|暂停|位置)$/.exec(fn.act_name) ?? []
    if (!part || fn.is_set !== 1) return accept()
    // The switches of a day-night curtain move the one position that it has.
    const addressed = named(device, `${prefix}位置`) ? prefix : ''
    // A position is reported when it is reached, not when it is asked for.
    if (part !== '位置') accept()

    const shutAt = 100 - openAt
    const target = part === '位置' ? Number(value) : optionName(fn, value) === '开' ? openAt : shutAt
    travelsOf(device).get('双帘')?.()
    for (const layer of addressed === '双帘' ? ['布帘', '纱帘', '双帘'] : [addressed]) {
      travelsOf(device).get(layer)?.()
      const position = named(device, `${layer}位置`)
      if (part !== '暂停') travel(command, layer, target, shutAt)
      else if (position) report(position, position.value)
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
