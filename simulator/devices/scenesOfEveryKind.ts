// A scene and an automation that hold every kind of item, for seeing that the editors lose none of them.
import {
  addScene,
  AUTOMATION,
  defineFamily,
  referenceTo,
  type Home,
  type ScenePlan,
  type World,
} from '../kit'

const INFRARED = { func_type: 7 }
const SYNC = { gle: '~' }

/**
 * The plain scene takes this list as it is, and the automation spreads it into its own, so an
 * entry added here lands in both.
 */
const actions: ScenePlan['actions'] = [
  ['书房台灯', '开关', '开'],
  ['书房台灯', '亮度', 75, { timer: 15 }],
  ['书房空调', '模式', '制热'],
  ['电视墙灯带', '颜色', 21759],
  ['星空氛围灯', '颜色', 0x64c880],
  ['影音室空调', '温度', '0a', INFRARED],
  ['影音室空调', '模式', '01', INFRARED],
  ['全屋安防', '告警推送', '布防', { func_type: 6, timer: 215_999 }],
  ['厨房灯', '开关', '关', { equipment_id: 1, equipment_name: '旧壁灯', is_del: 0 }],
]

function setUp(home: Home, world: World) {
  if (home.kind !== 'wifi') return
  const scene = addScene(world, home, '夜读', '书房', { actions })
  // The length is read before the push, so the reference is given the index at which it will
  // stand. It has to follow whatever else fills the list.
  scene.execute.push(referenceTo(world, home, '进门亮灯', scene.execute.length, '0'))

  // Hours run past 24 here: '22:00' to '30:30' is a span of eight and a half hours across
  // midnight, with the end still the larger figure.
  const automation = addScene(world, home, '书房联动', '书房', {
    types: AUTOMATION,
    value: 0,
    info: {
      timer: [{ timerType: '定时', time: '24:30', weekly: [1, 5], date: '' }],
      timerange: { time: ['22:00', '30:30'], weekly: [6, 7] },
    },
    when: [
      ['书房台灯', '亮度', 60, { gle: '>' }],
      ['书房台灯', '开关', '~', SYNC],
    ],
    actions: [...actions, ['书房空调', '温度', '~', SYNC], ['次卧灯', '开关', '~', SYNC]],
  })
  automation.execute.push(referenceTo(world, home, '晚安', automation.execute.length))
}

export default defineFamily({ setUp })
