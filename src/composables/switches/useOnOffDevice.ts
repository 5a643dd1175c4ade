/*
 * Derives one channel per matching function from the device's current record, pairing the state
 * shown with a toggle that sends the opposite command.
 */
import { computed, toValue, type MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'
import { switchState } from '@/utils/cardState'
import { chooseOption } from '@/utils/deviceCommand'
import { CONTROL, findFunctions } from '@/utils/deviceFunctions'

/** A device with several channels, each a function named "开关". */
export function useOnOffDevice(device: MaybeRefOrGetter<Equipment>) {
  const channels = computed(() =>
    findFunctions(toValue(device), '开关').map((fn) => ({
      id: fn.num,
      name: fn.show_name || fn.act_name,
      isOn: switchState(fn),
      // Reads the state again at the tap: a channel that is on by then gets 关, otherwise 开.
      toggle: () =>
        chooseOption(toValue(device), fn, switchState(fn) ? '关' : '开', {
          operation: 'controlDevice',
          isSet: CONTROL,
          tag: '[开关控制]',
        }),
    })),
  )
  return { channels }
}
