import { computed, reactive, toValue, type MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'
import { alarmFilter } from '@/utils/alarms'
import { ALARM_PUSH, CONTROL, findFunction } from '@/utils/deviceFunctions'
import { useFoundFunction } from './useFunction'

/**
 * Whether a device's alarms reach this phone: the device pushes them, and the phone's own filter lets them by.
 * Off stops the device alone; on ends the phone's silence too.
 */
export function useAlarmPush(
  device: MaybeRefOrGetter<Equipment>,
  find = (record: Equipment) => findFunction(record, ALARM_PUSH, CONTROL),
) {
  const push = useFoundFunction(device, () => find(toValue(device)), {
    operation: 'controlSet',
    tag: '[告警推送开关控制]',
  })
  const isOn = computed(() => push.isOn && alarmFilter.allows(toValue(device).equipment_id))

  async function toggle() {
    const { equipment_id } = toValue(device)
    if (isOn.value) return push.choose('关')
    const isAccepted = await push.choose('开')
    if (isAccepted && !alarmFilter.allows(equipment_id)) alarmFilter.set(equipment_id, true)
    return isAccepted
  }

  return reactive({
    exists: computed(() => push.exists),
    label: computed(() => push.record?.show_name || ALARM_PUSH),
    isOn,
    toggle,
  })
}
