import { NO_READING, wholePart, withDecimals } from '@/utils/readings'
import { asNumber } from '@/utils/values'

const twoDecimals = (value: string) => withDecimals(value, 2)
const upToTwoDecimals = (value: string) => String(asNumber(twoDecimals(value)) ?? NO_READING)

/** What a fresh-air controller measures, in the order of the pad's row. */
export const AIR_READINGS = [
  { name: '湿度', unit: '%', format: twoDecimals },
  { name: 'PM2.5', unit: 'ug/m³', format: wholePart },
  { name: '室温', unit: '℃', format: twoDecimals },
  { name: '二氧化碳', unit: 'ppm', format: wholePart },
  { name: 'TVOC', unit: 'mg/m³', format: upToTwoDecimals },
]
