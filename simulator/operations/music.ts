import { songsOf } from '../core/musicPlayer'
import { defineOperations, isReachable, refuse } from '../kit'

export default defineOperations({
  // The reply only accepts; the songs follow as a frame that names no device.
  getLocalMusicList({ ref_num }, { world, home, deviceByRefNum }) {
    const box = deviceByRefNum(ref_num)
    if (!isReachable(box)) refuse('设备不在线')
    world.push(home, 'push_music_list', {}, { list: songsOf(box) })
  },
})
