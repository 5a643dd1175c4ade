import { computed, reactive, type MaybeRefOrGetter } from 'vue'
import { useFunction } from '@/composables/useFunction'
import type { Equipment } from '@/types/records'
import { CONTROL } from '@/utils/deviceFunctions'

/** Whether a device pushes its alarms. This is the device's own function; the phone's alarm filter is another thing. */
export function useAlarmPush(device: MaybeRefOrGetter<Equipment>) {
  const push = useFunction(device, '告警推送', {
    among: CONTROL,
    operation: 'controlSet',
    tag: '[告警推送开关控制]',
  })
  return reactive({
    exists: computed(() => push.exists),
    label: computed(() => push.record?.show_name || '告警推送'),
    isOn: computed(() => push.isOn),
    toggle: () => push.choose(push.isOn ? '关' : '开'),
  })
}
