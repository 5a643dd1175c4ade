/*
 * Draws wall panels, gateways and an infrared hub on a square of 96 units. The shapes follow from
 * the look alone and are listed from back to front. Rows of keys, lamps and ports are placed by a
 * step times an index, and what belongs to them uses the same step to stay in line.
 */
import { mdiHomeOutline, mdiRemoteTv, mdiWifi } from '@mdi/js'
import { circle, faded, icon, line, palette, rect, ring, times } from '../kit'
import { box, disc, displayPlate, type Drawing, EDGE, GLASS, glass, keys, slits } from './parts'

export const wallPanel: Drawing = ({ accent }) => [
  box(13, 13, 70, 70, 12),
  times(3, (index) => [box(20 + index * 19, 20, 18, 56, 4), rect(26 + index * 19, 52, 6, 18, 3, accent)]),
]

export const wifiPanel: Drawing = (look) => [displayPlate(mdiWifi, look), keys(71, look)]

/**
 * Both arcs start at the lower left of a circle around 48, 48: the scale covers three quarters of
 * it and the accent half, up to 66, 30, where the pointer aims too.
 */
export const knobPanel: Drawing = ({ accent }) => [
  box(13, 13, 70, 70, 13),
  line('M30 66A25.5 25.5 0 1 1 66 66', EDGE, 3),
  line('M30 66A25.5 25.5 0 0 1 66 30', accent, 3.4),
  circle(48, 48, 18, GLASS),
  line('M53 43L57 39', accent, 3),
]

export const ripplePanel: Drawing = ({ accent }) => [
  box(13, 13, 70, 70, 13),
  [27, 20, 13].map((radius, index) => faded(0.35 + index * 0.25, ring(48, 48, radius, accent, 2.4))),
  circle(48, 48, 6, accent),
]

export const rippleScreenPanel: Drawing = ({ accent, display }) => [
  box(13, 13, 70, 70, 13),
  glass(20, 20, 56, 36, 7),
  [13, 8].map((radius, index) => faded(0.45 + index * 0.35, ring(48, 38, radius, display, 1.8))),
  circle(48, 38, 3.4, display),
  times(3, (index) => [box(20 + index * 19.5, 61, 17, 15, 4), circle(28.5 + index * 19.5, 68.5, 2, accent)]),
]

/**
 * Strokes instead of text, so no font is needed: it reads 26 °C, the ring being the degree sign.
 */
export const digitalScreen: Drawing = ({ display }) => [
  box(8, 22, 80, 52, 10),
  glass(14, 28, 68, 40, 5),
  line('M24 38H35V48H24V58H35M53 38H42V58H53V48H42M73 44H67V58H73', display, 2.8),
  ring(61, 39, 2.2, display, 1.6),
]

export const screenGateway: Drawing = ({ accent, display, soft }) => [
  box(7, 18, 82, 60, 10),
  glass(12, 23, 72, 50, 6),
  rect(18, 29, 32, 38, 4, accent),
  icon(mdiHomeOutline, 34, 48, 22, palette.white),
  rect(54, 29, 24, 17, 4, soft),
  rect(54, 50, 24, 17, 4, display),
]

/**
 * Cables and ports share a step of 14; the first port starts at 22 and is 10 wide, so its cable
 * leaves at 27.
 */
export const wiredGateway: Drawing = ({ accent, deep }) => [
  times(4, (index) => line(`M${27 + index * 14} 70V82`, index % 2 ? palette.grey : deep, 3)),
  line('M74 32V13', palette.grey, 4),
  box(10, 29, 76, 43, 8),
  times(3, (index) => circle(22 + index * 8, 41, 2.4, accent)),
  slits(56, 38, 20, 2),
  times(4, (index) => glass(22 + index * 14, 55, 10, 10, 2)),
]

export const homeGateway: Drawing = ({ accent }) => [
  line('M21 54V22M75 54V22', palette.grey, 4),
  icon(mdiWifi, 48, 32, 32, accent),
  box(9, 52, 78, 26, 9),
  times(3, (index) => circle(23 + index * 9, 65, 2.6, accent)),
  line('M58 65H74', EDGE, 3),
]

export const infraredHub: Drawing = ({ on, accent, display }) => [
  on && line('M12 32Q5 48 12 64M84 32Q91 48 84 64', accent, 3),
  disc(48, 48, 32),
  circle(48, 48, 25, GLASS),
  ring(48, 48, 25, accent, 2.4),
  icon(mdiRemoteTv, 48, 48, 30, display),
]
