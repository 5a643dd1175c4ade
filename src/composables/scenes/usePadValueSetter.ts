import { computed, reactive } from 'vue'
import type { ValueRangeEntry } from '@/types/records'
import type { SceneFuncItem } from '@/types/scenes'
import { optionsOf, rangeOf } from '@/utils/deviceFunctions'
import { numberText } from '@/utils/numberEntry'
import { setterComparisons } from '@/utils/scenes/comparisons'
import { switchesAutomation } from '@/utils/scenes/entries'
import {
  automationOptions,
  comparisonOf,
  gleOf,
  isSyncEntry,
  showFuncViewByType,
  SYNC,
  type Comparison,
} from '@/utils/scenes/itemValues'
import { addingNow } from '@/utils/scenes/newItems'
import { scaleOf } from '@/utils/scenes/numberValues'
import { unitOf } from '@/utils/scenes/units'
import { asText } from '@/utils/values'

/** The comparison and the value of one item while the pad's setter is open. Untouched, they are the item's. */
export function usePadValueSetter(item: SceneFuncItem) {
  const result = reactive({ gle: item.gle, value: item.value })
  const isSwitching = switchesAutomation(item)
  const scale = scaleOf(item.act_name, rangeOf(item), 0)
  const { isAction, inAutomation } = addingNow()
  const comparisons = inAutomation ? setterComparisons(item.act_name, item.category_id, isAction) : []
  const comparison = computed(() => comparisons.find((name) => name === comparisonOf(result.gle)) ?? '等于')

  function chooseOption(option: ValueRangeEntry) {
    result.value = asText(option.value)
    if (!isSwitching) result.gle = isSyncEntry(option) ? SYNC : '='
  }

  function chooseComparison(name: Comparison) {
    result.gle = gleOf(name)
    if (result.gle !== SYNC && result.value === SYNC) result.value = numberText(scale.min, scale)
  }

  /** A number or a colour that was set is meant: "同步" would drop it at saving. */
  function setValue(value: string) {
    result.value = value
    if (result.gle === SYNC) result.gle = '='
  }

  // A reading that came without a range may have been offered "同步" when the record was loaded.
  const value_range = rangeOf(item).filter((entry) => !isSyncEntry(entry))

  return {
    kind: isSwitching ? 'options' : showFuncViewByType({ ...item, value_range }),
    options: isSwitching ? automationOptions() : optionsOf(item),
    unit: unitOf('padSetter', item.act_name),
    scale,
    comparisons,
    comparison,
    result,
    chooseOption,
    chooseComparison,
    setValue,
  }
}
