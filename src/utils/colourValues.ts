// The value of a lamp's "颜色" function: one integer with a byte each for hue, saturation and, on RGBW
// lamps, brightness. Lamps and stored scenes hold these numbers, so every rounding here is part of the format.
import { RGBW_LAMP } from './categories'
import { cssColour, pureHue, type Hsb } from './colours'
import { asNumber, asText } from './values'

/** Multiplying by 100 and rounding would give another byte for some hues. */
const twoDecimals = (fraction: number) => Number(fraction.toFixed(2))
const colourByte = (part: number, full: number) => Math.trunc(twoDecimals(part / full) * 255)

export const colorHS16 = ({ h, s }: Pick<Hsb, 'h' | 's'>) => colourByte(h, 360) * 256 + colourByte(s, 100)

export const colorHSB24 = (colour: Hsb) => colorHS16(colour) * 256 + colourByte(colour.b, 100)

/** The value text of a colour for a lamp of this category. */
export const colourValue = (colour: Hsb, categoryId: unknown) =>
  String(categoryId === RGBW_LAMP ? colorHSB24(colour) : colorHS16(colour))

export type Decode = (byte: number, full: number) => number

export const exactDecode: Decode = (byte, full) => Math.trunc((byte / 255) * full)
export const twoDecimalDecode: Decode = (byte, full) => Math.trunc(full * twoDecimals(byte / 255))
export const roundedDecode: Decode = (byte, full) => Math.round((byte / 255) * full)

const byteOf = (value: unknown, place: number) => ((asNumber(value) ?? 0) >> (8 * place)) & 255

/** A `colorHS16` value, at full brightness. What is no number reads as white. */
export const readHS16 = (value: unknown, decode = exactDecode): Hsb => ({
  h: decode(byteOf(value, 1), 360),
  s: decode(byteOf(value, 0), 100),
  b: 100,
})

/** A `colorHSB24` value. A scene's value setter reads it as `readHSB24(value, exactDecode, roundedDecode)`. */
export const readHSB24 = (value: unknown, decode = exactDecode, decodeBrightness = decode): Hsb => ({
  h: decode(byteOf(value, 2), 360),
  s: decode(byteOf(value, 1), 100),
  b: decodeBrightness(byteOf(value, 0), 100),
})

/** The same `colorHSB24` value at full brightness, as a scene's value setter hands it to its hue strip. */
export const atFullBrightness = (value: unknown) => String(((asNumber(value) ?? 0) & 0xffffff) | 255)

/** The same `colorHSB24` value at another brightness: hue and saturation keep their exact bytes. */
export const withBrightness = (value: unknown, percent: number) =>
  String(((asNumber(value) ?? 0) & 0xffff00) | colourByte(percent, 100))

/** What a hue strip and a swatch show of a stored value: of a plain colour lamp, the hue alone. */
export const storedColour = (value: unknown, categoryId: unknown) =>
  categoryId === RGBW_LAMP ? readHSB24(value, twoDecimalDecode) : pureHue(readHS16(value, twoDecimalDecode).h)

/** The background of a stored colour value. */
export const swatchColour = (value: unknown, categoryId: unknown) =>
  asText(value) === '' ? 'transparent' : cssColour(storedColour(value, categoryId))
