import { palette, type Theme, themes } from './palette'
import { type Picture, times } from './shapes'
import { glyph } from './styles'

/** Pictures by the text that takes the place of the next `*` in their name. */
export type Variants = { [text: string]: Picture | Variants }

/** Pictures with their paths below `/static`. */
export type Recipe = { path: string; picture: Picture }[]

function expand(name: string, drawing: Picture | Variants): Recipe {
  const isSingle = typeof drawing === 'string'
  if (isSingle === name.includes('*')) throw new Error(`"${name}" needs one * for each level of variants.`)
  if (isSingle) return [{ path: /\.(png|jpe?g)$/.test(name) ? name : `${name}.png`, picture: drawing }]
  return Object.entries(drawing).flatMap(([text, variant]) => expand(name.replace('*', text), variant))
}

/** The pictures of one folder below `/static`; a name without an ending gets ".png". */
export const folder = (directory: string, pictures: Variants): Recipe =>
  Object.entries(pictures).flatMap(([name, drawing]) => expand(`${directory}/${name}`, drawing))

/** "on" and "off": an icon in the accent colour and in grey, or whatever a function draws. */
export function onOff(subject: string | ((on: boolean) => Picture | Variants)): Variants {
  if (typeof subject !== 'string') return { on: subject(true), off: subject(false) }
  return { on: glyph(subject, palette.accent), off: glyph(subject) }
}

/** One variant for each pad theme, by its name. */
export const perTheme = (draw: (theme: Theme) => Picture | Variants): Variants =>
  Object.fromEntries(themes.map((theme) => [theme.name, draw(theme)]))

/** Variants numbered from `from`, padded with zeros to `digits`. */
export function numbered(pictures: (Picture | Variants)[], { from = 1, digits = 1 } = {}): Variants {
  const numbers = times(pictures.length, (index) => String(from + index).padStart(digits, '0'))
  return Object.fromEntries(pictures.map((picture, index) => [numbers[index], picture]))
}
