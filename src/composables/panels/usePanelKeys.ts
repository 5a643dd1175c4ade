/*
 * Switches a panel's keys, renames them and makes devices of them, with the differences between
 * phone and pad kept in an options record. Renaming and adding share one name dialog, whose `save`
 * asks the cloud first, then writes to the key and calls `onChanged`. Adding may pause on the way:
 * `addDevice` sets `freshAirKey`, and `answerFreshAirType` then leads on to the dialog.
 */
import { computed, shallowRef } from 'vue'
import { toast } from '@/platform/feedback'
import type { Equipment, EquipmentAct } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { chooseOption } from '@/utils/deviceCommand'
import { CONTROL, controlsOf, isSwitchedOn } from '@/utils/deviceFunctions'
import { asksFreshAirType, shownKeys, virtualModel } from '@/utils/panels/panelKeys'
import { isAndroidPanel, upgradeProgress } from '@/utils/panels/panelKinds'
import { sayDone } from '@/utils/sayDone'
import { useNameDialog } from './useNameDialog'

/**
 * Its type is also that of `PAD_KEYS`, so a new option must be given in both.
 */
export const PHONE_KEYS = {
  listsSettings: false,
  waitsForUpgrade: false,
  heedsFreshAirSetting: true,
  /** A key takes the name of its new device, where no fresh record will say what it is called. */
  takesDeviceName: false,
  addedFor: 1000,
  placeholders: { key: '请输入功能按键名称', device: '请输入要生成的设备名称' },
}

export const PAD_KEYS: typeof PHONE_KEYS = {
  listsSettings: true,
  waitsForUpgrade: true,
  heedsFreshAirSetting: false,
  takesDeviceName: true,
  addedFor: 1500,
  placeholders: { key: '请输入名称', device: '请输入名称' },
}

/** Stands for a device whose id only the next record will tell. */
const JUST_MADE = -1

/** A wall panel's keys: switching, renaming and making devices of them. `onChanged` follows the last two. */
export function usePanelKeys(panel: () => Equipment, options: typeof PHONE_KEYS, onChanged: () => void) {
  // With `listsSettings` no list is handed over and the choice is left to `shownKeys`; otherwise
  // it gets the panel's controls.
  const keys = computed(() => shownKeys(panel(), options.listsSettings ? undefined : controlsOf(panel())))
  const naming = useNameDialog()
  /** The key whose fresh-air type is being asked for. */
  const freshAirKey = shallowRef<EquipmentAct>()

  function turnSwitch(key: EquipmentAct) {
    const operation = isAndroidPanel(panel()) ? 'androidControl' : 'controlDevice'
    const command = { operation, isSet: CONTROL, withTypes: true, tag: '[设备控制]' } as const
    // The option is picked by its label, the opposite of the present state: a key that is on is
    // sent '关'.
    return chooseOption(panel(), key, isSwitchedOn(key) ? '关' : '开', command)
  }

  function rename(key: EquipmentAct) {
    // Taken when the dialog opens, so the save goes to this panel even if the getter has moved on
    // to another.
    const { equipment_id } = panel()
    async function save(show_name: string) {
      const fields = { equipment_id, num: key.num, show_name }
      if (!(await ask(cloudApi.updateFuncNameByPanel, fields, { tag: '[修改按键名称]' }))) return false
      // Written only once the cloud has accepted the name; after a failure the key keeps its old
      // one.
      key.show_name = show_name
      sayDone('修改成功!', 1500)
      onChanged()
      return true
    }
    naming.open({ title: '按键名称', value: key.show_name, placeholder: options.placeholders.key, save })
  }

  function nameDevice(key: EquipmentAct, freshTypeIndex = 0) {
    const { equipment_id } = panel()
    const types = virtualModel(panel(), key, { ...options, freshTypeIndex })
    async function save(equipment_name: string) {
      const fields = { equipment_id, equipment_name, num: key.num, types }
      if (!(await ask(cloudApi.generationDevice, fields, { tag: '[生成虚拟设备]' }))) return false
      // Set before `onChanged`, so that whatever it starts already finds the key changed.
      key.subid = JUST_MADE
      if (options.takesDeviceName) key.show_name = equipment_name
      sayDone('添加成功!', options.addedFor)
      onChanged()
      return true
    }
    naming.open({ title: '设备名称', value: key.show_name, placeholder: options.placeholders.device, save })
  }

  // Ends in one of three ways: a toast during an upgrade, the question for the fresh-air type, or
  // the name dialog at once with type index 0.
  function addDevice(key: EquipmentAct) {
    if (options.waitsForUpgrade && upgradeProgress(panel()) !== undefined)
      toast('当前设备正在升级中，请稍后...')
    else if (asksFreshAirType(panel(), key)) freshAirKey.value = key
    else nameDevice(key)
  }

  /** Without an index the question was dismissed. */
  function answerFreshAirType(index?: number) {
    // Compared with undefined because index 0 is a valid answer.
    if (freshAirKey.value && index !== undefined) nameDevice(freshAirKey.value, index)
    freshAirKey.value = undefined
  }

  return { keys, naming, freshAirKey, turnSwitch, rename, addDevice, answerFreshAirType }
}
