import { computed, ref } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { useDeviceSettings } from '@/composables/deviceSettings/useDeviceSettings'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { toast } from '@/platform/feedback'
import { frontRoute, onPageShow, usePage } from '@/platform/pageStack'
import type { Equipment, EquipmentAct } from '@/types/records'
import { chooseOption } from '@/utils/deviceCommand'
import { isSwitchedOn } from '@/utils/deviceFunctions'
import { isBlank } from '@/utils/names'
import { testSwitches } from '@/utils/onboarding/newDevices'

/** Names, places and tests one device that has just joined. A late reply finds this device, whichever is open. */
export function useNewDevice(device: Equipment) {
  const deviceName = ref(device.equipment_name)
  const { isFront } = usePage()
  let wasInterrupted = false
  const { rename, moveTo } = useDeviceSettings(device, {
    toastTimes: { rename: 1000, move: 1500 },
    movesAtOnce: true,
  })

  const switches = computed(() =>
    testSwitches(device).map((fn, _, all) => {
      const isOn = isSwitchedOn(fn)
      const state = isOn ? '开启' : '关闭'
      return { fn, isOn, label: all.length > 1 ? fn.show_name || fn.act_name : state }
    }),
  )

  const toggle = (fn: EquipmentAct) =>
    chooseOption(device, fn, isSwitchedOn(fn) ? '关' : '开', {
      operation: 'controlDevice',
      withTypes: true,
      tag: '[灯光控制]',
    })

  // The keyboard's confirm also takes the focus from the field: one edit must ask once.
  const { run: confirmName } = useSingleFlight(async () => {
    // A call or an alarm that opens takes the focus too, and must not get this question over its buttons.
    if (!isFront.value) return void (wasInterrupted = true)
    const name = deviceName.value
    const route = frontRoute()
    if (isBlank(name)) toast('请先输入设备名称!')
    else if (await askConfirm('是否确定修改设备名称？', { maskCloses: false })) void rename(name)
    // It also takes a question that is open already.
    else wasInterrupted = frontRoute() !== route
  })

  onPageShow(() => {
    if (wasInterrupted && deviceName.value !== device.equipment_name) void confirmName()
    wasInterrupted = false
  })

  return { deviceName, confirmName, moveTo, switches, toggle }
}
