/*
 * Edits the timer task in the scene store through writable `time` and `days`, which read and
 * replace the store's first timer. The scene editor does the rest, with `lack` and `taskTimers` as
 * its schedule.
 */
import { computed } from 'vue'
import { toast } from '@/platform/feedback'
import type { TimerCondition } from '@/types/scenes'
import { autoSceneStore, type SceneDraft } from '@/utils/scenes/autoSceneStore'
import { phoneTiles } from '@/utils/scenes/entryKinds'
import { rangeKind } from '@/utils/scenes/itemValues'
import { taskTimers } from '@/utils/scenes/saveScene'
import { daysOf } from '@/utils/weekdays'
import { usePhoneEntryEditing } from './usePhoneEntryEditing'
import { useSceneEditor } from './useSceneEditor'

/**
 * The time is checked before the days, so a task without either asks for the time first.
 */
function lack({ timer: [own] }: SceneDraft) {
  if (!own?.time) return '请先选择时间!'
  return daysOf(own.weekly).length === 0 ? '请先选择重复!' : undefined
}

/** The KNX timer task that the scene store holds. */
export function useTimerTask() {
  const own = computed(() => autoSceneStore.timer[0] ?? { time: '', weekly: [], date: '' })
  // Only the first timer changes and later ones are kept. On an empty list, setting "08:00"
  // creates a timer with that time and no days.
  const setOwn = (fields: Partial<TimerCondition>) =>
    (autoSceneStore.timer = [{ ...own.value, ...fields }, ...autoSceneStore.timer.slice(1)])
  const time = computed({ get: () => own.value.time, set: (time) => setOwn({ time }) })
  const days = computed({ get: () => daysOf(own.value.weekly), set: (weekly) => setOwn({ weekly }) })

  const editor = useSceneEditor({
    rooms: { floors: 'always' },
    keepsStaleOptions: true,
    schedule: { lack, timers: taskTimers },
  })
  const editing = usePhoneEntryEditing(rangeKind)

  function addScene() {
    // A task holds one action, so another is refused while `executes` has an entry.
    if (autoSceneStore.executes.length > 0) toast('定时任务中只允许编辑单个场景！')
    else editing.add(phoneTiles.scene, true)
  }

  return { ...editor, editing, time, days, addScene }
}
