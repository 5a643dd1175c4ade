/*
 * Turns a fetched scene or automation detail, whose shape is unchecked, into the draft that
 * openSceneEditor assigns to the store. Small readers coerce the timers, the period and the items,
 * spreading the raw record first so that the typed fields win over it. Actions also have their
 * values decoded for editing. Only an automation offers "同步" in its ranges and lists its timers
 * among the conditions.
 */
import type { SceneFuncItem, TimeRange } from '@/types/scenes'
import { rangeOf } from '@/utils/deviceFunctions'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { asId } from '@/utils/ids'
import { asList, asNumber, asRecord, asRecords, asText, isRecord } from '@/utils/values'
import { AUTOMATION, newDraft, SCENE, type SceneDraft } from './autoSceneStore'
import type { TimerEntry } from './entries'
import { decodedValue } from './infraredValues'
import { isKeyWithChoice, isSyncEntry, syncEntry } from './itemValues'
import { wholeWeek } from './periods'

// Fields that the app does not know are kept, so that they go back to the server as they came.

const readDays = (weekly: unknown) => asList(weekly).flatMap((day) => asNumber(day) ?? [])

const readTimer = (timer: Record<string, unknown>): TimerEntry => ({
  ...timer,
  timerType: '定时',
  time: asText(timer.time),
  weekly: readDays(timer.weekly),
  date: asText(timer.date),
})

/**
 * A missing or empty period means no restriction, so it becomes the whole week.
 */
const readPeriod = (period: unknown): TimeRange =>
  isRecord(period) && Object.keys(period).length > 0
    ? { ...period, time: asList(period.time).map(asText), weekly: readDays(period.weekly) }
    : wholeWeek()

const readItem = (item: Record<string, unknown>) =>
  ({ ...item, act_name: asText(item.act_name), value: asText(item.value) }) as SceneFuncItem

/**
 * The range leaves here as text, whichever form it came in; a missing one becomes the empty
 * string. With canSync, a range of 开 and 关 becomes the text of three entries, "同步" last.
 */
function withRangeAsText(item: SceneFuncItem, canSync: boolean): SceneFuncItem {
  const range = rangeOf(item)
  if (canSync && !range.some(isSyncEntry))
    return { ...item, value_range: JSON.stringify([...range, syncEntry()]) }
  if (typeof item.value_range === 'string') return item
  return { ...item, value_range: item.value_range == null ? '' : JSON.stringify(item.value_range) }
}

const canFollowTrigger = (item: SceneFuncItem) =>
  deviceTypeCatalog.passThroughDeviceType(item.category_id) || isKeyWithChoice(item)

function loadAction(item: SceneFuncItem, inAutomation: boolean) {
  // Infrared appliances are excluded even when their function is a switch with several options.
  const canSync =
    inAutomation && !deviceTypeCatalog.filterInfraredType(item.category_id) && canFollowTrigger(item)
  return { ...withRangeAsText(item, canSync), value: decodedValue(item) }
}

/** A fetched detail as the editors hold it. A detail without any field gives a new record. */
export function parseSceneDetailData(content: unknown, { asCopy = false } = {}): SceneDraft {
  const detail = asRecord(content)
  if (Object.keys(detail).length === 0) return newDraft()
  const info = asRecord(detail.info)
  const types = asNumber(detail.types) ?? SCENE
  const isAutomation = types === AUTOMATION
  const timer = asRecords(info.timer).map(readTimer)
  const conditions = asRecords(detail.condition).map(readItem)
  // Timers lead the conditions in reverse order; reversing a copy keeps the order of the draft's
  // own timer list. A copied automation still gets isCopy 1, since only scenes are marked with 2.
  return {
    is_condition: 1,
    gateway_id: asId(detail.gateway_id) ?? 0,
    groups_func_id: asId(detail.groups_func_id) ?? 0,
    groups_func_name: asText(detail.groups_func_name),
    info,
    logic: info.logic === 'and' ? 'and' : 'or',
    timer,
    timerange: readPeriod(info.timerange),
    ref_num: asText(detail.ref_num),
    room_id: asId(detail.room_id) ?? 0,
    room_name: asText(detail.room_name),
    types,
    value: asNumber(detail.value) ?? 1,
    isCopy: asCopy && !isAutomation ? 2 : 1,
    conditions: isAutomation
      ? [...[...timer].reverse(), ...conditions.map((item) => withRangeAsText(item, canFollowTrigger(item)))]
      : conditions,
    executes: asRecords(detail.execute).map((item) => loadAction(readItem(item), isAutomation)),
  }
}
