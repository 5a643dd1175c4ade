import { ref, watch } from 'vue'
import { useTimers } from '@/composables/useTimers'
import type { GroupsFunc } from '@/types/scenes'
import { runScene, SUCCESS_SHOWN_MS, wasRunLast } from '@/utils/runScene'
import { session } from '@/utils/session'
import type { SceneList } from './useSceneList'

/** The pad runs one scene at a time. A tap in between moves the mark and does nothing else. */
export function usePadSceneRuns(list: SceneList) {
  const timers = useTimers()
  const tapped = ref<GroupsFunc>()
  let isPending = false

  watch(
    () => list.lists,
    () => (tapped.value = undefined),
  )

  async function run(scene: GroupsFunc) {
    tapped.value = scene
    if (isPending) return
    isPending = true
    if (await runScene(scene, session.user.online ? 2000 : 1500))
      timers.after(SUCCESS_SHOWN_MS, () => (isPending = false))
    else isPending = false
  }

  const isMarked = (scene: GroupsFunc) =>
    tapped.value ? tapped.value === scene : wasRunLast(scene.groups_func_id)

  return { run, isMarked }
}
