import { shallowRef } from 'vue'
import { createQueue } from '@/platform/queue'
import type { Id } from '@/types/records'
import type { FavouriteScene } from '@/types/scenes'
import { ask, askList, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { asId } from '@/utils/ids'
import { checkOnline } from '@/utils/rights'
import { session } from '@/utils/session'
import { sameValue } from '@/utils/values'

const SCENES = 2

// Adding a favourite replaces the whole list, to which another phone may have added one. So the list is read
// before each change, and one change waits for the other, also when the scene tab was opened anew in between.
const inTurn = createQueue()

/** The stars on the scene cards: the user's favourites as the server last accepted them. */
export function useSceneStars() {
  const stars = shallowRef<(Pick<FavouriteScene, 'info_id'> & Partial<FavouriteScene>)[]>()
  const isSameSignIn = session.watchSignIn()

  const starOf = (sceneId: Id) => stars.value?.find((star) => sameValue(star.info_id, sceneId))
  const isFavor = (sceneId: Id) => !!starOf(sceneId)

  function forget(sceneId: Id) {
    stars.value = stars.value?.filter((star) => !sameValue(star.info_id, sceneId))
  }

  async function read(asking?: AskOptions) {
    const list = await askList(cloudApi.getUsedSceneData, {}, asking)
    if (list) stars.value = list.filter((star) => asId(star.info_id) !== undefined)
    return list !== undefined && isSameSignIn()
  }

  async function add(sceneId: Id) {
    if (!(await read()) || isFavor(sceneId)) return
    const before = stars.value ?? []
    const info_id = [...before.map((star) => star.info_id), sceneId]
    if (!(await ask(cloudApi.addCommonlyUsed, { info_id, types: SCENES }))) return
    stars.value = [...before, { info_id: sceneId }]
    await read()
  }

  async function remove(sceneId: Id) {
    if (!(await read())) return
    const user_often_id = starOf(sceneId)?.user_often_id
    if (user_often_id === undefined) return
    if (await ask(cloudApi.deleteUsedOtherData, { user_often_id })) forget(sceneId)
  }

  function toggle(sceneId: Id) {
    if (!checkOnline()) return
    const change = isFavor(sceneId) ? remove : add
    void inTurn(() => change(sceneId))
  }

  return {
    isFavor,
    toggle,
    forget,
    load: (asking?: AskOptions) => session.user.online && inTurn(() => read(asking)),
  }
}
