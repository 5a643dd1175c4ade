import { INFRARED_AIR_CONDITIONER } from '@/utils/categories'
import { asNumber, asText, asWholeNumber } from '@/utils/values'
import {
  LOWEST_TEMPERATURE,
  readTemperatureStep,
  temperatureFunction,
  temperatureStepOf,
} from './airConditioner'
import { decimalToHexadecimal, hexadecimalToDecimal } from './infraredCodes'

/** A scene's action on an infrared appliance (categories 21 to 25). */
interface InfraredAction {
  category_id?: unknown
  act_name?: unknown
  num?: unknown
  value?: unknown
}

const isTemperature = (action: InfraredAction) =>
  asNumber(action.category_id) === INFRARED_AIR_CONDITIONER &&
  action.act_name === temperatureFunction.name &&
  action.num === temperatureFunction.num

/** The value as a saved scene holds it: "26" degrees are "0a", "12" is "0c"; "~" is no number and stays. */
export function infraredValueToSave(action: InfraredAction) {
  if (isTemperature(action)) return decimalToHexadecimal(temperatureStepOf(asNumber(action.value)), 2)
  const number = asWholeNumber(action.value)
  return number === undefined ? asText(action.value) : decimalToHexadecimal(number, 2)
}

/** The value as the editors hold it, the reverse of `infraredValueToSave`. */
export function infraredValueToEdit(action: InfraredAction) {
  if (isTemperature(action)) return String(LOWEST_TEMPERATURE + readTemperatureStep(action.value))
  return hexadecimalToDecimal(asText(action.value), 1)
}
