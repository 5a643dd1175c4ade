import { computed, ref, shallowRef } from 'vue'
import type { Equipment, ValueRange, ValueRangeEntry } from '@/types/records'
import { optionsOf, rangeOf } from '@/utils/deviceFunctions'
import { numberText } from '@/utils/numberEntry'
import { comparisonChoices } from '@/utils/scenes/comparisons'
import { valueMode, type ValueResult } from '@/utils/scenes/itemEdits'
import { automationOptions, comparisonOf } from '@/utils/scenes/itemValues'
import { addingNow } from '@/utils/scenes/newItems'
import { scaleOf } from '@/utils/scenes/numberValues'
import { unitOf } from '@/utils/scenes/units'
import { asNumber, asText, asWholeNumber, sameValue } from '@/utils/values'
import { useSongOptions } from './useSongOptions'

export interface ValueSetterInputs {
  deviceData: Pick<Equipment, 'category_id' | 'ref_num'>
  /** A function row or an item. Pushed songs and a confirmed number or colour are written into it. */
  funcDic: {
    act_name: string
    show_name: string
    value: string
    value_range: ValueRange
    equipment_name?: string
    gle?: string
    inequality?: string
  }
  /** One of `valueMode`. */
  popType: number
  /** An existing item is edited: its comparison is in `gle`, not in `inequality`. */
  isAgain?: boolean
}

/** One value of a function or an item, while the phone's pop-up for it is open. */
export function usePhoneValueSetter({ deviceData, funcDic, popType, isAgain }: ValueSetterInputs) {
  const scale = scaleOf(funcDic.act_name, rangeOf(funcDic))
  const isList = popType !== valueMode.number && popType !== valueMode.colour

  function startingOptions(): ValueRangeEntry[] {
    if (popType === valueMode.automation) return automationOptions()
    if (popType === valueMode.option) return optionsOf(funcDic)
    const names = comparisonChoices(funcDic.act_name, deviceData.category_id, addingNow().isAction, 'phone')
    return names.map((name) => ({ name, value: name }))
  }

  function startingValue() {
    if (popType === valueMode.automation) return asWholeNumber(funcDic.value)
    if (popType === valueMode.option || popType === valueMode.colour) return funcDic.value
    if (popType !== valueMode.number)
      return isAgain ? (comparisonOf(funcDic.gle) ?? '小于') : funcDic.inequality
    return asNumber(funcDic.value) === undefined ? numberText(scale.min, scale) : funcDic.value
  }

  const options = shallowRef(startingOptions())
  const value = ref(asText(startingValue()))
  const option = computed(() => options.value.find((entry) => sameValue(entry.value, value.value)))

  // Asked for every time: a record's range may hold just the song that was chosen last.
  if (popType === valueMode.option && funcDic.act_name === '当前播放')
    useSongOptions(deviceData, (songs) => {
      funcDic.value_range = options.value = songs
      value.value ||= songs[0]?.name ?? ''
    }).request()

  function takeResult(): ValueResult | undefined {
    if (isList) return option.value
    funcDic.value = value.value
    return funcDic
  }

  return {
    scale,
    unit: unitOf('phoneValue', funcDic.act_name, deviceData.category_id),
    options,
    value,
    canConfirm: computed(() => !isList || !!option.value),
    takeResult,
  }
}
