import { ref } from 'vue'
import { useHistory, type HistoryOptions } from '@/composables/history/useHistory'
import { useFrameListener } from '@/composables/useLiveFrames'
import type { Equipment } from '@/types/records'
import { isFrameOf } from '@/utils/deviceFrames'
import { findFunction } from '@/utils/deviceFunctions'
import { presenceOf } from './usePresenceRadar'

/** A fall-down radar's two histories. */
export function useFallRecords(device: () => Equipment, { loading }: Pick<HistoryOptions, 'loading'> = {}) {
  const alarms = useHistory(device, () => findFunction(device(), '跌倒告警'), { loading })
  const presence = useHistory(device, () => presenceOf(device()), { loading })

  function startBoth() {
    void alarms.start()
    void presence.start()
  }

  return { alarms, presence, startBoth }
}

/** The phone's sheet of records, which opens when the radar's history arrives. */
export function useFallRecordsSheet(device: () => Equipment) {
  const records = useFallRecords(device, { loading: 'loading...' })
  const isOpen = ref(false)
  const isAsked = () => records.alarms.isStarted || records.presence.isStarted

  function checkHistory() {
    records.startBoth()
    // A radar without either function has no history to wait for.
    if (!isAsked()) isOpen.value = true
  }

  useFrameListener((frame) => {
    if (frame.action !== 'push_history' || !isFrameOf(frame, device())) return
    if (!isAsked()) records.startBoth()
    isOpen.value = true
  })

  return { records, isOpen, checkHistory }
}

export type FallRecords = ReturnType<typeof useFallRecords>
export type FallTab = 'presence' | 'alarms'
