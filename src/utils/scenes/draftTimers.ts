import { autoSceneStore } from './autoSceneStore'
import { isItem, type TimerEntry } from './entries'

/** Puts an edited timer in the place of the condition it was made from. */
export function replaceTimer(old: TimerEntry | undefined, edited: TimerEntry) {
  autoSceneStore.conditions = autoSceneStore.conditions.map((entry) => (entry === old ? edited : entry))
}

/** Appends a pause to the actions, unless they end with one. */
export function appendPause([hour = '00', minutes = '00', second = '00']: string[]) {
  const [last] = autoSceneStore.executes.slice(-1)
  if (last && !isItem(last)) return false
  autoSceneStore.executes.push({ timerType: '延时', hour, minutes, second })
  return true
}
