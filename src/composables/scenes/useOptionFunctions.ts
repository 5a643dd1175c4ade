/*
 * Holds a device's function rows while their values are edited. The caller puts a row into
 * `edited`, `closeEditor` writes the answer back and clears it, and `save` hands the filled rows
 * on as items.
 */
import { reactive, shallowRef } from 'vue'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import { addingNow, appendOnce, optionItem, type ChosenFunction } from '@/utils/scenes/newItems'
import { optionRows, type OptionValue } from '@/utils/scenes/optionValues'
import { sameValue } from '@/utils/values'

/** One device's functions on the option pages. Those that were given a value become items. */
export function useOptionFunctions(device: Equipment, size: 'phone' | 'pad', onAdded: () => void) {
  const adding = addingNow()
  const rows = reactive(optionRows(device, adding))
  /** The function whose value editor is open. */
  const edited = shallowRef<ChosenFunction>()
  const append = appendOnce(onAdded)

  function closeEditor(result?: OptionValue) {
    // Rows with the same `num` take the same value and comparison as the edited one. Without a
    // result they all stay as they were.
    const twins = rows.filter((row) => row === edited.value || sameValue(row.num, edited.value?.num))
    if (result) for (const row of twins) [row.value, row.inequality] = result
    edited.value = undefined
  }

  function save() {
    const chosen = rows.filter((row) => row.value !== '')
    if (chosen.length === 0) return void toast('您还未选择设备功能!')
    append(chosen.map((row) => optionItem(row, device, adding.isAction, size)))
  }

  return { rows, edited, closeEditor, save }
}
