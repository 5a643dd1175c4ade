/*
 * Combines a fresh-air controller's switch, mode, speed and sensor readings for its card. The
 * speeds are offered only in a manual mode, judged either from the current mode or from the mode
 * as it was at the last report. Readings that the device lacks are left out.
 */
import { computed, ref, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { useDeviceReports } from '@/composables/useLiveFrames'
import type { Equipment } from '@/types/records'
import { AIR_READINGS } from '@/utils/climate/readings'
import { asText } from '@/utils/values'
import { useClimateFunctions } from './useClimateFunctions'

interface Options {
  /** The speeds come and go with the device's own report of its mode, not with an accepted command. */
  speedsAwaitReport?: boolean
}

export function useFreshAirController(device: MaybeRefOrGetter<Equipment>, options: Options = {}) {
  const functions = useClimateFunctions(device, { controlsOnly: true })
  const mode = functions.choice('模式', { tag: '[空调模式控制]', elseFirst: true })
  const speed = functions.choice('风速', { elseFirst: true })
  const sensors = AIR_READINGS.map((reading) => ({ ...reading, fn: functions.plain(reading.name) }))

  // Matches any mode whose name contains the word, not just one exact name; without a current mode
  // the result is false.
  const isManual = computed(() => asText(mode.current?.name).includes('手动'))
  // A snapshot, refreshed when the device is replaced or reports. A mode that changes between
  // reports alters isManual at once but leaves this as it was.
  const wasManual = ref(false)
  const readMode = () => (wasManual.value = isManual.value)
  watch(() => toValue(device), readMode, { immediate: true })
  useDeviceReports(device, readMode)

  return {
    power: functions.power('开关', { tag: '[开关控制]' }),
    mode,
    speed,
    offersSpeeds: computed(() => speed.exists && (options.speedsAwaitReport ? wasManual : isManual).value),
    readings: computed(() =>
      sensors
        .filter(({ fn }) => fn.exists)
        .map(({ name, unit, format, fn }) => ({ label: name, unit, value: format(fn.value) })),
    ),
  }
}
