/*
 * Checks the arithmetic behind sliders and number fields: from a position, a key or typed text to
 * a value on a scale, and from a value back to the knob's place.
 */
import { expect, test } from 'vitest'
import { numberText, typedNumber } from '@/utils/numberEntry'
import { fractionOf, valueAfterKey, valueAtPosition } from '@/utils/sliderScale'

const percent = { min: 0, max: 100 }
const kelvin = { min: 2700, max: 6500 }
const metres = { min: 0.5, max: 6, step: 0.1 }

// The expected values follow whole percents of the travel: 100 of 275 is 36 %, and 2700 + 0.36 ×
// 3800 = 4068. Without any travel the lowest value results.
test.each([
  [150, 300, percent, 50],
  [301, 300, percent, 100],
  [-5, 300, percent, 0],
  [1, 300, percent, 0],
  [2, 300, percent, 1],
  [87, 300, percent, 28],
  [150, 300, { min: 0, max: 255 }, 127],
  [100, 275, kelvin, 4068],
  [98, 300, metres, 2.3],
  [10, 0, kelvin, 2700],
  [10, -25, kelvin, 2700],
  [10, 300, { min: 7, max: 7 }, 7],
])('%i px of %i on %j is %d', (position, travel, scale, value) =>
  expect(valueAtPosition(position, travel, scale)).toBe(value),
)

test('a knob stays on its track whatever the value', () => {
  expect([-1, 25, 500, NaN].map((value) => fractionOf(value, percent))).toEqual([0, 0.25, 1, 0])
  expect(fractionOf(7, { min: 7, max: 7 })).toBe(0)
})

test.each([
  ['ArrowRight', 2700, kelvin, 2738],
  ['ArrowLeft', 2710, kelvin, 2700],
  ['ArrowUp', 0.7, metres, 0.8],
  ['PageDown', 50, percent, 40],
  ['End', 1, metres, 6],
  ['Tab', 1, metres, undefined],
])('%s leads from %d on %j to %s', (key, from, scale, to) => expect(valueAfterKey(key, from, scale)).toBe(to))

test('typed numbers are read by the step, and refused or clamped at the bounds', () => {
  expect(['4.56', '7', '0.4', '1x'].map((text) => typedNumber(text, metres))).toEqual([
    4.6,
    undefined,
    undefined,
    undefined,
  ])
  // Whole steps cut off the rest, so 12.7 becomes 12, whereas 4.56 above was rounded to 4.6.
  expect(typedNumber('12.7', { ...percent, step: 1 })).toBe(12)
  expect(typedNumber('7', metres, 'clamp')).toBe(6)
  expect(numberText(6, metres)).toBe('6.0')
})
