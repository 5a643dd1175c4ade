/*
 * Keeps showing an appliance's previous record while the source hands in an empty one.
 */
import { shallowRef, watch } from 'vue'
import type { Equipment } from '@/types/records'
import { isEmptyDevice } from '@/utils/deviceRecord'
import { log } from '@/utils/log'

/** The last record of the appliance that wasn't empty. */
export function useSavedAppliance(given: () => Equipment, logTag: () => string) {
  // The first record is taken as it is, so this may be empty until a filled one arrives.
  const appliance = shallowRef(given())
  watch(
    given,
    (record) => {
      if (isEmptyDevice(record)) return
      appliance.value = record
      log(logTag(), record)
    },
    { immediate: true },
  )
  return appliance
}
