/*
 * Keeps the favourite scenes of accounts in one list per home, told apart by user_id. The
 * operations go through ownFavourites, so a caller reads and changes no one else's entries. An
 * entry holds just the scene's id, and the name, room and value are read from the scene when asked
 * for.
 */
import { defineOperations, MALFORMED, refuse, removeWhere, type Call } from '../kit'
import { sceneOf, scenesOf } from './scenes'

const ownFavourites = ({ homeIfAny, account }: Call) =>
  homeIfAny?.favourites.filter(({ user_id }) => user_id === account.user_id) ?? []

export default defineOperations({
  getUsedSceneData(_, call) {
    const list = ownFavourites(call).flatMap(({ user_often_id, info_id }) => {
      const scene = scenesOf(call).find(({ groups_func_id }) => groups_func_id === info_id)
      // An empty array makes flatMap leave the entry out of the answer. The favourite itself stays
      // stored.
      if (!scene) return []
      const { groups_func_name, gateway_id, ref_num, room_id, room_name, types, value } = scene
      return {
        user_often_id,
        info_id,
        groups_func_name,
        gateway_id,
        ref_num,
        room_id,
        room_name,
        types,
        value,
      }
    })
    return { list }
  },

  /** The list sent replaces the caller's favourites; those that stay keep their ids. */
  addCommonlyUsed(fields, call) {
    if (fields.types !== 2) refuse('参数错误: types 应为 2', MALFORMED)
    const { world, home, account } = call
    const before = ownFavourites(call)
    // Duplicates fall away, so [5, 5, 7] gives two entries. Scenes are looked up before the old
    // list is touched.
    const after = [...new Set(fields.info_id)].map((id) => {
      const info_id = sceneOf(call, id).groups_func_id
      const kept = before.find((favourite) => favourite.info_id === info_id)
      return kept ?? { user_often_id: world.nextId(), user_id: account.user_id, info_id }
    })
    // Kept entries are removed as well and pushed again, which puts the caller's favourites in the
    // order of the request.
    removeWhere(home.favourites, (favourite) => before.includes(favourite))
    home.favourites.push(...after)
  },

  deleteUsedOtherData({ user_often_id }, call) {
    const gone = ownFavourites(call).find((favourite) => favourite.user_often_id === user_often_id)
    if (!gone) refuse('常用场景不存在')
    removeWhere(call.home.favourites, (favourite) => favourite === gone)
  },
})
