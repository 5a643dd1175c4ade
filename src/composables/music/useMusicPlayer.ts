/*
 * Offers one set of controls for players of different kinds. The driver chosen for the device
 * finds the function behind each role and supplies the values to send, so the rest rarely asks
 * what kind it is. The position of the current source decides, for a box, whether its own songs
 * are playing, and with that whether a song may be picked and the play mode is offered.
 */
import { computed, reactive, toValue, type MaybeRefOrGetter } from 'vue'
import { useDraggedValue } from '@/composables/useDraggedValue'
import { useFoundFunction } from '@/composables/useFunction'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import type { CommandOptions } from '@/utils/deviceCommand'
import { optionLabel, optionOrFirst } from '@/utils/deviceFunctions'
import { expectReport } from '@/utils/lateReports'
import {
  driverOf,
  isMusicBox,
  matchingPosition,
  playModeOf,
  type PlayerRole,
  type Skip,
} from '@/utils/music/drivers'
import { useSongList } from './useSongList'
import { useVolume } from './useVolume'

interface PlayerRules {
  /** Whether a box plays its own songs at this position of its sources. Phone and pad differ on that. */
  isOwnLibrary: (sourceIndex: number) => boolean
}

/**
 * Of sources 0, 1 and 2, the phone takes 0 as the box's own songs, while the pad takes 1 and 2.
 */
export const PHONE_PLAYER: PlayerRules = { isOwnLibrary: (sourceIndex) => sourceIndex === 0 }
export const PAD_PLAYER: PlayerRules = { isOwnLibrary: (sourceIndex) => sourceIndex !== 0 }

/** A KNX audio player or a background-music box, worked through its driver. */
export function useMusicPlayer(given: MaybeRefOrGetter<Equipment>, rules: PlayerRules) {
  const device = computed(() => toValue(given))
  const driver = computed(() => driverOf(device.value))
  const isBox = computed(() => isMusicBox(device.value))

  // Both the lookup and the options are getters, so a change of device brings in the new driver. A
  // role's own options win over the driver's where both set the same key.
  const useRole = (role: PlayerRole, options: CommandOptions) =>
    useFoundFunction(
      device,
      () => driver.value.find(device.value, role),
      () => ({ ...driver.value.command, ...options }),
    )
  const power = useRole('power', { tag: '[音乐开关控制]' })
  const play = useRole('play', { tag: '[设备控制]' })
  const track = useRole('track', { tag: '[设备控制]', keep: false })
  const mode = useRole('mode', { tag: '[播放模式控制]' })
  const source = useRole('source', { tag: '[切换音源]' })
  const song = useRole('song', { tag: '[选择歌曲播放]' })
  const volume = useVolume(
    device,
    useRole('volume', { tag: '[音量控制]' }),
    useRole('volumeStep', { tag: '[设备控制]', keep: false }),
  )

  const isOn = computed(() => optionOrFirst(power.record)?.name === '开')
  const isPlay = computed(() => driver.value.isPlaying(play.record))
  const playerType = computed(() => playModeOf(driver.value, mode.record))
  const shownSource = useDraggedValue(device, source)
  // The label, the next source and `playsOwnSongs` all start from this position, so they can't
  // disagree.
  const sourceIndex = computed(() => matchingPosition(source.record, shownSource.value))
  const playsOwnSongs = computed(() => isBox.value && rules.isOwnLibrary(sourceIndex.value))

  function nextSource() {
    // Wraps around: with three sources, position 2 leads to (2 + 1) % 3 = 0. With none, the
    // remainder is NaN, no option is found and nothing is sent.
    const next = source.options[(sourceIndex.value + 1) % source.options.length]
    if (next) void shownSource.send(next.value)
  }

  async function pickSong(name: string) {
    // This also turns away every player that isn't a box, since `playsOwnSongs` is false for it.
    if (!playsOwnSongs.value) return toast('请先切换为离线音源！', { duration: 1500 })
    // A box that takes a song plays it.
    const conclude = play.record && expectReport(device.value, play.record, '1')
    // The expected play report is set up before the song goes out, then concluded with the
    // outcome. Without a play function there is nothing to conclude.
    const isAccepted = await song.send(name)
    conclude?.(isAccepted)
  }

  return reactive({
    isBox,
    hasPower: computed(() => power.exists),
    isOn,
    togglePower: () => power.choose(isOn.value ? '关' : '开'),
    isPlay,
    togglePlay: () => play.send(driver.value.playValue(play.record, !isPlay.value)),
    skip: (skip: Skip) => track.send(driver.value.skipValue(track.record, skip)),
    offersMode: computed(() => mode.exists && (!isBox.value || playsOwnSongs.value)),
    playerType,
    modeLabel: computed(() => optionLabel(optionOrFirst(mode.record))),
    // Steps through three modes, 0 to 1 to 2 and back to 0.
    nextMode: () => mode.choose(driver.value.modeNames[(playerType.value + 1) % 3] ?? ''),
    sourceLabel: computed(() => optionLabel(source.options[sourceIndex.value])),
    nextSource,
    volume,
    playsOwnSongs,
    songs: useSongList(device),
    currentSong: computed(() => song.value),
    pickSong,
  })
}

export type MusicPlayer = ReturnType<typeof useMusicPlayer>
