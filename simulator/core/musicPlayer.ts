// What the two kinds of music player do by themselves.
import type { Command } from './devicePlan'
import { functionNamed, optionName } from './devices'
import { refuse } from './refusal'
import { defineStore, type Device } from './state'

/** The songs stored on a box. The list is live and may be changed. */
export const songsOf = defineStore<Device, string[]>(() =>
  '湖畔晨光 夜曲 山间小路 雨后的院子 午后红茶 远方来信 月下独酌 春水初生 晚风 星河入梦 归途 炉边闲话'.split(
    ' ',
  ),
)

/**
 * A song that isn't in the list is refused while the first report's arguments are worked out, so
 * nothing has been reported by then.
 */
export function obeyAsBox({ device, fn, value, accept, report }: Command) {
  const songs = songsOf(device)
  const play = (song: string | undefined) => {
    report('当前播放', song ?? refuse('歌曲不存在'))
    report('开关', '开')
  }

  if (fn.act_name === '当前播放') return play(songs.find((song) => song === value))
  if (fn.act_name !== '切换') return accept()
  // A current song that has left the list gives -1, which counts as the first song.
  const at = Math.max(0, songs.indexOf(functionNamed(device, '当前播放').value))
  // Adding length - 1 steps back without going negative: of 12 songs, index 0 leads back to 11 %
  // 12 = 11, and 11 leads on to 12 % 12 = 0.
  play(songs[(at + (optionName(fn, value) === '下一曲' ? 1 : songs.length - 1)) % songs.length])
}

export function obeyAsKnxPlayer({ device, fn, value, accept, report }: Command) {
  accept()
  if (fn.act_name === '开关' && optionName(fn, value) === '关') report('播放/暂停', '暂停')
  if (fn.act_name !== '音量加减') return
  // The sum may leave the range, so it is clamped below: 98 + 5 = 103 is reported as 100.
  const level = Number(functionNamed(device, '音量设置').value) + (optionName(fn, value) === '音量+' ? 5 : -5)
  report('音量设置', Math.min(Math.max(level, 0), 100))
}
