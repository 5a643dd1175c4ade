import { shallowRef } from 'vue'
import { useLatest } from '@/composables/useLatest'
import { useSingleFlight } from '@/composables/useSingleFlight'
import type { FavouriteScene } from '@/types/scenes'
import { askList, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { runScene } from '@/utils/runScene'
import { session } from '@/utils/session'

/** The favourite scenes of every room. Only the cloud knows them. */
export function useFavourites() {
  const scenes = shallowRef<FavouriteScene[]>([])
  const begin = useLatest()

  async function load(asking?: AskOptions) {
    if (!session.user.online) return
    const isCurrent = begin()
    const list = await askList(cloudApi.getUsedSceneData, {}, asking)
    if (list && isCurrent()) scenes.value = list
  }

  const { run } = useSingleFlight((scene: FavouriteScene) =>
    runScene({ ...scene, groups_func_id: scene.info_id }, session.isKnx ? 1500 : 2000, false),
  )
  return { scenes, load, run }
}
