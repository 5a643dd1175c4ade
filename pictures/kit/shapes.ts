/** SVG markup. Lists nest freely, and `false` leaves a part out. */
export type Shapes = string | false | Shapes[]

/** A whole SVG document; its width and height are the pixels of the file. */
export type Picture = string

const markup = (shapes: Shapes): string =>
  Array.isArray(shapes) ? shapes.map(markup).join('') : shapes || ''

/** A picture of `width` × `height` units, drawn at `scale` pixels to the unit. */
export const svg = (width: number, height: number, shapes: Shapes, scale = 1): Picture =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width * scale}" height="${height * scale}" viewBox="0 0 ${width} ${height}">${markup(shapes)}</svg>`

export const group = (attributes: string, ...shapes: Shapes[]) => `<g ${attributes}>${markup(shapes)}</g>`

export const faded = (opacity: number, ...shapes: Shapes[]) => group(`opacity="${opacity}"`, shapes)

export const moved = (x: number, y: number, scale: number, ...shapes: Shapes[]) =>
  group(`transform="translate(${x} ${y}) scale(${scale})"`, shapes)

export const turned = (degrees: number, x: number, y: number, ...shapes: Shapes[]) =>
  group(`transform="rotate(${degrees} ${x} ${y})"`, shapes)

export const rect = (x: number, y: number, width: number, height: number, radius: number, fill: string) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}"/>`

export const circle = (x: number, y: number, radius: number, fill: string) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}"/>`

export const ring = (x: number, y: number, radius: number, colour: string, width = 2) =>
  group(`stroke="${colour}" stroke-width="${width}"`, circle(x, y, radius, 'none'))

export const shape = (path: string, fill: string) => `<path d="${path}" fill="${fill}"/>`

export const line = (path: string, colour: string, width = 2) =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

/** An icon of `@mdi/js`, centred on a point. */
export const icon = (path: string, x: number, y: number, size: number, colour: string) =>
  moved(x - size / 2, y - size / 2, size / 24, shape(path, colour))

export const times = <T>(count: number, draw: (index: number) => T) =>
  Array.from({ length: count }, (_, index) => draw(index))

const idOf = (...parts: string[]) => parts.join('-').replace(/[^\w-]/g, '')

/** Shapes filled from top to bottom with a gradient; a colour may carry an alpha (`#RRGGBBAA`). */
export function gradient(top: string, bottom: string, draw: (fill: string) => Shapes) {
  const id = idOf('down', top, bottom)
  const stops = `<stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/>`
  return `<linearGradient id="${id}" x2="0" y2="1">${stops}</linearGradient>${markup(draw(`url(#${id})`))}`
}

/** A soft round light. */
export function halo(x: number, y: number, radius: number, colour: string) {
  const id = idOf('halo', colour)
  const stops = `<stop offset=".2" stop-color="${colour}" stop-opacity=".8"/><stop offset="1" stop-color="${colour}" stop-opacity="0"/>`
  return `<radialGradient id="${id}">${stops}</radialGradient>${circle(x, y, radius, `url(#${id})`)}`
}

/** One picture inside another, fitted into a box. */
export const placed = (picture: Picture, x: number, y: number, width: number, height = width) =>
  picture.replace(/ width="[^"]*" height="[^"]*"/, ` x="${x}" y="${y}" width="${width}" height="${height}"`)
