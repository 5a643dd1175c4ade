// The scenes, automations and favourites that the two homes start with.
import {
  addScene,
  AUTOMATION,
  defineFamily,
  FIXED_SCENE,
  type Home,
  type ScenePlan,
  type World,
} from '../kit'

type Row = [name: string, room: string, plan: ScenePlan]

/**
 * A timer for Monday to Friday at the given time, with no single date.
 */
const onWeekdays = (time: string): ScenePlan['info'] => ({
  timer: [{ timerType: '定时', time, weekly: [1, 2, 3, 4, 5], date: '' }],
})

/**
 * Actions name a device, its function and the value to set, with options as a fourth entry. The
 * names must match those in the device families.
 */
const wifi: Row[] = [
  [
    '回家',
    '客厅',
    {
      actions: [
        ['玄关灯', '开关', '开'],
        ['客厅吊灯', '开关', '开'],
        ['客厅窗帘', '开关', '开'],
      ],
    },
  ],
  [
    '离家',
    '客厅',
    {
      actions: [
        ['客厅吊灯', '开关', '关'],
        ['客厅空调', '开关', '关'],
        ['玄关灯', '开关', '关', { timer: 30 }],
      ],
    },
  ],
  [
    '用餐',
    '餐厅',
    {
      actions: [
        ['餐厅吊灯', '开关', '开'],
        ['餐厅吊灯', '亮度', 90],
      ],
    },
  ],
  [
    '晚安',
    '主卧',
    {
      actions: [
        ['主卧吸顶灯', '开关', '关'],
        ['床头灯', '亮度', 10],
      ],
    },
  ],
  [
    '观影',
    '影音室',
    {
      actions: [
        ['影音室卷帘', '开关', '关'],
        ['星空氛围灯', '亮度', 20],
      ],
    },
  ],
  [
    '客厅全关',
    '客厅',
    {
      types: FIXED_SCENE,
      actions: [
        ['客厅吊灯', '开关', '关'],
        ['电视墙灯带', '开关', '关'],
        ['沙发射灯', '开关', '关'],
      ],
    },
  ],
  [
    '进门亮灯',
    '玄关',
    { types: AUTOMATION, when: [['入户门磁', '报警开关', '开']], actions: [['玄关灯', '开关', '开']] },
  ],
  [
    '漏水关阀',
    '厨房',
    { types: AUTOMATION, when: [['厨房水浸', '报警开关', '开']], actions: [['总水阀', '开关', '关']] },
  ],
  [
    '清晨开帘',
    '客厅',
    { types: AUTOMATION, value: 0, info: onWeekdays('07:30'), actions: [['客厅窗帘', '开关', '开']] },
  ],
]

/**
 * 会客 and 就寝 share the group address 5/0/1 and are told apart by their values, 1 and 2.
 */
const knx: Row[] = [
  [
    '会客',
    '客厅',
    {
      ref_num: '5/0/1',
      value: 1,
      actions: [
        ['公寓主灯', '开关', '开'],
        ['公寓灯带', '开关', '开'],
      ],
    },
  ],
  [
    '就寝',
    '主卧',
    {
      types: FIXED_SCENE,
      ref_num: '5/0/1',
      value: 2,
      actions: [
        ['公寓主灯', '开关', '关'],
        ['公寓卧室灯', '开关', '关'],
      ],
    },
  ],
  [
    '定时开帘',
    '客厅',
    { types: AUTOMATION, info: onWeekdays('07:00'), actions: [['公寓窗帘', '开关', '开']] },
  ],
]

/**
 * One list serves both homes: 回家, 离家 and 晚安 exist in the Wi-Fi home, 会客 in the KNX home.
 */
const FAVOURITES = ['回家', '离家', '晚安', '会客']

function setUp(home: Home, world: World) {
  // The home's kind picks the table, so the constants wifi and knx must keep the names of the
  // kinds.
  for (const [name, room, plan] of { wifi, knx }[home.kind]) {
    // The favourite refers to the scene by the id that addScene returns, so the scene has to be
    // added first. Each favourite belongs to the home's administrator.
    const info_id = addScene(world, home, name, room, plan).groups_func_id
    if (FAVOURITES.includes(name))
      home.favourites.push({ user_often_id: world.nextId(), user_id: home.adminId, info_id })
  }
}

/**
 * This family brings no devices of its own, only the set-up step.
 */
export default defineFamily({ setUp })
