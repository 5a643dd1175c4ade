import { type Mood, moods, palette } from './palette'
import { circle, faded, gradient, halo, icon, type Picture, placed, rect, shape, svg, times } from './shapes'

/** A bare icon. */
export const glyph = (path: string, colour = palette.grey) => svg(24, 24, icon(path, 12, 12, 24, colour), 5)

/** An icon on a disc, or on a rounded square. */
export function badge(
  path: string,
  background = palette.accent,
  colour = palette.white,
  { square = false } = {},
) {
  return svg(48, 48, [rect(0, 0, 48, 48, square ? 13 : 24, background), icon(path, 24, 24, 27, colour)], 4)
}

/** A large picture for an empty page or a screen's head: an icon, or another picture, on soft discs. */
export function illustration(subject: string | Picture, colour = palette.accent) {
  const centre = subject.startsWith('<svg')
    ? placed(subject, 35, 35, 130)
    : [
        circle(100, 100, 54, colour),
        gradient('#FFFFFF55', '#FFFFFF00', (fill) => circle(100, 100, 54, fill)),
        icon(subject, 100, 100, 60, palette.white),
      ]
  const discs = [
    faded(0.1, circle(100, 100, 94, colour)),
    faded(0.14, circle(100, 100, 74, colour)),
    faded(0.45, circle(172, 42, 6, colour), circle(22, 146, 4, colour)),
  ]
  return svg(200, 200, [discs, centre], 3)
}

/** A calm landscape for a background or a cover; an icon takes the sun's place, `false` leaves it empty. */
export function backdrop(mood: Mood, width = 750, height = 1334, path?: string | false) {
  const [top, foot, hills] = moods[mood]
  const unit = Math.min(width, height)
  const [sunX, sunY] = [width * 0.74, height * 0.4]
  const hill = (index: number) => {
    const level = height * (0.68 + index * 0.1)
    const swing = unit * (index % 2 ? -0.09 : 0.11)
    const crest = `M0 ${level}Q${width * 0.22} ${level - swing} ${width * 0.5} ${level}T${width} ${level - swing / 3}`
    return faded(0.22 + index * 0.14, shape(`${crest}V${height}H0Z`, hills))
  }
  return svg(width, height, [
    gradient(top, foot, (fill) => rect(0, 0, width, height, 0, fill)),
    faded(0.5, halo(sunX, sunY, unit * 0.5, foot)),
    path
      ? faded(0.9, icon(path, sunX, sunY, unit * 0.36, palette.white))
      : path !== false && faded(0.35, circle(sunX, sunY, unit * 0.1, palette.cream)),
    times(3, hill),
  ])
}
