import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { asList, asText } from '@/utils/values'
import { useFrameListener } from './useLiveFrames'

/** Returns a function to ask a player for its songs. They come as a frame, which names no device. */
export function useSongNames(take: (names: string[]) => void) {
  useFrameListener(({ action, payload }) => {
    if (action === 'push_music_list') take(asList(payload.list).map(asText).filter(Boolean))
  })
  return ({ ref_num }: { ref_num: string }) =>
    ask(cloudApi.getLocalMusicList, { ref_num }, { tag: '[歌曲列表]' })
}
