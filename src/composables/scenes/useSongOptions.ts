import { useFrameListener } from '@/composables/useLiveFrames'
import type { ValueRangeEntry } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { asList, asText } from '@/utils/values'

/** Hears a player's songs as the options of "当前播放". `request` asks the player for them. */
export function useSongOptions(player: { ref_num: string }, take: (songs: ValueRangeEntry[]) => void) {
  useFrameListener(({ action, payload }) => {
    if (action !== 'push_music_list') return
    const names = asList(payload.list).map(asText).filter(Boolean)
    take(names.map((name) => ({ name, show_name: name, value: name })))
  })
  return { request: () => void ask(cloudApi.getLocalMusicList, { ref_num: player.ref_num }) }
}
