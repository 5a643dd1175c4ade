import { computed, toValue, type MaybeRefOrGetter } from 'vue'
import { useFunction } from '@/composables/useFunction'
import type { Equipment } from '@/types/records'
import { cardState } from '@/utils/cardState'

/** A smart socket: on or off, as the device last reported or accepted it. */
export function useSocket(device: MaybeRefOrGetter<Equipment>) {
  const power = useFunction(device, '开关', { tag: '[开关控制]' })
  const isOn = computed(() => cardState(toValue(device)).status)
  const turn = (on: boolean) => power.choose(on ? '开' : '关')
  return { isOn, turn }
}
