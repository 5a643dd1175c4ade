/** What the strips for a number have in common. */
export interface ValueStripProps {
  value?: number
  min?: number
  max?: number
  setp?: number
  label?: string
}

export const BRIGHTNESS_FILL = '#f5cc56'
export const KELVIN_TRACK = 'linear-gradient(90deg, #ffc000, #fff 50%, #5eaafa)'
/** The colours of the hues at equal distances: between them, a gradient mixes exactly the hues that lie between. */
export const HUE_STOPS = '#f00, #ff0, #0f0, #0ff, #00f, #f0f, #f00'
