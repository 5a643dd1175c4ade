import { frontRoute, openPage } from '@/platform/pageStack'
import { system } from '@/platform/system'
import type { Id, Room } from '@/types/records'
import { ask, NO_REPLY } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { checkAdmin } from '@/utils/rights'
import { session } from '@/utils/session'
import { asText, sameValue } from '@/utils/values'
import { AUTOMATION, autoSceneStore, newDraft, SCENE, type SceneDraft } from './autoSceneStore'
import { parseSceneDetailData } from './loadScene'
import type { SceneKind } from './sceneRows'

export type EditorRequest =
  | { create: SceneKind }
  | {
      edit: Id
      asCopy?: boolean
      /** The text of a mask shown while the record is fetched. */
      loading?: string
      /** The rooms that the caller knows: a detail may come without its room's name. */
      rooms?: readonly Pick<Room, 'room_id' | 'room_name'>[]
    }

let newest = 0
/** The store is filled, and the editor's page is on its way. */
let isOpening = false

function editorRoute({ types }: SceneDraft) {
  if (system.isPad) return '/pages/scene/pad_SceneEditor'
  return session.isKnx && types === AUTOMATION ? '/pages/scene/KNX_TimerTaskPage' : '/pages/scene/sceneEditor'
}

async function draftFor(request: EditorRequest, isNewest: () => boolean) {
  if ('create' in request) {
    const isScene = request.create === 'scene'
    return { ...newDraft(), types: isScene ? SCENE : AUTOMATION, is_condition: isScene ? 1 : 0 }
  }
  const { edit, asCopy, loading, rooms = [] } = request
  const unanswered = () => (isNewest() ? NO_REPLY : '')
  const detail = await ask(cloudApi.getSceneDetail, { groups_func_id: edit }, { loading, unanswered })
  if (!detail) return undefined
  const draft = parseSceneDetailData(detail, { asCopy })
  draft.room_name ||= asText(rooms.find(({ room_id }) => sameValue(room_id, draft.room_id))?.room_name)
  return draft
}

/**
 * Fills the store with a new, an existing or a copied record and opens the editor that fits it.
 * A record that comes late opens nothing: after a newer request, when another page is in front, or `isWanted` says so.
 */
export async function openSceneEditor(request: EditorRequest, isWanted = () => true) {
  if (!checkAdmin() || isOpening) return
  const own = ++newest
  const isNewest = () => own === newest
  const askedFrom = frontRoute()
  const draft = await draftFor(request, isNewest)
  if (!draft || !isNewest() || frontRoute() !== askedFrom || !isWanted()) return
  autoSceneStore.initAllData()
  Object.assign(autoSceneStore, draft)
  isOpening = true
  await openPage(editorRoute(draft), {}, { animation: 'slide-in-bottom' })
  isOpening = false
}
