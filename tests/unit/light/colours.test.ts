/*
 * Checks how colours are packed into decimal text and read back, and the conversions between HSB,
 * RGB, hex and kelvin. Packing squeezes each part into one byte, so a value seldom returns
 * exactly, and the decoder chosen decides which neighbour comes out.
 */
import { describe, expect, test } from 'vitest'
import { HSBToRGB, rgb2hsv, rgbaToHsb, rgbToHex } from '@/utils/colours'
import {
  atFullBrightness,
  colorHS16,
  colourValue,
  exactDecode,
  readHS16,
  readHSB24,
  roundedDecode,
  swatchColour,
  twoDecimalDecode,
} from '@/utils/colourValues'
import { beamColour, kelvinToPercent, percentToKelvin } from '@/utils/light/kelvin'

describe('colour values', () => {
  // Each part is taken as a share of its range, rounded to two decimals, multiplied by 255 and
  // cut. Hue 120 is 0.33, hence 84, and 84 × 256 + 255 is 21759. Category 53 adds a brightness
  // byte, but only when given as a number, not as text.
  test.each([
    [120, 100, 100, 29, '21759'],
    [240, 50, 10, 29, '43647'],
    [360, 100, 100, 29, '65535'],
    [200, 46, 100, 29, '36469'],
    [120, 100, 100, '53', '21759'],
    [120, 100, 100, 53, '5570559'],
    [240, 100, 50, 53, '11206527'],
    [240, 100, 80, 53, '11206604'],
  ])('{%i, %i, %i} for category %j is %s', (h, s, b, category, value) => {
    expect(colourValue({ h, s, b }, category)).toBe(value)
  })

  // Shifting by 8 leaves the hue byte: 45° goes up to 0.13 and gives 33, while 27° goes down to
  // 0.07 and gives 17.
  test('a quotient is rounded as it is stored, not as it is written', () => {
    // 45° is exactly 0.125; 27° and 63° lie just below 0.075 and 0.175.
    expect([45, 135, 27, 63].map((h) => colorHS16({ h, s: 0 }) >> 8)).toEqual([33, 96, 17, 43])
  })

  // Byte 254 is 0.996 of the circle, 358 when cut, but two decimals make it 1 and so 360. Byte 89
  // gives 125 by decimals because 0.35 × 360 lies just below 126 in floating point.
  test.each([
    [84, 118, 118],
    [89, 125, 125],
    [170, 240, 241],
    [200, 282, 280],
    [254, 358, 360],
  ])('hue byte %i is %i exactly and %i by two decimals', (byte, exact, byDecimals) => {
    expect([exactDecode(byte, 360), twoDecimalDecode(byte, 360)]).toEqual([exact, byDecimals])
  })

  test('values are read back, whatever they hold', () => {
    // The lowest byte is 127, or 49.8 percent, which is cut to 49 here and rounded to 50 below.
    expect(readHSB24('11206527')).toEqual({ h: 240, s: 100, b: 49 })
    expect(readHSB24('11206527', exactDecode, roundedDecode).b).toBe(50)
    expect(atFullBrightness('11206527')).toBe('11206655')
    // Bits above the lower two bytes are ignored; 32896 is 0x8080, half of each range.
    expect(readHS16(String(0x30000 + 32896), twoDecimalDecode)).toEqual({ h: 180, s: 50, b: 100 })
    expect(readHS16('red')).toEqual({ h: 0, s: 0, b: 100 })
  })

  // In category 29 a swatch ignores saturation: 21504 has a saturation byte of 0 and looks like
  // 21759.
  test.each([
    ['', 29, 'transparent'],
    ['21759', 29, '#09ff00'],
    ['21504', 29, '#09ff00'],
    ['65407', 53, '#800000'],
  ])('the swatch of "%s" in category %i is %s', (value, category, colour) => {
    expect(swatchColour(value, category)).toBe(colour)
  })
})

describe('conversions', () => {
  test.each([
    [30, 100, 100, 'ff8000'],
    [200, 50, 80, '66aacc'],
    [0, 0, 50, '808080'],
    [360, 100, 100, 'ff0000'],
    [361, 100, 100, '000000'],
  ])('{%i, %i, %i} is %s', (h, s, b, hex) => {
    expect(rgbToHex(HSBToRGB({ h, s, b }))).toBe(hex)
  })

  test('every hue survives the way to red, green and blue and back', () => {
    // The loop stops before 360, which is the same red as 0 and would come back as 0.
    for (let h = 0; h < 360; h++) {
      expect(rgb2hsv(HSBToRGB({ h, s: 100, b: 100 }))).toEqual({ h, s: 100, v: 100 })
    }
    expect(rgbaToHsb(10, 200, 100)).toEqual({ h: 148, s: 95, b: 78 })
    expect(rgbaToHsb(0, 0, 0)).toEqual({ h: 0, s: 0, b: 0 })
  })

  test('colour temperature', () => {
    const bounds = { min: 2700, max: 6500 }
    expect(kelvinToPercent(4000, bounds)).toBe(34)
    // Whole percents are coarse: 34 leads back to 3992, not 4000.
    expect([34, 50, 100].map((percent) => percentToKelvin(percent, bounds))).toEqual([3992, 4600, 6500])
    // Equal bounds must give 0, not the NaN of 0 / 0.
    expect(kelvinToPercent(4000, { min: 4000, max: 4000 })).toBe(0)
    expect([6000, 6001, 6500, 6501].map(beamColour)).toEqual(['#FFB600', '#C3D3FD', '#C3D3FD', '#0098FF'])
  })
})
