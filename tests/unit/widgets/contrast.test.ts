/*
 * Computes the contrast of the theme colours as WCAG defines it and holds every theme to it, with
 * at least 4.5 for text and 3 for grey pictures. Each colour becomes a luminance, and a pair of
 * luminances becomes a ratio.
 */
import { expect, test } from 'vitest'
import { padColours, phoneColours } from '@/utils/themeColours'
import { palette } from '../../../pictures/kit'

function luminance(hex: string) {
  // Needs the form #rrggbb. Green, channel 1, is read from characters 3 and 4; a short #fff would
  // leave blue empty and give NaN, which fails the checks.
  return [0.2126, 0.7152, 0.0722].reduce((sum, weight, channel) => {
    const share = parseInt(hex.slice(1 + 2 * channel, 3 + 2 * channel), 16) / 255
    return sum + weight * (share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4)
  }, 0)
}

function contrast(one: string, other: string) {
  // Black on white gives 1.05 / 0.05 = 21, equal colours give 1, and the order of the two does not
  // matter.
  const lights = [one, other].map((colour) => luminance(colour) + 0.05)
  return Math.max(...lights) / Math.min(...lights)
}

const themes = Object.entries({
  ...padColours,
  'phone light': phoneColours.light,
  'phone dark': phoneColours.dark,
})
const TEXTS = ['text', 'text-soft', 'text-hint', 'accent-text', 'danger', 'success'] as const

test.each(themes)('every text can be read on every background of the theme %s', (_name, colours) => {
  for (const ground of ['page-bg', 'surface', 'surface-muted', 'accent-soft'] as const) {
    // Soft checks go on after a failure, so one run lists all pairs that are too weak.
    for (const text of TEXTS)
      expect
        .soft(contrast(colours[text], colours[ground]), `${text} on ${ground}`)
        .toBeGreaterThanOrEqual(4.5)
  }
  expect(contrast(colours['on-accent'], colours.accent)).toBeGreaterThanOrEqual(4.5)
})

test.each(themes)('a grey picture can be seen on every card of the theme %s', (_name, colours) => {
  // On a dark theme's keys, a filter brightens it.
  const grounds =
    colours['color-scheme'] === 'dark' ? (['surface'] as const) : (['surface', 'surface-muted'] as const)
  for (const ground of grounds)
    expect.soft(contrast(palette.grey, colours[ground]), ground).toBeGreaterThanOrEqual(3)
})
