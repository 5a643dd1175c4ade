import { computed, reactive, ref, watch } from 'vue'
import { useAlarmPush } from '@/composables/useAlarmPush'
import { useFoundFunction } from '@/composables/useFunction'
import { useHistory } from '@/composables/useHistory'
import { useDeviceReports } from '@/composables/useLiveFrames'
import { useTimers } from '@/composables/useTimers'
import type { Equipment } from '@/types/records'
import { EMERGENCY_BUTTON, SIREN, VALVE } from '@/utils/categories'
import { CONTROL, findFunction } from '@/utils/deviceFunctions'
import { sensorKind } from '@/utils/sensors/sensorKinds'

const EMERGENCY_SHOWN = 5000

/** What the phone's and the pad's screen of a security sensor have in common. */
function useSensor(device: () => Equipment) {
  const state = useFoundFunction(
    device,
    () => device().equipment_act.find((fn) => fn.act_name.includes('开关')),
    { operation: 'controlDevice', isSet: CONTROL },
  )
  const tamper = computed(() => findFunction(device(), '防拆报警', CONTROL))
  const records = {
    alarms: useHistory(device, () => state.record, { tag: '[设备历史记录]' }),
    tampering: useHistory(device, tamper, { tag: '[设备防拆报警历史记录]' }),
  }
  const shown = {
    records,
    kind: computed(() => sensorKind(device().category_id)),
    battery: computed(() => findFunction(device(), '电量')),
    push: useAlarmPush(device),
    isOn: computed(() => state.isOn),
    isValve: computed(() => device().category_id === VALVE),
    isSiren: computed(() => device().category_id === SIREN),
    turnValve: (open: boolean) => state.choose(open ? '开' : '关', { tag: '[阀门开关控制]' }),
  }
  return { state, tamper, records, shown }
}

/** On the phone every sensor shows its alarm, and a list starts again when its own function reports. */
export function usePhoneSensor(device: () => Equipment) {
  const { state, tamper, records, shown } = useSensor(device)
  const timers = useTimers()
  const isTriggerAlarm = ref(false)
  const isEmergencyButton = () => device().category_id === EMERGENCY_BUTTON

  function updateAlarm() {
    if (!state.option) return
    isTriggerAlarm.value = state.option.name !== '关'
    void records.alarms.start()
    if (!isEmergencyButton()) return
    // The button reports each press, but never its end.
    timers.cancelAll()
    timers.after(EMERGENCY_SHOWN, () => (isTriggerAlarm.value = false))
  }

  function setUp() {
    updateAlarm()
    // What it has reported before is known also while its present state isn't.
    if (!state.option) void records.alarms.start()
    void records.tampering.start()
  }

  watch(device, setUp, { immediate: true })
  useDeviceReports(device, (fn) => {
    if (fn === state.record) updateAlarm()
    else if (fn === tamper.value) void records.tampering.start()
  })

  return reactive({
    ...shown,
    isTriggerAlarm,
    toggleSiren: () =>
      state.choose(state.isOn ? '关' : '开', { withGateway: false, tag: '[声光报警器开关控制]' }),
  })
}

/** On the pad only valves and sirens show an alarm, and every report starts both lists again. */
export function usePadSensor(device: () => Equipment) {
  const { state, records, shown } = useSensor(device)

  function startLists() {
    void records.alarms.start()
    void records.tampering.start()
  }
  watch(device, startLists, { immediate: true })
  useDeviceReports(device, startLists)

  return reactive({
    ...shown,
    isTriggerAlarm: computed(() => (shown.isValve.value || shown.isSiren.value) && state.isOn),
  })
}
