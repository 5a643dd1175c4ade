import { renderAsync } from '@resvg/resvg-js'
import type { Picture } from './kit'

/** No fonts are loaded, so that every machine draws the same pixels. */
export async function renderPng(picture: Picture) {
  const image = await renderAsync(picture, { font: { loadSystemFonts: false } })
  return image.asPng()
}
