import { toast } from '@/platform/feedback'
import { storage } from '@/platform/storage'
import type { GroupsFunc } from '@/types/scenes'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { session } from '@/utils/session'
import { asWholeNumber } from '@/utils/values'

const LAST_RUN = 'controlSceneID'
const BRIEFLY = { duration: 1500, mask: true }

type RunnableScene = Pick<GroupsFunc, 'groups_func_id' | 'gateway_id' | 'ref_num' | 'value' | 'types'>

const whole = (value: unknown) => asWholeNumber(value) ?? 0

/** Whether this is the scene that was run last, from whichever screen. Reactive. */
export const wasRunLast = (sceneId: unknown) => storage.get(LAST_RUN) === whole(sceneId)

function send({ groups_func_id, gateway_id, ref_num, value, types }: RunnableScene) {
  if (!session.isKnx) return ask(cloudApi.controlScene, { groups_func_id, gateway_id, ref_num })
  const fields = {
    groups_func_id: whole(groups_func_id),
    gateway_id: whole(gateway_id),
    ref_num,
    value: whole(value),
    types: whole(types),
  }
  return ask(cloudApi.controlFixedScene, fields, { toast: BRIEFLY })
}

/** Marks a scene as the last one run, runs it through the cloud and tells the user how that went. */
export async function runScene(scene: RunnableScene) {
  storage.set(LAST_RUN, whole(scene.groups_func_id))
  const isAccepted = (await send(scene)) !== undefined
  if (isAccepted) toast('执行成功', { duration: BRIEFLY.duration, icon: 'success' })
  return isAccepted
}
