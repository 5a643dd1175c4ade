/*
 * Checks the geometry of round controls. Points are taken from the centre, with y pointing down,
 * and become a position from 0 to 100 on a ring or a hue and saturation on a wheel.
 */
import { expect, test } from 'vitest'
import {
  heldAtEnds,
  hueAtPosition,
  positionOfHue,
  ringPosition,
  wheelColour,
  wheelPoint,
} from '@/utils/geometry'

// Positions start at the bottom and run clockwise, so a point just right of the bottom is already
// at 100.
test.each([
  [0, 1, 0],
  [-1, 0, 25],
  [0, -1, 50],
  [1, 0, 75],
  [0.01, 1, 100],
])('(%f, %f) lies at position %i of a ring', (x, y, position) => {
  expect(ringPosition({ x, y })).toBe(position)
})

// Each position is judged against the value held so far: from 98 to 2 it sticks at 100, 49 doesn't
// free it, and 50 does.
test.each([
  ['stays full beyond the bottom', [98, 2, 30, 49], 100],
  ['is caught up at the top', [98, 2, 50], 50],
  ['comes back from full', [98, 2, 99], 99],
  ['stays dark beyond the bottom', [2, 98, 60], 0],
  ['is caught up from dark', [2, 98, 49], 49],
  ['follows a leap', [90, 2], 2],
])('a ring with ends %s', (_, positions, value) => {
  expect(positions.reduce((from, to) => heldAtEnds(from, to))).toBe(value)
})

test('the hue ring has its hues where the wheel has them', () => {
  for (const h of [0, 90, 180, 270]) {
    // The bottom can read as 0 or 100, and the remainder makes both 0.
    const position = ringPosition(wheelPoint({ h, s: 100, b: 100 })) % 100
    expect([positionOfHue(h), hueAtPosition(position)]).toEqual([position, h])
  }
  expect(positionOfHue(120)).toBe(42)
})

test.each([
  [0, 0, 360, 0],
  [0.5, 0, 360, 50],
  [0, -1, 90, 100],
  [-3, 3, 225, 100],
])('the wheel at (%f, %f) has hue %i and saturation %i', (x, y, h, s) => {
  expect(wheelColour({ x, y })).toEqual({ h, s, b: 100 })
})
