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

  /** What each function was last told, while the reply is pending: quick presses build on each other. */
  const asked = new Map<string, number>()
  const askedOf = (key: RemoteKey) => asked.get(functionNumberOf(key.num))
  let presses = 0
  const lastAccepted = new Map<string, number>()

  /**
   * Returns whether the key's value now holds. No frame follows a key, so it goes into the record: the pad opens
   * the next remote on it.
   */
  async function send(key: RemoteKey, number: number) {
    const { deviceData, isControl } = props
    const functionNum = functionNumberOf(key.num)
    const value = decimalToHexadecimal(number, 2)
    const own = ++presses
    asked.set(functionNum, number)
    const isAccepted = await press(key, value)
    if (asked.get(functionNum) === number) asked.delete(functionNum)
    if (!isAccepted || own < (lastAccepted.get(functionNum) ?? 0)) return false
    lastAccepted.set(functionNum, own)
    const fn = deviceData.equipment_act.find(({ num }) => num === functionNum)
    if (isControl && fn) takeValue(deviceData, fn, value)
    return true
  }

  /** On these keys 0 means on. */
  async function toggle(key: RemoteKey) {
    const isOn = askedOf(key) === undefined ? held.isOn[key.name] : askedOf(key) === 0
    if (await send(key, isOn ? 1 : 0)) held.isOn[key.name] = !isOn
  }

  async function stepTemperature(by: 1 | -1) {
    const key = by > 0 ? airKeys.warmer : airKeys.cooler
    const step = clamp((askedOf(key) ?? held.temperatureStep) + by, 0, TEMPERATURE_STEPS)
    if (await send(key, step)) held.temperatureStep = step
  }

  /** Sends the held value, and holds the next one for the next press. */
  async function cycle(which: keyof typeof airCycles) {
    const after = (value: number) => (value + 1) % airCycles[which].length
    const last = askedOf(airKeys[which])
    const next = last === undefined ? held[which] : after(last)
    if (await send(airKeys[which], next)) held[which] = after(next)
  }

  const temperature = computed(() => LOWEST_TEMPERATURE + held.temperatureStep)
  return { temperature, toggle, stepTemperature, cycle }
}
