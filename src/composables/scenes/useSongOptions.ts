import { useSongNames } from '@/composables/useSongNames'
import type { ValueRangeEntry } from '@/types/records'

/** Receives a player's songs as the options of "当前播放". `request` asks the player for them. */
export function useSongOptions(player: { ref_num: string }, take: (songs: ValueRangeEntry[]) => void) {
  const askSongs = useSongNames((names) =>
    take(names.map((name) => ({ name, show_name: name, value: name }))),
  )
  return { request: () => void askSongs(player) }
}
