import { shallowRef } from 'vue'
import { createQueue } from '@/platform/queue'
import type { Id } from '@/types/records'
import type { FavouriteScene } from '@/types/scenes'
import { ask, askList } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { asId } from '@/utils/ids'
import { checkOnline } from '@/utils/rights'
import { session } from '@/utils/session'
import { sameValue } from '@/utils/values'

const SCENES = 2

/** A new favourite has no id of its own until the list has been read again. */
type Star = Pick<FavouriteScene, 'info_id'> & Partial<Pick<FavouriteScene, 'user_often_id'>>

// Adding a favourite replaces the whole list, so every request is built on the outcome of the one
// before it, even when the scene tab was left and opened again in between.
const inTurn = createQueue()

/** The stars on the scene cards: the user's favourites as the server last accepted them. */
export function useSceneStars() {
  const stars = shallowRef<Star[]>()
  const isSameSignIn = session.watchSignIn()

  const starOf = (sceneId: Id) => stars.value?.find((star) => sameValue(star.info_id, sceneId))
  const isFavor = (sceneId: Id) => !!starOf(sceneId)

  function forget(sceneId: Id) {
    stars.value = stars.value?.filter((star) => !sameValue(star.info_id, sceneId))
  }

  async function read() {
    const list = await askList(cloudApi.getUsedSceneData, {})
    if (list) stars.value = list.filter((star) => asId(star.info_id) !== undefined)
  }

  async function add(sceneId: Id) {
    if (!stars.value) await read()
    if (!stars.value || isFavor(sceneId) || !isSameSignIn()) return
    const info_id = [...stars.value.map((star) => star.info_id), sceneId]
    if (!(await ask(cloudApi.addCommonlyUsed, { info_id, types: SCENES }))) return
    stars.value = [...stars.value, { info_id: sceneId }]
    await read()
  }

  async function remove(sceneId: Id) {
    if (isFavor(sceneId) && starOf(sceneId)?.user_often_id === undefined) await read()
    const user_often_id = starOf(sceneId)?.user_often_id
    if (user_often_id === undefined || !isSameSignIn()) return
    if (await ask(cloudApi.deleteUsedOtherData, { user_often_id })) forget(sceneId)
  }

  function toggle(sceneId: Id) {
    if (!checkOnline()) return
    const change = isFavor(sceneId) ? remove : add
    void inTurn(() => change(sceneId))
  }

  return { isFavor, toggle, forget, load: () => session.user.online && inTurn(read) }
}
