import { toast } from '@/platform/feedback'
import { storage } from '@/platform/storage'
import type { GroupsFunc } from '@/types/scenes'
import { ask, type AskOptions } from './ask'
import { cloudApi } from './cloudApi'
import { idAsNumber } from './ids'
import { session } from './session'
import { asText, asWholeNumber } from './values'

const LAST_RUN = 'controlSceneID'
export const SUCCESS_SHOWN_MS = 1500

/** A favourite has no `num`, and needs none: only the cloud knows favourites. */
type RunnableScene = Pick<GroupsFunc, 'groups_func_id' | 'gateway_id' | 'ref_num' | 'value' | 'types'> &
  Partial<Pick<GroupsFunc, 'num'>>

const whole = (value: unknown) => asWholeNumber(value) ?? 0
const numbered = (id: unknown) => idAsNumber(id) ?? 0

/** Whether this is the scene that was run last, from whichever screen. Reactive. */
export const wasRunLast = (sceneId: unknown) => storage.get(LAST_RUN) === numbered(sceneId)

function send(
  { groups_func_id, gateway_id, ref_num, value, types, num }: RunnableScene,
  options: AskOptions,
) {
  const scene = { groups_func_id: numbered(groups_func_id), types: whole(types) }
  if (!session.user.online)
    return ask(cloudApi.controlOfflineScene, { ...scene, num: asText(num), value }, options)
  if (!session.isKnx) return ask(cloudApi.controlScene, { groups_func_id, gateway_id, ref_num }, options)
  const onTheBus = { gateway_id: numbered(gateway_id), ref_num: asText(ref_num), value: whole(value) }
  return ask(cloudApi.controlFixedScene, { ...scene, ...onTheBus }, options)
}

/**
 * Marks a scene as the last one run, runs it by cloud or gateway and tells the user how that went. Without `mask`,
 * taps go on meanwhile.
 */
export async function runScene(scene: RunnableScene, failureShownMs = 1500, mask = true) {
  storage.set(LAST_RUN, numbered(scene.groups_func_id))
  if (!(await send(scene, { toast: { duration: failureShownMs, mask } }))) return false
  toast('执行成功', { duration: SUCCESS_SHOWN_MS, mask, image: '/static/sceneImgs/alert-success.png' })
  return true
}
