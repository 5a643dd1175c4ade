import type { Bounds } from '@/utils/deviceFunctions'

export const percentToKelvin = (percent: number, { min, max }: Bounds) =>
  Math.floor((percent / 100) * (max - min) + min)

export const kelvinToPercent = (kelvin: number, { min, max }: Bounds) =>
  max > min ? Math.floor(((kelvin - min) / (max - min)) * 100) : 0

export const WARM_LIGHT = '#FFB600'

/** The colour in which a lamp's beam is drawn at this temperature. */
export function beamColour(kelvin: number) {
  if (kelvin <= 6000) return WARM_LIGHT
  return kelvin <= 6500 ? '#C3D3FD' : '#0098FF'
}
