import type { SceneFuncItem, TimerCondition } from '@/types/scenes'
import { namesRecord } from '@/utils/ids'
import { asText, isScalar, sameValue } from '@/utils/values'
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

export type SaveBody = ReturnType<typeof sceneSaveBody>
export type ScenePart = (body: SaveBody) => Partial<Omit<SaveBody, 'info'>> & { info?: object }

/** What two phones can change side by side. Timers go with the logic, since no two of them can hold at once. */
const PARTS: ScenePart[] = [
  ({ groups_func_name }) => ({ groups_func_name }),
  ({ room_id, room_name }) => ({ room_id, room_name }),
  ({ gateway_id, ref_num, value }) => ({ gateway_id, ref_num, value }),
  ({ info: { logic, timer } }) => ({ info: { logic, timer } }),
  ({ info: { timerange } }) => ({ info: { timerange } }),
  ({ condition }) => ({ condition }),
  ({ execute }) => ({ execute }),
]

/** What an editor writes anew by itself: the songs of a range, a room's name as it is now, and an item's place. */
const REFRESHED = ['value_range', 'room_name', 'sort']

/** Whether nobody has changed anything. An id may have come once as a number and once as its text. */
function isSame(one: unknown, other: unknown) {
  const [text, otherText] = [one, other].map((part) =>
    JSON.stringify(part, (key, value: unknown) =>
      REFRESHED.includes(key) ? undefined : isScalar(value) ? String(value) : value,
    ),
  )
  return text === otherText
}

export const changedParts = (body: SaveBody, before: SaveBody) =>
  PARTS.filter((part) => !isSame(part(body), part(before)))

/** A list that was changed here, with what another phone has added, changed and removed since it was `before`. */
function joined(own: SceneFuncItem[], before: SceneFuncItem[], now: SceneFuncItem[]) {
  const twin = ({ id }: SceneFuncItem, list: SceneFuncItem[]) =>
    namesRecord(id) ? list.find((item) => sameValue(item.id, id)) : undefined
  const isAnother = (item: SceneFuncItem) => {
    const { equipment_id, num } = twin(item, before) ?? item
    return asText(item.equipment_id) !== asText(equipment_id) || asText(item.num) !== asText(num)
  }
  // A server that numbers its items anew at every save leaves nothing to compare.
  const isNumberedAnew = before.length > 0 && !now.some((item) => twin(item, before))
  if (isSame(now, before) || isNumberedAnew || now.some(isAnother)) return own
  const kept = own.flatMap((item) => (isSame(item, twin(item, before)) ? (twin(item, now) ?? []) : item))
  const added = now.filter((item) => !twin(item, before))
  return [...kept, ...added].map((item, sort) => ({ ...item, sort }))
}

/**
 * The parts that were never changed here go back as another phone may have left them. With `before`, lists that both
 * have changed are joined item by item.
 */
export function withOthersWork(
  own: SaveBody,
  changed: ReadonlySet<ScenePart>,
  newest: SaveBody,
  before?: SaveBody,
): SaveBody {
  const lists = before && {
    condition: joined(own.condition, before.condition, newest.condition),
    execute: joined(own.execute, before.execute, newest.execute),
  }
  const parts = PARTS.map((part) => part(changed.has(part) ? { ...own, ...lists } : newest))
  const info = Object.assign({}, newest.info, ...parts.map((part) => part.info)) as SaveBody['info']
  return Object.assign({}, own, ...parts, { info }) as SaveBody
}

/** A KNX timer task has one timer of its own, which is always weekly; any others go back as they came. */
export const taskTimers = ({ timer: [own, ...others] }: SceneDraft): TimerCondition[] =>
  own ? [{ ...own, timerType: undefined, date: '', weekly: daysOf(own.weekly) }, ...others] : []
