import { computed, type MaybeRefOrGetter } from 'vue'
import { useFunction, type Lookup } from '@/composables/useFunction'
import type { Equipment } from '@/types/records'
import { switchState } from '@/utils/cardState'
import { CONTROL } from '@/utils/deviceFunctions'

/** A smart socket: on or off, as the device last reported or accepted it. */
export function useSocket(device: MaybeRefOrGetter<Equipment>, { takes }: Lookup = {}) {
  const power = useFunction(device, '开关', {
    takes,
    operation: 'controlDevice',
    isSet: CONTROL,
    tag: '[开关控制]',
  })
  const isOn = computed(() => switchState(power.record))
  const turn = (on: boolean) => power.choose(on ? '开' : '关')
  return { isOn, turn }
}
