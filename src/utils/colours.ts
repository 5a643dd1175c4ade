/** Hue in degrees, saturation and brightness in percent. */
export interface Hsb {
  h: number
  s: number
  b: number
}

/** Each channel from 0 to 255. */
interface Rgb {
  r: number
  g: number
  b: number
}

export function HSBToRGB({ h, s, b }: Hsb): Rgb {
  const hue = Math.round(h)
  const saturation = Math.round((255 * s) / 100)
  const max = Math.round((255 * b) / 100)
  if (saturation === 0) return { r: max, g: max, b: max }
  if (hue > 360) return { r: 0, g: 0, b: 0 }

  const min = ((255 - saturation) * max) / 255
  const step = ((hue % 60) * (max - min)) / 60
  const sectors = [
    [max, min + step, min],
    [max - step, max, min],
    [min, max, min + step],
    [min, max - step, max],
    [min + step, min, max],
    [max, min, max - step],
  ] as const
  const [red, green, blue] = sectors[Math.floor(hue / 60) % 6] ?? sectors[0]
  return { r: Math.round(red), g: Math.round(green), b: Math.round(blue) }
}

/** Six lowercase digits, without a "#". */
export const rgbToHex = ({ r, g, b }: Rgb) =>
  [r, g, b].map((channel) => channel.toString(16).padStart(2, '0')).join('')

/** A colour as a style takes it: "#ff8000". */
export const cssColour = (colour: Hsb) => `#${rgbToHex(HSBToRGB(colour))}`

/** The pure colour of a hue. */
export const pureHue = (h: number): Hsb => ({ h, s: 100, b: 100 })

/** The hue comes out between 0 and 359. */
export function rgbaToHsb(r: number, g: number, b: number): Hsb {
  const max = Math.max(r, g, b)
  const delta = max - Math.min(r, g, b)
  const sector = () => {
    if (delta === 0) return 0
    if (max === r) return (g - b) / delta
    return max === g ? (b - r) / delta + 2 : (r - g) / delta + 4
  }
  return {
    h: (Math.round(60 * sector()) + 360) % 360,
    s: max === 0 ? 0 : Math.round((delta / max) * 100),
    b: Math.round((max / 255) * 100),
  }
}

export function rgb2hsv({ r, g, b }: Rgb) {
  const { h, s, b: v } = rgbaToHsb(r, g, b)
  return { h, s, v }
}
