import { computed, watchEffect } from 'vue'
import type { SceneFuncItem } from '@/types/scenes'
import { askDevices } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { autoSceneStore } from '@/utils/scenes/autoSceneStore'
import { isItem, type ConditionEntry, type ExecuteEntry } from '@/utils/scenes/entries'
import {
  currentValue,
  listSong,
  moveEntry,
  settleItems,
  type SettlingOptions,
} from '@/utils/scenes/itemEdits'
import { asWholeNumber, clamp } from '@/utils/values'

/** The conditions and actions of the edited record. Each method takes its entry, never a place in the list. */
export function useSceneEntries(options: SettlingOptions = {}) {
  const conditions = computed(() => autoSceneStore.conditions)
  const actions = computed(() => autoSceneStore.executes.filter(isItem))

  watchEffect(() => settleItems(autoSceneStore, options))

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
