import type { Locator } from 'playwright-core'
import type { Control } from '../../simulator'
import { drag, expect, type App } from '../kit'

export const slider = (app: App, name: string) => app.role('slider', name)

export const expectValue = (control: Locator, value: number) =>
  expect(control).toHaveAttribute('aria-valuenow', String(value))

/** Where a position of a ring lies, as fractions of the ring's size. */
function onRing(position: number) {
  const angle = (position / 100) * 2 * Math.PI
  return { x: 0.5 - 0.425 * Math.sin(angle), y: 0.5 + 0.425 * Math.cos(angle) }
}

export const turnRing = (ring: Locator, from: number, to: number, release = true) =>
  drag(ring, { from: onRing(from), to: onRing(to), release })

export const dragToEnd = (strip: Locator) => drag(strip, { to: { x: 1.02 } })

/** The values sent since the last call, once every reply is there. */
export async function takeSent(
  app: App,
  control: Control,
  operation: 'controlDevice' | 'controlDeviceBack' = 'controlDevice',
) {
  await app.settle()
  const values = control.requests(operation).map(({ fields }) => fields.value)
  control.clearRequests()
  return values
}
