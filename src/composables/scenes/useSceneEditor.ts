import { AUTOMATION, autoSceneStore } from '@/utils/scenes/autoSceneStore'
import { isNew } from '@/utils/scenes/saveScene'
import { useEditedRecord } from './useEditedRecord'
import { useEditorRooms, type EditorRoomsOptions } from './useEditorRooms'
import { useSceneEntries } from './useSceneEntries'
import { useSceneSaving, type SavingOptions } from './useSceneSaving'

interface Options extends SavingOptions {
  rooms: EditorRoomsOptions
}

/** The record in the scene store, as the editors of phone, pad and KNX timer task all see it. */
export function useSceneEditor(options: Options) {
  const record = useEditedRecord()
  // This settles the record. What differs when it is saved was changed by the user.
  const entries = useSceneEntries(options)
  const { save, remove } = useSceneSaving(record, options)
  return {
    isAutomation: autoSceneStore.types === AUTOMATION,
    isNew: isNew(autoSceneStore),
    name: record.name,
    place: useEditorRooms(record, options.rooms),
    entries,
    save,
    remove,
    leave: record.leave,
  }
}

export type SceneEditor = ReturnType<typeof useSceneEditor>
