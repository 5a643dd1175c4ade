import type { SceneFuncItem, TimerCondition } from '@/types/scenes'
import { namesRecord } from '@/utils/ids'
import { isScalar, sameValue } from '@/utils/values'
import { daysOf } from '@/utils/weekdays'
import { SCENE, type SceneDraft } from './autoSceneStore'
import { delayUnitsOf, delayWheels, wheelsToUnits } from './delays'
import { isItem, isTimerEntry, type ExecuteEntry } from './entries'
import { encodedValue } from './infraredValues'
import { dated } from './timers'

export const isNew = (draft: SceneDraft) => sameValue(draft.groups_func_id, 0)

/** A copy is created too, under the ids of its source; the server gives it its own. */
export const savesAsNew = (draft: SceneDraft) => isNew(draft) || (draft.types === SCENE && draft.isCopy === 2)

function actionsToSend(entries: ExecuteEntry[]) {
  const actions: SceneFuncItem[] = []
  let pause = 0
  for (const entry of entries) {
    if (isItem(entry)) {
      const timer = pause + delayUnitsOf(entry.timer)
      actions.push({ ...entry, sort: actions.length, timer, value: encodedValue(entry) })
      pause = 0
    } else {
      pause += wheelsToUnits(delayWheels(entry))
    }
  }
  return actions
}

/** A timer that was set here is dated when it is saved: its time may have passed since. */
const timersToSend = ({ conditions, timer: loaded }: SceneDraft): TimerCondition[] =>
  conditions.filter(isTimerEntry).map((timer) => (loaded.includes(timer) ? timer : dated(timer)))

/** The body of a creation or an update. The draft stays as it is, so a failed save can be repeated. */
export function sceneSaveBody(draft: SceneDraft, name: string, timer = timersToSend(draft)) {
  const execute = actionsToSend(draft.executes)
  const address = isNew(draft) ? execute.find((item) => namesRecord(item.gateway_id)) : draft
  return {
    gateway_id: address?.gateway_id,
    groups_func_id: draft.groups_func_id,
    groups_func_name: name,
    info: { ...draft.info, logic: draft.logic, timer, timerange: draft.timerange },
    ref_num: address?.ref_num,
    room_id: draft.room_id,
    room_name: draft.room_name,
    types: draft.types,
    value: draft.value,
    condition: draft.conditions.filter(isItem).map((item, sort) => ({ ...item, sort })),
    execute,
  }
}

type SaveBody = ReturnType<typeof sceneSaveBody>

/** What two phones can change side by side. */
const PARTS: (keyof SaveBody)[][] = [
  ['groups_func_name'],
  ['room_id', 'room_name'],
  ['gateway_id', 'ref_num', 'value'],
  ['condition', 'info'],
  ['execute'],
]

/** What an editor writes anew by itself: a song joins its range, and a room gets the name that it has now. */
const REFRESHED = ['value_range', 'room_name']

/** Each part as a text, to compare. An id may have come once as a number and once as its text. */
export const partsOf = (body: SaveBody) =>
  PARTS.map((keys) =>
    JSON.stringify(
      keys.map((key) => ({ [key]: body[key] })),
      (key, value: unknown) =>
        REFRESHED.includes(key) ? undefined : isScalar(value) ? String(value) : value,
    ),
  )

/** The parts that were never changed here go back as another phone may have left them. */
export function withOthersWork(body: SaveBody, changed: ReadonlySet<number>, newest: SaveBody): SaveBody {
  const untouched = PARTS.filter((_, index) => !changed.has(index)).flat()
  return { ...body, ...Object.fromEntries(untouched.map((key) => [key, newest[key]])) }
}

/** A KNX timer task has one timer of its own, which is always weekly; any others go back as they came. */
export const taskTimers = ({ timer: [own, ...others] }: SceneDraft): TimerCondition[] =>
  own ? [{ ...own, timerType: undefined, date: '', weekly: daysOf(own.weekly) }, ...others] : []
