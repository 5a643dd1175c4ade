import { computed, watch, watchEffect, type Ref } from 'vue'
import type { SceneFuncItem } from '@/types/scenes'
import { askDevices } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { namesRecord } from '@/utils/ids'
import { autoSceneStore } from '@/utils/scenes/autoSceneStore'
import { isItem, isOnlyTimed, type ConditionEntry, type ExecuteEntry } from '@/utils/scenes/entries'
import {
  currentValue,
  listSong,
  moveEntry,
  settleItems,
  valueWithoutSync,
  withValue,
  type SettlingOptions,
} from '@/utils/scenes/itemEdits'
import { SYNC } from '@/utils/scenes/itemValues'
import { asWholeNumber, clamp } from '@/utils/values'

/**
 * Once only a clock is left to start an automation, a new action on "同步" would do nothing. It takes its first value,
 * and follows again with the next trigger.
 */
function keepNewActionsWorking(actions: Ref<SceneFuncItem[]>) {
  let changed: { action: SceneFuncItem; value: string }[] = []
  watch(
    () => isOnlyTimed(autoSceneStore.conditions),
    (isTimed) => {
      for (const { action, value } of changed)
        if (action.gle === '=' && action.value === value) Object.assign(action, withValue(SYNC, SYNC))
      const followers = actions.value.filter(({ id, gle }) => isTimed && !namesRecord(id) && gle === SYNC)
      changed = followers.flatMap((action) => {
        const value = valueWithoutSync(action)
        if (value === undefined) return []
        Object.assign(action, withValue('=', value))
        return { action, value: action.value }
      })
    },
  )
}

/** The conditions and actions of the edited record. Each method takes its entry, never a place in the list. */
export function useSceneEntries(options: SettlingOptions = {}) {
  const conditions = computed(() => autoSceneStore.conditions)
  const actions = computed(() => autoSceneStore.executes.filter(isItem))

  watchEffect(() => settleItems(autoSceneStore, options))
  keepNewActionsWorking(actions)

  // New items all have the id 0, so a row is known by its entry.
  const keys = new WeakMap<object, number>()
  let lastKey = 0
  function keyOf(entry: object) {
    const key = keys.get(entry) ?? ++lastKey
    keys.set(entry, key)
    return key
  }

  function remove(entry: ConditionEntry | ExecuteEntry) {
    autoSceneStore.conditions = autoSceneStore.conditions.filter((other) => other !== entry)
    autoSceneStore.executes = autoSceneStore.executes.filter((other) => other !== entry)
  }

  /** `index` counts the rows shown; a pause between the actions has none. */
  function moveAction(action: SceneFuncItem | undefined, index: number) {
    const { executes } = autoSceneStore
    const target = actions.value[clamp(index, 0, actions.value.length - 1)]
    if (action && target && executes.includes(action))
      moveEntry(executes, executes.indexOf(action), executes.indexOf(target))
  }

  /** Moves an action to the place that was typed, counted from 1. */
  function orderAction(action: SceneFuncItem, typed: string) {
    const place = asWholeNumber(typed)
    if (place !== undefined) moveAction(action, place - 1)
  }

  /** Gives every action the value that its device has right now, unless the user has set it meanwhile. */
  async function takeCurrentValues() {
    const asked = actions.value.map((action) => ({ action, before: action.value }))
    if (asked.length === 0) return
    const str = [...new Set(asked.map(({ action }) => action.equipment_id))].join(',')
    const devices = (await askDevices(cloudApi.getSomeDeviceState, { str })) ?? []
    for (const { action, before } of asked) {
      const value = currentValue(action, devices)
      if (value === undefined || action.value !== before) continue
      action.value = value
      listSong(action)
    }
  }

  return { conditions, actions, keyOf, remove, moveAction, orderAction, takeCurrentValues }
}

export type SceneEntries = ReturnType<typeof useSceneEntries>
