import { computed, reactive, toValue, type MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'
import { ALARM_PUSH, CONTROL, findFunction } from '@/utils/deviceFunctions'
import { useFoundFunction } from './useFunction'

/** Whether a device pushes its alarms. This is the device's own function; the phone's alarm filter is another thing. */
export function useAlarmPush(
  device: MaybeRefOrGetter<Equipment>,
  find = (record: Equipment) => findFunction(record, ALARM_PUSH, CONTROL),
) {
  const push = useFoundFunction(device, () => find(toValue(device)), {
    operation: 'controlSet',
    tag: '[告警推送开关控制]',
  })
  return reactive({
    exists: computed(() => push.exists),
    label: computed(() => push.record?.show_name || ALARM_PUSH),
    isOn: computed(() => push.isOn),
    toggle: () => push.choose(push.isOn ? '关' : '开'),
  })
}
