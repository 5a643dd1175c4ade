/*
 * Turns a device's functions into rows of text and carries out a tap on one of them. `edit` gets
 * the function's editor from `rules`: a number is left in `openNumber` until the view calls
 * `sendCommand`, a single value is sent at once, and a choice from a sheet goes through `write`.
 * The rule set also decides what follows a success, such as the wording of the message and whether
 * other screens are told. The rows are computed from the device, so they change when its record
 * does.
 */
import { computed, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { showActionSheet, toast } from '@/platform/feedback'
import type { Equipment, EquipmentAct } from '@/types/records'
import { alarmFilter } from '@/utils/alarms'
import { deviceCommand } from '@/utils/deviceCommand'
import { padEditor, phoneEditor, type NumberEntry, type Write } from '@/utils/deviceSettings/parameterEditors'
import {
  padParameters,
  padParameterText,
  phoneParameters,
  phoneParameterText,
} from '@/utils/deviceSettings/parameterRows'
import { liveFrames } from '@/utils/liveFrames'
import { isLockKeyOn, LOCK_KEY_OFF, newLockKey } from '@/utils/lockKey'
import { sayDone } from '@/utils/sayDone'
import { asWholeNumber } from '@/utils/values'
import { changeKeyType } from './changeKeyType'

export const PHONE_PARAMETERS = {
  list: phoneParameters,
  text: phoneParameterText,
  editor: phoneEditor,
  /** After a command the row keeps its text until the device has reported. */
  waitsForReport: true,
  /** An option of the master controller is passed on to the other screens as a frame. */
  announces: false,
}

/**
 * With `waitsForReport` false a command is sent with `keep` on, and its message says that the
 * value is set, not merely that the request went out.
 */
export const PAD_PARAMETERS = {
  list: padParameters,
  text: padParameterText,
  editor: padEditor,
  waitsForReport: false,
  announces: true,
}

export interface ParameterRow {
  fn: EquipmentAct
  text: string
  isEditable: boolean
}

/**
 * `fn` travels with the entry, so that the view can hand it to `sendCommand` and a host can tell
 * which number is open when the answer comes.
 */
export interface OpenNumber extends NumberEntry {
  fn: EquipmentAct
}

/** A device's parameter rows with their editors. `onSetting` is called for each plain setting that was stored. */
export function useParameters(
  source: MaybeRefOrGetter<Equipment>,
  rules: typeof PHONE_PARAMETERS,
  onSetting?: () => void,
) {
  const device = computed(() => toValue(source))
  /** The number that the view is to ask for, and then hand to `sendCommand`. */
  const openNumber = shallowRef<OpenNumber>()

  const rows = computed(() =>
    rules.list(device.value).map((fn): ParameterRow => ({
      fn,
      text: rules.text(device.value, fn),
      isEditable: rules.editor(device.value, fn) !== undefined,
    })),
  )

  async function sendCommand(fn: EquipmentAct, value: string | number) {
    const options = {
      operation: 'controlDevice',
      keep: !rules.waitsForReport,
      tag: '[设备设置功能]',
    } as const
    const isSent = await deviceCommand(device.value, fn, value, options)
    if (isSent) sayDone(rules.waitsForReport ? '请求成功!' : '设置成功!')
    return isSent
  }

  // `how` decides the operation and what follows it: 'direct' is a command with its own message,
  // the rest go out as `controlSet`, and `onSetting` is called for 'setting' alone.
  async function write(how: Write, fn: EquipmentAct, value: string) {
    if (how === 'direct') return void (await sendCommand(fn, value))
    const { equipment_id, ref_num } = device.value
    const options = { operation: 'controlSet', withGateway: false, tag: '[设备其它设置功能]' } as const
    // A failure ends here, before the alarm filter, the host or the other screens take over a
    // value that wasn't stored.
    if (!(await deviceCommand(device.value, fn, value, options))) return

    if (how === 'alarmPush') {
      // Values arrive as text: "1" sets this device's entry to true, "0" to false.
      alarmFilter.set(equipment_id, asWholeNumber(value) === 1)
      return toast('设置成功!')
    }
    sayDone('设置成功!')
    if (how === 'setting') onSetting?.()
    else if (rules.announces) {
      const topic = { number: ref_num, num: fn.num, info_id: equipment_id }
      liveFrames.tell({ action: 'push_value', topic, payload: { value } })
    }
  }

  // Two keys in flight at once could leave the lock with one and the app with the other.
  const lockKey = useSingleFlight(async (fn: EquipmentAct) => {
    // Works as a switch: a key that is on is replaced by the off value, otherwise each run makes a
    // new key.
    const value = isLockKeyOn(fn.value) ? LOCK_KEY_OFF : newLockKey()
    const options = { operation: 'controlSet', tag: '[门锁秘钥设置]' } as const
    if (await deviceCommand(device.value, fn, value, options)) sayDone('请求成功!')
  })

  async function edit(fn: EquipmentAct) {
    // Undefined for a row that isn't editable. No case matches then, and the tap does nothing.
    const editor = rules.editor(device.value, fn)
    switch (editor?.kind) {
      case 'number':
        // Nothing is sent yet. The ref is shallow, so the view is told by the new object, even
        // when the same number is opened again.
        return void (openNumber.value = { ...editor, fn })
      case 'single':
        return sendCommand(fn, editor.value)
      case 'lockKey':
        return lockKey.run(fn)
      case 'keyType':
        return changeKeyType(device.value, fn)
      case 'sheet': {
        const index = await showActionSheet(
          editor.choices.map(({ label }) => label),
          editor.title,
        )
        // Without an index -1 finds no entry, and nothing is written. Index 0 passes through `??`
        // and picks the first choice.
        const picked = editor.choices[index ?? -1]
        if (picked) await write(editor.write, fn, picked.value)
      }
    }
  }

  return { rows, openNumber, edit, sendCommand }
}
