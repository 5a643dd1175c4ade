/*
 * Holds an editable copy of a radar's alarm window as wheel positions, days and a switch. Saving
 * turns the wheels back into minutes, sends the new range and, once it is accepted, writes it into
 * the device record.
 */
import { reactive } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import type { Equipment } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { dateFormat } from '@/utils/dateFormat'
import { sayDone } from '@/utils/sayDone'
import {
  alarmWindowOf,
  alarmWindowRange,
  minutesToWheels,
  readAlarmWindow,
  wheelsToMinutes,
} from '@/utils/sensors/alarmWindow'
import { sameValue } from '@/utils/values'

/** One editing of a radar's alarm window. It starts from the stored one, and live values leave it alone. */
export function useAlarmWindowForm(device: () => Equipment, { withRefNum }: { withRefNum: boolean }) {
  // Read once and not computed, so a report that arrives during editing can't reset the wheels.
  const { time, weekly, isOn } = readAlarmWindow(alarmWindowOf(device()))
  const form = reactive({ start: minutesToWheels(time[0]), end: minutesToWheels(time[1]), weekly, isOn })

  const { run: save, isBusy: isSaving } = useSingleFlight(async () => {
    // Looked up again at saving, as the record may have been replaced since the form was opened.
    // Without the function nothing is sent and the result is false.
    const fn = alarmWindowOf(device())
    if (!fn) return false
    const { equipment_id, ref_num } = device()
    const value_range = alarmWindowRange({
      time: [form.start, form.end].map(wheelsToMinutes),
      weekly: form.weekly,
      isOn: form.isOn,
      date: dateFormat.dateTimeStr('y-m-d'),
    })
    const fields = {
      equipment_id,
      ...(withRefNum && { ref_num }),
      num: fn.num,
      is_set: fn.is_set,
      value_range,
    }
    if (!(await ask(cloudApi.updateFallDownPushTime, fields, { tag: '[推送时间更新]' }))) return false

    // The host may have fetched the record anew meanwhile.
    const current = (sameValue(device().equipment_id, equipment_id) && alarmWindowOf(device())) || fn
    // This happens only after acceptance, so a failed save leaves the stored window as it was.
    current.value_range = value_range
    sayDone('保存成功!')
    return true
  })

  return { form, save, isSaving }
}
