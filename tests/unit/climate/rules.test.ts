/*
 * Checks the calculations behind the climate screens without drawing anything: dial geometry,
 * speed steps, the parts of a controller, setting rows, terminals by floor and engineer data.
 * Controllers are built from the simulator's function plans and pass through readDevice, so the
 * helpers get records in the shape that function produces. For the dial, pointAt turns an angle
 * into a touch point, and the helper under test turns that point back into a position.
 */
import { expect, test } from 'vitest'
import { choice, level, raw, setting, type FunctionPlan } from '../../../simulator/core/devicePlan'
import type { EquipmentAct, Floor, Room } from '@/types/records'
import { partsOf } from '@/utils/controllerParts'
import { offeredNumbers, settingRows, togglingOption } from '@/utils/climate/controllerSettings'
import {
  leftHalfPosition,
  pointAt,
  positionAfterMove,
  positionAt,
  UPPER_HALF,
  WIND_ARC,
} from '@/utils/climate/dial'
import { preciseStep, scaleOfData, showUnit, showValue } from '@/utils/climate/engineerData'
import { terminalsByFloor } from '@/utils/climate/fiveConstant'
import { speedAfter } from '@/utils/climate/modes'
import { readDevice } from '@/utils/deviceRecord'

const at = (angle: number) => pointAt(angle, 100)
const controller = (category_id: number, ...settings: FunctionPlan[]) =>
  readDevice({ category_id, equipment_act: settings.map(setting) })

// On the upper half the positions run from 180° over 270° to 360°, so 270° is the middle: 8 of 16,
// while with a last position of 1 the half rounds up to 1. The angle 0° is the end of that arc,
// not its start. A last position of 0 leaves nothing to choose, so even a touch on the arc gives
// undefined.
test.for([
  [UPPER_HALF, 16, 181, 0],
  [UPPER_HALF, 16, 270, 8],
  [UPPER_HALF, 16, 0, 16],
  [UPPER_HALF, 1, 270, 1],
  [UPPER_HALF, 16, 90, undefined],
  [UPPER_HALF, 0, 270, undefined],
  [WIND_ARC, 3, 240, 0],
  [WIND_ARC, 3, 242, 1],
  [WIND_ARC, 3, 287, 2],
  [WIND_ARC, 3, 349, 3],
  [WIND_ARC, 3, 355, undefined],
  [WIND_ARC, 3, 200, undefined],
] as const)(
  'on the arc %o with positions up to %i, a touch at %i° chooses %s',
  ([arc, last, angle, position]) => {
    expect(positionAt(arc, at(angle), last)).toBe(position)
  },
)

test('a fast finger that runs off the dial reaches its end; one that was never on it does not', () => {
  // From 200° to 165° the finger has just passed the left end at 180°, so it gets position 0; from
  // 340° to 15° it has passed the right end and gets 16.
  expect(positionAfterMove(UPPER_HALF, at(200), at(165), 16)).toBe(0)
  expect(positionAfterMove(UPPER_HALF, at(340), at(15), 16)).toBe(16)
  expect(positionAfterMove(UPPER_HALF, at(160), at(165), 16)).toBeUndefined()
  // This finger does start on the arc, but 90° is equally far from both ends, and the result is
  // undefined.
  expect(positionAfterMove(UPPER_HALF, at(270), at(90), 16)).toBeUndefined()
})

// On the left half the positions run from 90° at 0 to 270° at 16, so 135° gives 45/180 of 16,
// which is 4. On the right half the angle no longer counts: the slider goes to the end nearer to
// its earlier position, so 12 becomes 16 at 300° and at 60°, and 1 becomes 0.
test.for([
  [5, 180, 8],
  [5, 135, 4],
  [5, 270, 16],
  [12, 300, 16],
  [12, 60, 16],
  [1, 60, 0],
  [0, 300, 0],
  [16, 30, 16],
] as const)('the round slider at %i of 16 follows a finger at %i° to %i', ([from, angle, to]) => {
  expect(leftHalfPosition(at(angle), from, 16, 42)).toBe(to)
})

test('the speed steps in a circle, over "自动" only where there is one', () => {
  expect(speedAfter('高速', ['低速', '高速', '自动'])).toBe('自动')
  expect(speedAfter('高速', ['低速', '高速'])).toBe('低速')
  // "自动" is not offered here, yet a step from it enters the circle at "低速". "静音" is no known place
  // in the circle and gives undefined.
  expect(speedAfter('自动', ['低速'])).toBe('低速')
  expect(speedAfter('静音', ['低速'])).toBeUndefined()
})

// A display mode outranks the display switches: 7 is beyond the modes 0 to 6 and gives no parts,
// although "空调显示开关" is 1. In category 43 the value 0 has two meanings: for "空调" it is a model, so
// the part is there, and for "地暖" it means absent. "空调" is absent at 2.
test.for([
  [controller(44, choice('显示模式', { 甲: 4 })), ['空调', '新风']],
  [controller(44, choice('显示模式', { 甲: 7 }), raw('空调显示开关', '1')), []],
  [controller(44, raw('空调显示开关', '2'), raw('地暖显示开关', '1')), ['地暖']],
  [controller(43, raw('空调', '2'), raw('地暖', '1'), raw('新风', '1')), ['地暖', '新风']],
  [controller(43, raw('空调', '0'), raw('地暖', '0')), ['空调']],
] as const)("a controller's settings tell its parts (%#)", ([device, parts]) => {
  expect(partsOf(device)).toEqual(parts)
})

test('each display mode stands for its parts', () => {
  // The option's name is arbitrary, because the parts depend on its value alone.
  const partsIn = (mode: number) => partsOf(controller(44, choice('显示模式', { 甲: mode }))).join('+')
  expect([0, 1, 2, 3, 4, 5, 6].map(partsIn).join(' ')).toBe(
    '空调+地暖+新风 空调 新风 地暖 空调+新风 空调+地暖 地暖+新风',
  )
})

test('switching the air conditioning on sends a model, also when "不勾选" is listed first', () => {
  const device = controller(43, choice('空调', { 不勾选: 2, 水机: 0 }))
  expect(togglingOption(device, '空调')?.name).toBe('水机')
})

test('an empty setting shows its lower bound, and a damaged range offers nothing', () => {
  const rows = settingRows(
    controller(43, level('温度校准', -5, 5, 0, { value: '' }), level('湿度校准', 5, -5, 0)),
    ['新风'],
  )
  // Whole steps from -5 to 5 make 11 numbers. The second range runs from 5 down to -5, so it
  // offers none, but its value 0 is still shown.
  expect(rows.map(({ value, record }) => [value, offeredNumbers(record).length])).toEqual([
    ['-5', 11],
    ['0', 0],
  ])
})

test('terminals are listed floor by floor and room by room', () => {
  const floors = [1, 2, 3].map((floor_id) => ({ floor_id, floor_name: `${floor_id}F` })) as Floor[]
  const rooms = [1, 2, 2].map((floor_id, room_id) => ({ room_id, floor_id })) as Room[]
  // The array indexes serve as ids. Rooms 0, 1 and 2 lie on floors 1, 2 and 2, and no room has the
  // id 9.
  const terminals = [2, 0, 1, 2, 9].map((room_id, equipment_id) => readDevice({ room_id, equipment_id }))
  const listed = (known: Floor[]) =>
    terminalsByFloor(terminals, known, rooms).map((floor) => [
      floor.floor_name,
      ...floor.terminals.map((each) => each.equipment_id),
    ])

  // Floors and rooms follow the order in which the terminals first name them. Terminal 0 is in
  // room 2 on floor 2, so 2F leads, and terminal 3 of the same room comes before terminal 2.
  // Terminal 4 in the unknown room is left out, and so is floor 3, which has no terminals.
  expect(listed(floors)).toEqual([
    ['2F', 0, 3, 2],
    ['1F', 1],
  ])
  // With floor 2 unknown the grouping is given up: one nameless list holds all five terminals,
  // number 4 included.
  expect(listed(floors.slice(0, 1))).toEqual([['', 0, 1, 2, 3, 4]])
})

test.for([
  ['45.5', -1, 45.4],
  ['0.125', 1, 0.135],
  ['0.2', 1, 0.3],
  ['59.995', 1, 60],
  ['60', 1, undefined],
  ['70', -1, 60],
] as const)('engineer data of %s stepped by %i between 0 and 60 gives %s', ([value, direction, result]) => {
  // The step depends on the value: 0.1 at 45.5, but 0.01 at 0.125. A result beyond the range is
  // cut to the bound, so 59.995 gives 60, and a value already at the bound gives undefined.
  // Remainders of the addition must be rounded off, since 0.2 + 0.1 alone is 0.30000000000000004.
  const scale = scaleOfData(level('水箱温度', 0, 60, 0, { value }) as EquipmentAct)
  expect(preciseStep(Number(value), direction * scale.step, scale)).toBe(result)
})

// A value that matches no option, such as 9, reads as the first option. A value without options is
// shown as it stands, with a unit where the name has one.
test.for([
  [raw('阀门开度', '35'), '35%'],
  [raw('供水温度', '18.5'), '18.5℃'],
  [choice('顶辐射电动阀', ['关闭', '打开'], '打开', { value: '9' }), '关闭'],
  [raw('运行模式', '3'), '3'],
] as const)('a row of engineer data reads as it should (%#)', ([plan, text]) => {
  expect(showValue(plan as EquipmentAct) + showUnit(plan as EquipmentAct)).toBe(text)
})
