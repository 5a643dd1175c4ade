import type { Choice } from './choice'

export const WHEEL_ROW_HEIGHT = 44
export const WHEEL_ROWS = 5

/** The value itself where its column offers it. Else a number takes the nearest (the 31st becomes the 28th). */
function offered<Value>(column: readonly Choice<Value>[], wanted: Value | undefined) {
  const values = column.map((choice) => choice.value)
  if (values.includes(wanted as Value)) return wanted as Value
  const distance = (value: Value) => Math.abs(Number(value) - Number(wanted))
  return values.reduce((best, value) => (distance(value) < distance(best) ? value : best), values[0] as Value)
}

export const offeredValues = <Value>(
  columns: readonly (readonly Choice<Value>[])[],
  wanted: readonly Value[],
) => columns.map((column, index) => offered(column, wanted[index]))
