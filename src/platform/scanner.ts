import { openDialog } from './feedback'

/** The text of a QR code held before the camera or, with `album`, found in a picture; nothing when cancelled. */
export async function scanCode({ album = true } = {}) {
  const text = await openDialog({ kind: 'scanner', album })
  return typeof text === 'string' ? text : undefined
}
