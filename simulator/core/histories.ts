import type { HistoryRow } from '../../src/types/deviceRecords'
import type { EquipmentAct } from '../../src/types/records'
import { defineStore } from './state'

/** A simulator may run for days. */
const MOST_ROWS = 5000

const now = () => Math.floor(Date.now() / 1000)

/** What a function has reported, newest first. The list is live and may be changed. */
export const historyOf = defineStore<EquipmentAct, HistoryRow[]>(() => [])

export function recordValue(fn: EquipmentAct) {
  historyOf(fn).unshift({ time: now(), value: fn.value })
  historyOf(fn).splice(MOST_ROWS)
}

/** Gives a function a history of `count` rows, a few hours apart, that cycle through `values` from the newest on. */
export function seedHistory(fn: EquipmentAct, count: number, values: readonly (string | number)[]) {
  const rows = Array.from({ length: count }, (_, at) => ({
    time: now() - 600 - at * 9_000 - ((at * at * 37) % 3_000),
    value: String(values[at % values.length]),
  }))
  historyOf(fn).splice(0, Infinity, ...rows)
}
