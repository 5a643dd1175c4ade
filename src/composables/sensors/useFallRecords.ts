import { ref, watch } from 'vue'
import { useHistory, type HistoryOptions } from '@/composables/useHistory'
import { useFrameListener } from '@/composables/useLiveFrames'
import { useDeviceRefresh } from '@/composables/useMissedValues'
import type { Equipment } from '@/types/records'
import { isFrameOf } from '@/utils/deviceFrames'
import { findFunction } from '@/utils/deviceFunctions'
import { presenceOf } from '@/utils/sensors/presenceRadar'

/** A fall-down radar's two histories. */
export function useFallRecords(device: () => Equipment, { loading }: Pick<HistoryOptions, 'loading'> = {}) {
  const alarms = useHistory(device, () => findFunction(device(), '跌倒告警'), { loading })
  const presence = useHistory(device, () => presenceOf(device()), { loading })
  const refresh = useDeviceRefresh(device)

  function startBoth() {
    // No frame tells of the alarm window that stands above them, which another phone may have changed.
    void refresh()
    void alarms.start()
    void presence.start()
  }

  return { alarms, presence, startBoth }
}

/** The phone's sheet of records, which opens when the history that was asked for arrives. */
export function useFallRecordsSheet(device: () => Equipment) {
  const records = useFallRecords(device, { loading: 'loading...' })
  const isOpen = ref(false)
  const isLoading = () => records.alarms.isLoading || records.presence.isLoading
  /** Every client in the home receives every history; one that another asked for must not cover the alarm line. */
  let isAwaited = false

  function open() {
    isAwaited = false
    isOpen.value = true
  }

  function checkHistory() {
    records.startBoth()
    isAwaited = true
    // A radar without either function has no history to wait for.
    if (!isLoading()) open()
  }

  useFrameListener((frame) => {
    if (isAwaited && frame.action === 'push_history' && isFrameOf(frame, device())) open()
  })
  watch(isLoading, (loads) => (isAwaited &&= loads))

  return { records, isOpen, checkHistory }
}

export type FallRecords = ReturnType<typeof useFallRecords>
export type FallTab = 'presence' | 'alarms'
