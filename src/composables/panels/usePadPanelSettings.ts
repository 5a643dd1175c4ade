/*
 * Joins device settings, firmware modules and a name dialog into the rows and actions of one
 * settings list. They take the panel as a getter, so nothing here holds on to one record. A watch
 * on the record starts the firmware load from which the version rows are drawn. Key settings part
 * by category: one kind of panel gets a device command, the others go through `changeKeyType`.
 */
import { computed, watch } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { changeKeyType } from '@/composables/deviceSettings/changeKeyType'
import { useDeviceSettings } from '@/composables/deviceSettings/useDeviceSettings'
import { useFirmwareModules } from '@/composables/deviceSettings/useFirmwareModules'
import { showActionSheet } from '@/platform/feedback'
import type { VersionEntry } from '@/types/deviceRecords'
import type { Equipment, EquipmentAct } from '@/types/records'
import { ask } from '@/utils/ask'
import { RIPPLE_PANEL, WIFI_TEMPERATURE_PANEL } from '@/utils/categories'
import { cloudApi } from '@/utils/cloudApi'
import { deviceCommand } from '@/utils/deviceCommand'
import { optionLabel, optionsOf } from '@/utils/deviceFunctions'
import { isKeySetting, keyTypeText } from '@/utils/deviceSettings/parameterRows'
import { hasVersionId } from '@/utils/firmware/versions'
import { isPanelEngineer, padSectionOf } from '@/utils/panels/panelKinds'
import { sayDone } from '@/utils/sayDone'
import { asWholeNumber } from '@/utils/values'
import { useNameDialog } from './useNameDialog'

/** The general settings of the pad's panel detail. */
export function usePadPanelSettings(panel: () => Equipment) {
  const settings = useDeviceSettings(panel, { toastTimes: { rename: 1500 } })
  const firmware = useFirmwareModules(panel)
  const naming = useNameDialog()
  const isDebug = isPanelEngineer()
  /** Its key settings show and hide keys; those of other panels give a key its type. */
  const hidesKeys = () => panel().category_id === WIFI_TEMPERATURE_PANEL

  // Runs at once and again for each new record, but loads firmware only for a panel of the 'keys'
  // section.
  watch(panel, (record) => padSectionOf(record) === 'keys' && firmware.load(), { immediate: true })

  async function upgrade({ ver_id, types }: VersionEntry) {
    // An entry without a version id is dropped before the question is even asked.
    if (ver_id === null || !(await askConfirm('是否确定升级?'))) return
    const fields = { equipment_id: panel().equipment_id, ver_id, types }
    await ask(cloudApi.updateDeviceVersion, fields, { tag: '[设备升级]', toast: { icon: 'error' } })
  }

  function keySettingText(fn: EquipmentAct) {
    // Only a value that reads as 1 counts as shown; 0 or any other number gives '隐藏'.
    if (hidesKeys()) return asWholeNumber(fn.value) === 1 ? '显示' : '隐藏'
    return keyTypeText(fn)
  }

  // Where keys are shown and hidden, the choice comes from the function's own options, and without
  // any the sheet would have nothing to list.
  const canChangeKeySetting = (fn: EquipmentAct) => !hidesKeys() || optionsOf(fn).length > 0

  async function changeKeySetting(fn: EquipmentAct) {
    if (!hidesKeys()) return void (await changeKeyType(panel(), fn, { silently: true }))
    const options = optionsOf(fn)
    // The sheet answers with an index: 1 takes the second option. A missing answer becomes -1,
    // which no option has, so `chosen` is undefined and the command gets an undefined value.
    const chosen = options[(await showActionSheet(options.map(optionLabel))) ?? -1]
    if (await deviceCommand(panel(), fn, chosen?.value, { operation: 'controlDevice', keep: false }))
      sayDone('请求成功!')
  }

  return {
    isLogicOpen: settings.isLogicOpen,
    toggleDebugLog: settings.toggleDebugLog,
    synchronise: settings.synchronise,
    offersSync: computed(() => settings.offersSync.value && panel().category_id !== RIPPLE_PANEL),
    naming,
    // The dialog closes only if `settings.rename` resolves to true; otherwise the typed name stays
    // for another try.
    askName: () =>
      naming.open({
        title: '设备名称',
        value: panel().equipment_name,
        placeholder: '请输入名称',
        save: settings.rename,
      }),
    versionList: computed(() => (isDebug ? firmware.modules.value.filter(hasVersionId) : [])),
    upgrade,
    keySettings: computed(() => panel().equipment_act.filter((fn) => fn.act_name !== '' && isKeySetting(fn))),
    keySettingText,
    canChangeKeySetting,
    changeKeySetting,
  }
}
