import { computed } from 'vue'
import type { Equipment } from '@/types/records'
import { findFunction } from '@/utils/deviceFunctions'
import { asText } from '@/utils/values'

/** What a temperature-humidity sensor last reported, as texts; empty for what it hasn't. */
export function useThermometer(device: () => Equipment) {
  const reading = (name: string) => computed(() => asText(findFunction(device(), name)?.value))
  return { temperature: reading('室温'), humidity: reading('湿度'), battery: reading('电量') }
}
