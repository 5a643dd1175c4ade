import { computed, reactive } from 'vue'
import { usePendingValues, type PendingValues } from '@/composables/usePendingValues'
import { takeValue } from '@/utils/cardState'
import {
  airCycles,
  airKeys,
  heldAirState,
  functionNumberOf,
  LOWEST_TEMPERATURE,
  TEMPERATURE_STEPS,
} from '@/utils/infrared/airConditioner'
import { decimalToHexadecimal } from '@/utils/infrared/infraredCodes'
import type { RemoteKey } from '@/utils/infrared/keyTables'
import { clamp } from '@/utils/values'
import { useRemote, type RemoteProps } from './useRemote'

/** An air conditioner reports nothing, so its remote holds a state that moves with each accepted key. */
export function useAirRemote(props: RemoteProps) {
  const held = reactive(heldAirState([]))
  const { press } = useRemote(props, '红外空调设备:', (saved) =>
    Object.assign(held, heldAirState(saved.equipment_act)),
  )

  const pendingValues = new Map<string, PendingValues<number>>()

  function pendingOf({ num }: RemoteKey) {
    const ofFunction = pendingValues.get(functionNumberOf(num)) ?? usePendingValues<number>()
    pendingValues.set(functionNumberOf(num), ofFunction)
    return ofFunction
  }

  /**
   * Returns whether the key's value now holds. No frame follows a key, so it goes into the record: the pad opens
   * the next remote on it.
   */
  async function send(key: RemoteKey, number: number) {
    const { deviceData, isControl } = props
    const value = decimalToHexadecimal(number, 2)
    if (!(await pendingOf(key).add(number, press(key, value)))) return false
    const fn = deviceData.equipment_act.find(({ num }) => num === functionNumberOf(key.num))
    if (isControl && fn) takeValue(deviceData, fn, value)
    return true
  }

  /** On these keys 0 means on. */
  async function toggle(key: RemoteKey) {
    const isOn = (pendingOf(key).newest() ?? (held.isOn[key.name] ? 0 : 1)) === 0
    if (await send(key, isOn ? 1 : 0)) held.isOn[key.name] = !isOn
  }

  async function stepTemperature(by: 1 | -1) {
    const key = by > 0 ? airKeys.warmer : airKeys.cooler
    const step = clamp((pendingOf(key).newest() ?? held.temperatureStep) + by, 0, TEMPERATURE_STEPS)
    if (await send(key, step)) held.temperatureStep = step
  }

  /** Sends the held value, and holds the next one for the next press. */
  async function cycle(which: keyof typeof airCycles) {
    const after = (value: number) => (value + 1) % airCycles[which].length
    const last = pendingOf(airKeys[which]).newest()
    const next = last === undefined ? held[which] : after(last)
    if (await send(airKeys[which], next)) held[which] = after(next)
  }

  const temperature = computed(() => LOWEST_TEMPERATURE + held.temperatureStep)
  return { temperature, toggle, stepTemperature, cycle }
}
