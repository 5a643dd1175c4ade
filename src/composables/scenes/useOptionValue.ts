/*
 * Edits a value and its comparison as a pair of refs, which start from what the row holds or, for
 * some air conditioners, from an empty value. The setters change the pair, and each completed
 * change is settled and passed to `onChange`. A caller without `onChange` reads `result` at the
 * end instead.
 */
import { ref, shallowRef } from 'vue'
import type { Equipment, ValueRangeEntry } from '@/types/records'
import { optionsOf } from '@/utils/deviceFunctions'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { numberOn, numberText, stepped } from '@/utils/numberEntry'
import { SYNC, type Comparison } from '@/utils/scenes/itemValues'
import { addingNow, type ChosenFunction } from '@/utils/scenes/newItems'
import {
  isComparisonLocked,
  optionComparisons,
  optionScale,
  settledValue,
  showsOptionList,
  startingValue,
  type OptionValue,
} from '@/utils/scenes/optionValues'
import { unitOf } from '@/utils/scenes/units'
import { asText } from '@/utils/values'
import { useSongOptions } from './useSongOptions'

interface OptionValueOptions {
  /** Is told of every completed change, after which a value on "同步" shows as "~". */
  onChange?: (...result: OptionValue) => void
  /** In an automation, an air conditioner starts on "等于" whatever its function held. */
  resetsAirConditioners?: boolean
}

const KELVIN_STEP = 10

/** The value and the comparison of one function on the option pages. */
export function useOptionValue(
  device: Equipment,
  row: ChosenFunction,
  { onChange, resetsAirConditioners }: OptionValueOptions = {},
) {
  const adding = addingNow()
  const scale = optionScale(row)
  const comparisons = optionComparisons(row, device, adding)
  const startsAnew =
    resetsAirConditioners && adding.inAutomation && deviceTypeCatalog.filterAirType(device.category_id)
  // Starting anew works on a copy, so the row keeps its own value.
  const start = startingValue(startsAnew ? { ...row, value: '', inequality: '等于' } : row, comparisons)
  const value = ref(start[0])
  const word = ref(start[1])
  const options = shallowRef(optionsOf(row))

  // The row's own options stay offered until the songs replace them.
  if (row.act_name === '当前播放' && row.value_type !== 0)
    useSongOptions(device, (songs) => (options.value = songs)).request()

  const result = () => settledValue([value.value, word.value])
  // Changes the shown text only; `setNumber` does the same and also reports.
  const showNumber = (number: unknown) => (value.value = numberText(numberOn(number, scale), scale))

  function report() {
    // Without a listener the refs keep the pair as entered, and only `result` settles it.
    if (!onChange) return
    ;[value.value, word.value] = result()
    onChange(value.value, word.value)
  }

  function setNumber(number: unknown) {
    showNumber(number)
    report()
  }

  function chooseOption(option: ValueRangeEntry) {
    value.value = asText(option.value)
    word.value = '等于'
    report()
  }

  function chooseComparison(name: Comparison) {
    word.value = name
    // The sync mark is no number, so leaving "同步" puts the scale's minimum in its place. A number
    // that is already there stays.
    if (name !== '同步' && value.value === SYNC) showNumber(scale.min)
    report()
  }

  function step(direction: 1 | -1) {
    // Only the step is replaced for "色温"; the limits are still those of the scale.
    const steps = row.act_name === '色温' ? { ...scale, step: KELVIN_STEP } : scale
    setNumber(stepped(numberOn(value.value, scale), direction, steps))
  }

  return {
    title: row.show_name || row.act_name,
    unit: unitOf('optionValue', row.act_name),
    isList: showsOptionList(row),
    isLocked: isComparisonLocked(device, adding),
    scale,
    comparisons,
    options,
    value,
    word,
    result,
    chooseOption,
    chooseComparison,
    showNumber,
    setNumber,
    step,
  }
}

export type OptionValueEditing = ReturnType<typeof useOptionValue>
