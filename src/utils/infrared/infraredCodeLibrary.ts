import type { IrBrandRow } from './brandIndex'
import airConditioners from './brands/airConditioners.json'
import fans from './brands/fans.json'
import projectors from './brands/projectors.json'
import topBoxes from './brands/topBoxes.json'
import tvs from './brands/tvs.json'
import {
  decimalToHexadecimal,
  hexadecimalToDecimal,
  infraredCodeListGet,
  parseIntervalOfData,
} from './infraredCodes'

const copyOf = (table: IrBrandRow[]) => table.map((row) => ({ ...row }))

/**
 * The brands whose code sets are built into the controller. The tables are large, so load this module on
 * demand; whoever needs only the conversions imports `infraredCodes`.
 */
export const infraredCodeLibrary = {
  getInfraredAirCondition: () => copyOf(airConditioners),
  getInfraredTV: () => copyOf(tvs),
  getInfraredTopBox: () => copyOf(topBoxes),
  getInfraredFan: () => copyOf(fans),
  getInfraredProjector: () => copyOf(projectors),
  infraredCodeListGet,
  parseIntervalOfData,
  decimalToHexadecimal,
  hexadecimalToDecimal,
}
