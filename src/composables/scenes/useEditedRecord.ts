import { onScopeDispose, ref } from 'vue'
import { failureText } from '@/platform/http'
import { usePage } from '@/platform/pageStack'
import { system } from '@/platform/system'
import { appEvents } from '@/utils/appEvents'
import { autoSceneStore } from '@/utils/scenes/autoSceneStore'

/** Ties the record in the store to the editor's page: leaving it, in whatever way, drops the record. */
export function useEditedRecord() {
  const { generation, isCopy, groups_func_name } = autoSceneStore
  const name = ref(isCopy > 1 ? `复制的${groups_func_name}` : groups_func_name)

  /** False once the editor was left. While its page slides out, the next record may be in the store already. */
  const isHeld = () => autoSceneStore.generation === generation
  const refreshLists = () => appEvents.emit(system.isPad ? 'updateScene' : 'refreshScene')

  // Where no reply comes, the pad's editor tells the reason.
  const unanswered = system.isPad ? failureText : undefined

  onScopeDispose(() => {
    if (isHeld()) autoSceneStore.initAllData()
    refreshLists()
  })

  return { name, isHeld, refreshLists, unanswered, leave: usePage().close }
}

export type EditedRecord = ReturnType<typeof useEditedRecord>
