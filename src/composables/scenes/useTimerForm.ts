import { ref } from 'vue'
import { toast } from '@/platform/feedback'
import type { TimerCondition } from '@/types/scenes'
import { autoSceneStore } from '@/utils/scenes/autoSceneStore'
import { isTimerEntry } from '@/utils/scenes/entries'
import { makeTimer, timeOnWheels, timerWheels } from '@/utils/scenes/timers'
import { daysOf } from '@/utils/weekdays'

interface Options {
  /** An existing timer goes back to the host; a new one is added to the record's conditions. */
  isAgain?: boolean
  /** The timers of a KNX home are weekly. */
  needsDays?: boolean
}

/** The time and the days of a timer condition while they are chosen. */
export function useTimerForm(given: Partial<TimerCondition> = {}, { isAgain, needsDays }: Options = {}) {
  const start = timerWheels(given.time)
  const wheels = ref([...start])
  const startDays = daysOf(given.weekly ?? [])
  const days = ref([...startDays])

  function refusal() {
    if (needsDays) return days.value.length === 0 ? '请先设置执行次数!' : undefined
    const { logic, conditions } = autoSceneStore
    return !isAgain && logic === 'and' && conditions.some(isTimerEntry) ? '不能添加多个定时条件!' : undefined
  }

  /** The timer as chosen, or nothing when it is refused. */
  function save() {
    const complaint = refusal()
    if (complaint) return void toast(complaint)
    // The wheels know a timer task's "00:30" only as "24:30"; unturned, they leave it as it is.
    const isTurned = wheels.value.join() !== start.join()
    const time = given.time && !isTurned ? given.time : timeOnWheels(wheels.value)
    // A one-off timer that was only looked at keeps its date, but one that has run is set anew.
    const isUntouched = time === given.time && days.value.join() === startDays.join()
    const timer = { ...given, ...makeTimer(time, days.value, isUntouched ? given.date : '') }
    if (!isAgain) autoSceneStore.conditions.push(timer)
    return timer
  }

  return { wheels, days, save }
}
