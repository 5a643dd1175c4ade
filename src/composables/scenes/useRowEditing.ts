/*
 * Holds the row whose value is being edited and writes the confirmed result into it, and
 * separately sends ticked rows to the device. The mode given on opening decides how the result is
 * read on confirming.
 */
import { shallowRef } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import type { ValueRangeEntry } from '@/types/records'
import { deviceCommand } from '@/utils/deviceCommand'
import { ALARM_PUSH } from '@/utils/deviceFunctions'
import {
  followSource,
  takeComparison,
  takeOption,
  takeValue,
  type FunctionRow,
} from '@/utils/scenes/functionRows'
import { valueMode, type ValueMode, type ValueResult } from '@/utils/scenes/itemEdits'
import { SYNC, type Comparison } from '@/utils/scenes/itemValues'
import { tickedRows, type EditedDevice } from './useFunctionEditor'

/** The value pop-up above the phone's function editor. It writes numbers and colours into the row itself. */
export function useRowEditing() {
  const popup = shallowRef<EditedDevice & { row: FunctionRow; mode: ValueMode }>()
  const close = () => (popup.value = undefined)

  function confirm(result?: ValueResult) {
    // Without a result the pop-up stays open; only `close` discards it.
    if (!popup.value || !result) return
    const { rows, row, mode } = popup.value
    if (mode === valueMode.option) {
      takeOption(row, result as ValueRangeEntry)
      if (row.act_name === '音源') followSource(rows, result as ValueRangeEntry)
    } else if (mode === valueMode.comparison) {
      takeComparison(row, result.name as Comparison)
      // A row that follows its trigger has no value of its own, so its value must become the same
      // marker.
      if (row.inequality === '同步') row.value = SYNC
    } else takeValue(row, row.value)
    close()
  }

  return {
    popup,
    open: (edited: EditedDevice, row: FunctionRow, mode: ValueMode) =>
      (popup.value = { ...edited, row, mode }),
    close,
    confirm,
  }
}

/** Tries a device's ticked functions out, one after the other, up to the first that fails. */
export function usePreview(edited: EditedDevice) {
  return useSingleFlight(async () => {
    // Rows on "同步" hold a marker instead of a value that a device could take, so they are left
    // out.
    for (const row of tickedRows(edited).filter(({ inequality }) => inequality !== '同步')) {
      const arms = row.act_name === ALARM_PUSH
      const operation = arms ? 'controlSet' : 'controlDevice'
      // Each command is awaited before the next, so with three rows a failure of the second means
      // the third is never sent.
      if (!(await deviceCommand(edited.device, row, row.value, { operation, withTypes: !arms, keep: false })))
        return
    }
  })
}
