import { ref } from 'vue'
import { toast } from '@/platform/feedback'
import { autoSceneStore } from '@/utils/scenes/autoSceneStore'
import { phoneTiles } from '@/utils/scenes/entryKinds'
import { rangeKind } from '@/utils/scenes/itemValues'
import { isNew, taskTimers } from '@/utils/scenes/saveScene'
import { daysOf } from '@/utils/scenes/weekdays'
import { useEditedRecord } from './useEditedRecord'
import { useEditorRooms } from './useEditorRooms'
import { usePhoneEntryEditing } from './usePhoneEntryEditing'
import { useSceneEntries } from './useSceneEntries'
import { useSceneSaving } from './useSceneSaving'

/** The KNX timer task that the scene store holds. */
export function useTimerTask() {
  const [timer] = autoSceneStore.timer
  const time = ref(timer?.time ?? '')
  const days = ref(daysOf(timer?.weekly ?? []))

  const record = useEditedRecord()
  const place = useEditorRooms(record, { floors: 'always' })
  const entries = useSceneEntries({ keepsStaleOptions: true })
  const editing = usePhoneEntryEditing(rangeKind)

  function lack() {
    if (time.value === '') return '请先选择时间!'
    return days.value.length === 0 ? '请先选择重复!' : undefined
  }

  const timers = () => taskTimers(autoSceneStore, time.value, days.value)
  const { save } = useSceneSaving(record, { schedule: { lack, timers } })

  function addScene() {
    if (entries.actions.value.length > 0) toast('定时任务中只允许编辑单个场景！')
    else editing.pick(phoneTiles.scene.picks)
  }

  const title = isNew(autoSceneStore) ? '创建定时任务' : '编辑定时任务'
  return { title, record, place, entries, editing, time, days, addScene, save }
}
