import { computed, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { useLatest } from '@/composables/useLatest'
import type { Equipment, EquipmentAct } from '@/types/records'
import { cardState } from '@/utils/cardState'
import { chooseOption, deviceCommand } from '@/utils/deviceCommand'
import { isSwitchedOn } from '@/utils/deviceFunctions'
import { cardCommand, oppositeOption, troubleOf } from '@/utils/deviceTaps'
import { cardControls, levelOf } from '@/utils/home/cardControls'
import { log } from '@/utils/log'
import { NO_READING } from '@/utils/readings'
import { asWholeNumber } from '@/utils/values'
import { useRipple } from './useRipple'

/** The phone's device card: its switch, its one inline control and what it says of the device. */
export function useDeviceCard(source: MaybeRefOrGetter<Equipment>) {
  const device = computed(() => toValue(source))
  const controls = computed(() => cardControls(device.value))
  const begin = useLatest()

  /** The value being dragged, or sent and not yet answered. After the reply the record's value applies. */
  const pending = shallowRef<string>()
  const value = computed(() => {
    const { strip } = controls.value
    return pending.value ?? (strip && 'fn' in strip ? strip.fn.value : '')
  })

  const isOn = useRipple(() => {
    const { switchFunction } = controls.value
    if (switchFunction?.act_name === '总开关') return isSwitchedOn(switchFunction)
    return cardState(device.value).status
  })
  const trouble = computed(() => troubleOf(device.value))
  const stateText = computed(() => {
    const { hasSwitch, strip } = controls.value
    if (trouble.value || !hasSwitch) return trouble.value
    const power = isOn.value ? '开启' : '关闭'
    if (strip?.kind !== 'slider') return power
    const isKnown = asWholeNumber(value.value) !== undefined
    return `${power} ${isKnown ? levelOf(strip.fn, value.value).level : NO_READING}%`
  })

  /** Unlike everybody else, this card names the gateway to an Android device too. */
  const command = (tag?: string) => ({ ...cardCommand(device.value, tag), withGateway: true })

  function choose(fn: EquipmentAct | undefined, option: string, keep = true) {
    log(fn?.act_name ?? '[设备控制]', option)
    void chooseOption(device.value, fn, option, { ...command(), keep })
  }

  function toggle() {
    const { hasSwitch, switchFunction } = controls.value
    if (hasSwitch) choose(switchFunction, oppositeOption(switchFunction, isOn.value))
  }

  function preview(wanted: string | number) {
    pending.value = String(wanted)
    return begin()
  }

  const clearPending = () => (pending.value = undefined)

  async function send(fn: EquipmentAct, wanted: string | number) {
    const isLatest = preview(wanted)
    await deviceCommand(device.value, fn, wanted, command('[功能控制]'))
    if (isLatest()) clearPending()
  }

  return { controls, isOn, trouble, stateText, value, toggle, choose, preview, clearPending, send }
}

export type DeviceCard = ReturnType<typeof useDeviceCard>
