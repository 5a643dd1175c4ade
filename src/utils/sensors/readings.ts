import type { Equipment, EquipmentAct } from '@/types/records'
import { findFunction } from '@/utils/deviceFunctions'
import { NO_READING, wholePart, withDecimals } from '@/utils/readings'
import { asNumber, asText, clamp } from '@/utils/values'

export interface Reading {
  label: string
  value: string
  unit: string
}

/** How many of the phone's 70 ticks are lit: one for each degree from −20 °C on. */
export function litPhoneTicks(temperature: unknown) {
  const degrees = asNumber(withDecimals(temperature, 1))
  return degrees === undefined ? 0 : clamp(Math.floor(degrees + 20) + 1, 0, 70)
}

/** How many of the pad's 61 ticks are lit, which run from −20 °C to 70 °C. */
export function litPadTicks(temperature: unknown) {
  const degrees = asNumber(temperature)
  if (degrees === undefined) return 0
  const share = Number(((degrees + 20) / 90).toFixed(2))
  return clamp(Math.round(60 * share) + 1, 0, 61)
}

export const isKnxMonitor = (device: Equipment) => device.vendor === 'Knx_Air_Monitor_Indoor'

const BOX_ROWS: [name: string, unit: string, decimals: number][][] = [
  [
    ['CO2', 'ppm', 0],
    ['甲醛', 'mg/m3', 2],
  ],
  [
    ['室温', '℃', 1],
    ['湿度', '%', 1],
    ['TVOC', 'ppm', 2],
  ],
]

const roundedText = (value: unknown, decimals: number) =>
  decimals > 0 ? withDecimals(value, decimals) : wholePart(value)

/** An air-quality box's readings, row by row. What it doesn't measure is never 0, which would say "clean". */
export const boxReadings = (device: Equipment, { rounded }: { rounded: boolean }): Reading[][] =>
  BOX_ROWS.map((row) =>
    row.map(([label, unit, decimals]) => {
      const value = findFunction(device, label)?.value
      return { label, unit, value: rounded ? roundedText(value, decimals) : asText(value) || NO_READING }
    }),
  )

const MONITOR_UNITS = new Map([
  ['室温', '℃'],
  ['湿度', '%'],
  ['室内CO2', 'ppm'],
  ['室内PM2.5', 'ug/m3'],
  ['室内PM10', 'ug/m3'],
  ['VOC', 'ppb'],
  ['AQI level', 'Level'],
])

const MONITOR_ROWS = [
  ['室内CO2', 'VOC'],
  ['室温', '湿度', '室内PM2.5'],
  ['室内PM10', 'AQI', 'AQI level'],
]

/** One function of a KNX air monitor. */
export function monitorReading(fn: EquipmentAct | undefined): Reading {
  const co2 = fn?.act_name === '室内CO2' ? asNumber(fn.value) : undefined
  return {
    label: asText(fn?.show_name),
    value: asText(co2 === undefined ? fn?.value : Math.round(co2)),
    unit: MONITOR_UNITS.get(fn?.act_name ?? '') ?? '',
  }
}

export const monitorGrid = (device: Equipment) =>
  MONITOR_ROWS.map((row) => row.map((name) => monitorReading(findFunction(device, name))))
