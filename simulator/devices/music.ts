/*
 * Defines one music player for each home: a box in the Wi-Fi home and a KNX player in the other.
 * Their function names differ, so each brings its own command handler.
 */
import { obeyAsBox, obeyAsKnxPlayer } from '../core/musicPlayer'
import { choice, defineFamily, device, level, power, raw } from '../kit'

/** A box's first channel has the numbers 7 to 11. */
const channel = [
  power(),
  level('音量', 0, 100, 35),
  choice('播放模式', ['顺序播放', '随机播放', '单曲循环']),
  raw('当前播放', '湖畔晨光', { value_type: 4 }),
  choice('切换', ['上一曲', '下一曲']),
].map((fn, at) => ({ ...fn, num: String(7 + at) }))

/**
 * 音源 is added after the channel was numbered, so it gets none of the numbers 7 to 11.
 */
export default defineFamily({
  wifi: [
    device('背景音乐', '客厅', 35, [...channel, choice('音源', ['本地', '离线', '蓝牙'])], {
      model: 'android4music',
      onCommand: obeyAsBox,
    }),
  ],
  knx: [
    device(
      '公寓音乐',
      '客厅',
      35,
      [
        power(true),
        choice('播放/暂停', ['暂停', '播放']),
        level('音量设置', 0, 100, 40),
        choice('切换歌曲', ['上一曲', '下一曲']),
        choice('音源切换', ['本地', '蓝牙', '外接']),
        choice('播放设置', ['列表循环', '随机播放', '单曲循环']),
        choice('音量加减', ['音量-', '音量+']),
      ],
      { vendor: 'knx_audio_play', onCommand: obeyAsKnxPlayer },
    ),
  ],
})
