import { frontRoute, openPage } from '@/platform/pageStack'
import { system } from '@/platform/system'
import type { Id } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { checkAdmin } from '@/utils/rights'
import { session } from '@/utils/session'
import { AUTOMATION, autoSceneStore, newDraft, SCENE, type SceneDraft } from './autoSceneStore'
import { parseSceneDetailData } from './loadScene'
import type { SceneKind } from './sceneRows'

export type EditorRequest =
  | { create: SceneKind }
  /** `loading` is the text of a mask shown while the record is fetched. */
  | { edit: Id; asCopy?: boolean; loading?: string }

let isOpening = false

function editorRoute({ types }: SceneDraft) {
  if (system.isPad) return '/pages/scene/pad_SceneEditor'
  return session.isKnx && types === AUTOMATION ? '/pages/scene/KNX_TimerTaskPage' : '/pages/scene/sceneEditor'
}

async function draftFor(request: EditorRequest) {
  if ('create' in request) {
    const isScene = request.create === 'scene'
    return { ...newDraft(), types: isScene ? SCENE : AUTOMATION, is_condition: isScene ? 1 : 0 }
  }
  const { edit, asCopy, loading } = request
  const detail = await ask(cloudApi.getSceneDetail, { groups_func_id: edit }, { loading })
  return detail && parseSceneDetailData(detail, { asCopy })
}

/**
 * Fills the store with a new, an existing or a copied record and opens the editor that fits it.
 * A record that comes late opens nothing: when another page is in front, or `isWanted` says so.
 */
export async function openSceneEditor(request: EditorRequest, isWanted = () => true) {
  if (!checkAdmin() || isOpening) return
  isOpening = true
  try {
    const askedFrom = frontRoute()
    const draft = await draftFor(request)
    if (!draft || frontRoute() !== askedFrom || !isWanted()) return
    autoSceneStore.initAllData()
    Object.assign(autoSceneStore, draft)
    await openPage(editorRoute(draft), {}, { animation: 'slide-in-bottom' })
  } finally {
    isOpening = false
  }
}
