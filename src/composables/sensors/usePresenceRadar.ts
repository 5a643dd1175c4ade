/*
 * Presents a presence radar's state, its lamp and push switches, and one setting at a time for
 * editing. `edit` picks the setting, `save` closes the editor and sends the value, and texts are
 * read from the device's functions. The lamp follows the device's own state, while push moves at
 * once and also depends on the phone's alarm filter.
 */
import { computed, reactive, shallowRef } from 'vue'
import type { Equipment } from '@/types/records'
import { alarmFilter } from '@/utils/alarms'
import { chooseOption, deviceCommand } from '@/utils/deviceCommand'
import { ALARM_PUSH, CONTROL, findFunction } from '@/utils/deviceFunctions'
import { sayDone } from '@/utils/sayDone'
import {
  presenceOf,
  radarOption,
  settingScale,
  settingText,
  type RadarSetting,
} from '@/utils/sensors/presenceRadar'
import { useEagerSwitch } from './useEagerSwitch'

/** A presence radar: what it senses, its two switches and the setting that is being edited. */
export function usePresenceRadar(device: () => Equipment) {
  const functionOf = ({ name }: Pick<RadarSetting, 'name'>) => findFunction(device(), name)
  // A missing function or an unknown option counts as off.
  const isOn = (name: string) => radarOption(functionOf({ name }))?.name === '开'
  const editing = shallowRef<RadarSetting>()

  const lamp = reactive({
    isOn: computed(() => isOn('开关')),
    toggle: () =>
      chooseOption(device(), functionOf({ name: '开关' }), isOn('开关') ? '关' : '开', {
        operation: 'controlDevice',
        isSet: CONTROL,
        withTypes: true,
        tag: '[设备控制]',
      }),
  })

  const pushFunction = () => functionOf({ name: ALARM_PUSH })
  const push = useEagerSwitch(device, {
    fn: pushFunction,
    // Push shows as on only if the radar sends alarms and this phone's filter lets them through.
    isOn: () => isOn(ALARM_PUSH) && alarmFilter.allows(device().equipment_id),
    async send(on) {
      // Kept across the wait, so the filter is set for the radar that got the command even if the
      // device changes meanwhile.
      const radar = device()
      const options = { operation: 'controlSet', withGateway: false, tag: '[设备其它设置功能]' } as const
      // A refused command leaves the filter untouched, and false lets the switch fall back.
      if (!(await deviceCommand(radar, pushFunction(), on ? '1' : '0', options))) return false
      alarmFilter.set(radar.equipment_id, on)
      sayDone('设置成功!')
      return true
    },
  })

  /** Closes the editor and sends its value. The row shows it once the device has reported it. */
  async function save(value: string | number) {
    // The function must be looked up before `editing` is cleared on the next line.
    const fn = editing.value && functionOf(editing.value)
    editing.value = undefined
    const options = { operation: 'controlDevice', keep: false, tag: '[设备设置功能]' } as const
    if (await deviceCommand(device(), fn, value, options)) sayDone('设置成功!')
  }

  return reactive({
    hasFunctions: computed(() => device().equipment_act.length > 0),
    isPresent: computed(() => radarOption(presenceOf(device()))?.name === '有人'),
    switches: { lamp, push },
    editing,
    functionOf,
    textOf: (setting: RadarSetting) => settingText(setting, functionOf(setting)),
    // Options can be edited at any time; other kinds need a scale, which may be undefined for the
    // present function.
    canEdit: (setting: RadarSetting) =>
      setting.kind === 'options' || settingScale(setting, functionOf(setting)) !== undefined,
    // Called without a setting, it closes the editor and sends nothing.
    edit: (setting?: RadarSetting) => void (editing.value = setting),
    save,
  })
}

export type PresenceRadar = ReturnType<typeof usePresenceRadar>
