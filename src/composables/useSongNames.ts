import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { asList, asText } from '@/utils/values'
import { useFrameListener } from './useLiveFrames'
import { useTimers } from './useTimers'

/** Two players that are asked at once may answer in any order. */
const LAST_ANSWER_WAIT = 3000

/**
 * Returns a function to ask a player for its songs. They come as a frame, which names no device and reaches every
 * phone of the home: a list that comes unasked is another player's.
 */
export function useSongNames(take: (names: string[]) => void) {
  const timers = useTimers()
  let isAsked = false

  useFrameListener(({ action, payload }) => {
    if (action !== 'push_music_list' || !isAsked) return
    timers.cancelAll()
    timers.after(LAST_ANSWER_WAIT, () => (isAsked = false))
    take(asList(payload.list).map(asText).filter(Boolean))
  })

  return function askSongs({ ref_num }: { ref_num: string }) {
    timers.cancelAll()
    isAsked = true
    return ask(cloudApi.getLocalMusicList, { ref_num }, { tag: '[歌曲列表]' })
  }
}
