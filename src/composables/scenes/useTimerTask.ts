import { ref } from 'vue'
import { toast } from '@/platform/feedback'
import { autoSceneStore } from '@/utils/scenes/autoSceneStore'
import { phoneTiles } from '@/utils/scenes/entryKinds'
import { rangeKind } from '@/utils/scenes/itemValues'
import { taskTimers } from '@/utils/scenes/saveScene'
import { daysOf } from '@/utils/weekdays'
import { usePhoneEntryEditing } from './usePhoneEntryEditing'
import { useSceneEditor } from './useSceneEditor'

/** The KNX timer task that the scene store holds. */
export function useTimerTask() {
  const [timer] = autoSceneStore.timer
  const time = ref(timer?.time ?? '')
  const days = ref(daysOf(timer?.weekly ?? []))

  function lack() {
    if (time.value === '') return '请先选择时间!'
    return days.value.length === 0 ? '请先选择重复!' : undefined
  }

  const timers = () => taskTimers(autoSceneStore, time.value, days.value)
  const editor = useSceneEditor({
    rooms: { floors: 'always' },
    keepsStaleOptions: true,
    schedule: { lack, timers },
  })
  const editing = usePhoneEntryEditing(rangeKind)

  function addScene() {
    if (autoSceneStore.executes.length > 0) toast('定时任务中只允许编辑单个场景！')
    else editing.add(phoneTiles.scene, true)
  }

  return { ...editor, editing, time, days, addScene }
}
