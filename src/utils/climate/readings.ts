import { asNumber, asWholeNumber } from '@/utils/values'

export const NO_READING = '--'

export const withDecimals = (value: string, decimals: number) =>
  asNumber(value)?.toFixed(decimals) ?? NO_READING

const twoDecimals = (value: string) => withDecimals(value, 2)
const wholePart = (value: string) => String(asWholeNumber(value) ?? NO_READING)
const upToTwoDecimals = (value: string) => String(asNumber(twoDecimals(value)) ?? NO_READING)

/** What a fresh-air controller measures, in the order of the pad's row. */
export const AIR_READINGS = [
  { name: '湿度', unit: '%', format: twoDecimals },
  { name: 'PM2.5', unit: 'ug/m³', format: wholePart },
  { name: '室温', unit: '℃', format: twoDecimals },
  { name: '二氧化碳', unit: 'ppm', format: wholePart },
  { name: 'TVOC', unit: 'mg/m³', format: upToTwoDecimals },
]
