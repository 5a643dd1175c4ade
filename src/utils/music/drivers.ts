// The two kinds of music player differ in how their functions are found and what is sent to them.
import type { Equipment, EquipmentAct } from '@/types/records'
import type { CommandOptions } from '@/utils/deviceCommand'
import {
  CONTROL,
  findFunction,
  findFunctions,
  lastFunction,
  optionNamed,
  optionOrFirst,
  optionsOf,
} from '@/utils/deviceFunctions'
import { sameValue } from '@/utils/values'

export type PlayerRole = 'power' | 'play' | 'volume' | 'volumeStep' | 'track' | 'source' | 'mode' | 'song'
export type Skip = '上一曲' | '下一曲'

type Found = EquipmentAct | undefined
type Value = string | number | undefined

interface PlayerDriver {
  command: CommandOptions
  find(device: Equipment, role: PlayerRole): Found
  isPlaying(play: Found): boolean
  playValue(play: Found, plays: boolean): Value
  skipValue(track: Found, skip: Skip): Value
  /** The options of the play modes 0, 1 and 2. */
  modeNames: readonly string[]
  /** The mode of an option that bears none of those names. */
  otherMode(position: number): number
}

/** The index of a player function's current option; 0 when its value is none of them. */
export function matchingPosition(fn: Found, value = fn?.value) {
  return Math.max(
    0,
    optionsOf(fn).findIndex((entry) => sameValue(entry.value, value)),
  )
}

export function playModeOf(driver: PlayerDriver, fn: Found) {
  const entry = optionOrFirst(fn)
  if (!entry) return 0
  const named = driver.modeNames.indexOf(entry.name)
  return named >= 0 ? named : driver.otherMode(matchingPosition(fn))
}

const KNX_NAMES: Partial<Record<PlayerRole, string>> = {
  power: '开关',
  play: '播放/暂停',
  volume: '音量设置',
  volumeStep: '音量加减',
  track: '切换歌曲',
  source: '音源切换',
  mode: '播放设置',
}

const knxPlayer: PlayerDriver = {
  command: { operation: 'controlDevice', isSet: CONTROL, withTypes: true },
  find: (device, role) => lastFunction(device, KNX_NAMES[role] ?? [], CONTROL),
  isPlaying: (play) => optionOrFirst(play)?.name === '播放',
  playValue: (play, plays) => optionNamed(play, plays ? '播放' : '暂停')?.value,
  skipValue: (track, skip) => optionNamed(track, skip)?.value,
  modeNames: ['列表循环', '随机播放', '单曲循环'],
  otherMode: (position) => Math.min(position, 2),
}

/** A box has up to three channels, numbered on from 7 in fives. The screens work the first. */
const FIRST_CHANNEL: Partial<Record<PlayerRole, [name: string, num: number]>> = {
  play: ['开关', 7],
  volume: ['音量', 8],
  mode: ['播放模式', 9],
  song: ['当前播放', 10],
  track: ['切换', 11],
}

const musicBox: PlayerDriver = {
  command: { operation: 'androidControl', isSet: CONTROL, withTypes: false },
  find(device, role) {
    if (role === 'source') return findFunction(device, '音源')
    const slot = FIRST_CHANNEL[role]
    return slot && findFunctions(device, slot[0]).find(({ num }) => sameValue(num, slot[1]))
  },
  isPlaying: (play) => play?.value === '1',
  playValue: (_, plays) => (plays ? '1' : '0'),
  skipValue: (_, skip) => (skip === '下一曲' ? '1' : '0'),
  modeNames: ['顺序播放', '随机播放', '单曲循环'],
  otherMode: () => 2,
}

export const isMusicBox = (device: Equipment) => device.vendor !== 'knx_audio_play'

export const driverOf = (device: Equipment) => (isMusicBox(device) ? musicBox : knxPlayer)
