import { computed, reactive } from 'vue'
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

  /** No frame follows a key, so an accepted one goes into the record: the pad opens the next remote on it. */
  async function send(key: RemoteKey, number: number) {
    const { deviceData, isControl } = props
    const value = decimalToHexadecimal(number, 2)
    if (!(await press(key, value))) return false
    const fn = deviceData.equipment_act.find(({ num }) => num === functionNumberOf(key.num))
    if (isControl && fn) takeValue(deviceData, fn, value)
    return true
  }

  /** On these keys 0 means on. */
  async function toggle(key: RemoteKey) {
    if (await send(key, held.isOn[key.name] ? 1 : 0)) held.isOn[key.name] = !held.isOn[key.name]
  }

  async function stepTemperature(by: 1 | -1) {
    const step = clamp(held.temperatureStep + by, 0, TEMPERATURE_STEPS)
    if (await send(by > 0 ? airKeys.warmer : airKeys.cooler, step)) held.temperatureStep = step
  }

  /** Sends the held value, and holds the next one for the next press. */
  async function cycle(which: keyof typeof airCycles) {
    if (await send(airKeys[which], held[which])) held[which] = (held[which] + 1) % airCycles[which].length
  }

  const temperature = computed(() => LOWEST_TEMPERATURE + held.temperatureStep)
  return { temperature, toggle, stepTemperature, cycle }
}
