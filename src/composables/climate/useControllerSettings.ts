/*
 * Exposes a temperature controller's settings as computed lists and sends changes to them.
 * Ordinary settings and parts go out as device commands, while limit rows take a cloud request of
 * their own. The device is looked up anew for each list and each change, so a record that was
 * replaced meanwhile is followed.
 */
import { computed, toValue, type MaybeRefOrGetter } from 'vue'
import type { Equipment, ValueRangeEntry } from '@/types/records'
import { ask } from '@/utils/ask'
import { takeValue } from '@/utils/cardState'
import { airModelsOf, settingRows, togglingOption, type SettingRow } from '@/utils/climate/controllerSettings'
import { cloudApi } from '@/utils/cloudApi'
import { panelOffers, PARTS, type Part } from '@/utils/controllerParts'
import { deviceCommand } from '@/utils/deviceCommand'
import { lastFunction, SETTING } from '@/utils/deviceFunctions'
import { sameValue } from '@/utils/values'

const SETTING_COMMAND = { operation: 'controlDevice', tag: '[设备设置功能]' } as const

/**
 * A temperature controller's settings. Each method returns whether it was accepted; the record has the value
 * by then.
 */
export function useControllerSettings(
  held: MaybeRefOrGetter<Equipment>,
  limitsOf: MaybeRefOrGetter<readonly Part[]>,
) {
  const device = computed(() => toValue(held))
  // Undefined when the device has no such setting; the parts list reads that as the part not
  // existing.
  const settingOf = (part: Part) => lastFunction(device.value, part, SETTING)

  async function setRow({ record, isLimit }: SettingRow, number: number | undefined) {
    // Held in a constant across the request: should the page move to another device while waiting,
    // the accepted value still goes into the record it was sent for.
    const target = device.value
    // Only a missing number is turned away, so 0 is sent like any other.
    if (!record || number === undefined) return false
    if (!isLimit) return deviceCommand(target, record, number, SETTING_COMMAND)

    const { equipment_id, ref_num } = target
    // The limit travels as text, 26 as "26", and the same text is then put into the record once
    // the request has succeeded.
    const fields = { equipment_id, ref_num, num: record.num, value: String(number) }
    if (!(await ask(cloudApi.setTempLimit, fields, { tag: '[设置]' }))) return false
    takeValue(target, record, fields.value)
    return true
  }

  const setPart = (part: Part, option: ValueRangeEntry | undefined) =>
    deviceCommand(device.value, settingOf(part), option?.value, SETTING_COMMAND)

  return {
    rows: computed(() => settingRows(device.value, toValue(limitsOf))),
    parts: computed(() =>
      PARTS.map((name) => ({ name, exists: !!settingOf(name), isOffered: panelOffers(device.value, name) })),
    ),
    airModels: computed(() => airModelsOf(device.value)),
    isCurrentModel: (model: ValueRangeEntry) => sameValue(model.value, settingOf('空调')?.value),
    setRow,
    togglePart: (part: Part) => setPart(part, togglingOption(device.value, part)),
    chooseAirModel: (model: ValueRangeEntry) => setPart('空调', model),
  }
}
