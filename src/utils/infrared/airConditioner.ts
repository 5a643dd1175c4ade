import type { EquipmentAct } from '@/types/records'
import { asText, asWholeNumber } from '@/utils/values'
import { readHexadecimal } from './infraredCodes'
import { actRow } from './keyTables'

/** A temperature travels as its number of steps above the lowest one. */
export const LOWEST_TEMPERATURE = 16
export const TEMPERATURE_STEPS = 16

export const airKeys = {
  power: { name: '开关', num: '0100', picture: 'switch0' },
  mode: { name: '模式', num: '0101', picture: 'model0' },
  warmer: { name: '温度＋', num: '0102', picture: 'add0' },
  cooler: { name: '温度－', num: '0103', picture: 'jian0' },
  wind: { name: '风速', num: '0104', picture: 'windSpeed0' },
  functions: [
    { name: '自动扫风', num: '0105', picture: 'sweepWind0' },
    { name: '上下扫风', num: '0107', picture: 'udsw0' },
    { name: '左右扫风', num: '0108', picture: 'lrsw0' },
    { name: '强劲', num: '0109', picture: 'wStrong0' },
    { name: '灯光', num: '010C', picture: 'lamp0' },
    { name: '辅热', num: '010A', picture: 'auxiliaryHeat0' },
    { name: '睡眠', num: '010B', picture: 'sleep0' },
    { name: '换气', num: '010F', picture: 'changeAir0' },
    { name: '静音', num: '010D', picture: 'silence0' },
    { name: '节能', num: '010E', picture: 'energy0' },
    { name: '健康', num: '0110', picture: 'health0' },
  ],
}

/** The saved temperature function goes by the number of the plus key. */
export const temperatureFunction = { name: '温度', num: airKeys.warmer.num }

/** The saved function that a key writes: both temperature keys write the same. */
export const functionNumberOf = (keyNum: string) =>
  keyNum === airKeys.cooler.num ? temperatureFunction.num : keyNum

const options = (names: string[], labels = names) =>
  names.map((name, value) => ({ name, show_name: labels[value], value: String(value) }))

const ON_OFF = options(['开', '关'])
export const airCycles = {
  mode: options(['自动', '制冷', '除湿', '送风', '制热']),
  wind: options(['自动', '低速', '中速', '高速'], ['自动', '低', '中', '高']),
}

export function airRows() {
  const bounds = [
    { name: 'min', value: String(LOWEST_TEMPERATURE) },
    { name: 'max', value: String(LOWEST_TEMPERATURE + TEMPERATURE_STEPS) },
  ]
  return [
    actRow(airKeys.power, ON_OFF),
    actRow(airKeys.mode, airCycles.mode),
    actRow(temperatureFunction, bounds, 1),
    actRow(airKeys.wind, airCycles.wind),
    ...airKeys.functions.map((key) => actRow(key, ON_OFF)),
  ]
}

/** A number that is no place in a list counts as the first place. */
const placeUpTo = (last: number, place = 0) =>
  Number.isInteger(place) && place >= 0 && place <= last ? place : 0

export const temperatureStepOf = (degrees?: number) =>
  placeUpTo(TEMPERATURE_STEPS, (degrees ?? LOWEST_TEMPERATURE) - LOWEST_TEMPERATURE)

export const readTemperatureStep = (value: unknown) =>
  placeUpTo(TEMPERATURE_STEPS, readHexadecimal(asText(value)))

/** What the remote believes of an air conditioner, which reports nothing back. */
interface HeldAirState {
  temperatureStep: number
  mode: number
  wind: number
  /** Power and the function switches, by name. */
  isOn: Record<string, boolean>
}

/** The state that saved functions tell; what they don't tell starts as on a new remote. */
export function heldAirState(functions: Pick<EquipmentAct, 'act_name' | 'value'>[]): HeldAirState {
  const saved = (name: string) => functions.find((entry) => entry.act_name === name)
  const placeIn = (cycle: keyof typeof airCycles) =>
    placeUpTo(airCycles[cycle].length - 1, asWholeNumber(saved(airKeys[cycle].name)?.value))
  const isOn = (name: string) => saved(name) !== undefined && asWholeNumber(saved(name)?.value) !== 1
  const temperature = saved(temperatureFunction.name)
  return {
    temperatureStep: temperature ? readTemperatureStep(temperature.value) : temperatureStepOf(24),
    mode: placeIn('mode'),
    wind: placeIn('wind'),
    isOn: Object.fromEntries([airKeys.power, ...airKeys.functions].map(({ name }) => [name, isOn(name)])),
  }
}
