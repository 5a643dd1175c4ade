/*
 * Checks how the driver chosen for a music player finds the control for a command and reads the
 * play mode. Raw records go through readDevice first, which gives the form that drivers take.
 */
import { expect, test } from 'vitest'
import { readDevice } from '@/utils/deviceRecord'
import { driverOf, playModeOf } from '@/utils/music/drivers'

const KNX = 'knx_audio_play'

test('a box is worked on its first channel, a KNX player by its last control of a name', () => {
  // 17 comes last but has is_set 2, and the KNX player is expected to settle on 7.
  const equipment_act = [12, 7, 17].map((num) => ({ act_name: '开关', num, is_set: num === 17 ? 2 : 1 }))
  const box = readDevice({ equipment_act: [...equipment_act, { act_name: '音量', num: '13' }] })
  expect(driverOf(box).find(box, 'play')?.num).toBe(7)
  // A box doesn't go by names: 音量 with number 13 isn't taken for its volume.
  expect(driverOf(box).find(box, 'volume')).toBeUndefined()
  expect(driverOf(box).find(box, 'power')).toBeUndefined()
  const knx = readDevice({ vendor: KNX, equipment_act })
  expect(driverOf(knx).find(knx, 'power')?.num).toBe(7)
})

// For a box the name behind the value decides, so 全部循环 is mode 2 at value 2 and at 0. The names 甲
// to 丁 say nothing, so there the value must decide.
test.for([
  ['box', '顺序播放 随机播放 全部循环', '2', 2],
  ['box', '全部循环 顺序播放', '0', 2],
  ['box', '随机播放 顺序播放', 'none', 1],
  [KNX, '甲 乙 丙 丁', '1', 1],
  [KNX, '甲 乙 丙 丁', '3', 2],
  [KNX, '列表循环 单曲循环 随机播放', '2', 1],
] as const)('%s with modes %s and value %s is in mode %i', ([vendor, names, value, mode]) => {
  const value_range = names.split(' ').map((name, at) => ({ name, value: at }))
  const player = readDevice({ vendor, equipment_act: [{ value, value_range }] })
  expect(playModeOf(driverOf(player), player.equipment_act[0])).toBe(mode)
})
