/*
 * Renders the pictures of one recipe file and lays them out in a grid, so that they can be judged
 * together. The grid is drawn twice, on white above and on the night colour below, and saved as
 * one image under screenshots.
 */
import { existsSync, mkdirSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { projectRoot, readRecipe } from './collect'
import { palette, rect, svg } from './kit'
import { renderPng } from './render'

const SHEET_WIDTH = 1600
const GAP = 12

/** Saves the pictures of one recipe file, in their order, on a light and on a dark background. */
export async function drawContactSheet(recipeName: string, pathPart = '') {
  // Accepts "lock", "lock.ts" or a whole path to the file.
  const name = basename(recipeName, '.ts')
  if (!existsSync(join(projectRoot, 'pictures/recipes', `${name}.ts`))) {
    throw new Error(`There is no pictures/recipes/${name}.ts`)
  }
  const entries = (await readRecipe(`${name}.ts`)).filter(({ path }) => path.includes(pathPart))
  // 40 pictures give √88 ≈ 9.4, so 10 columns with cells of 160, four rows, and a sheet 1280 high
  // for both halves.
  const columns = Math.max(5, Math.ceil(Math.sqrt(entries.length * 2.2)))
  const cell = SHEET_WIDTH / columns
  // At least one row is kept, since a pathPart that matches nothing would otherwise give a sheet
  // without height.
  const height = Math.ceil(Math.max(1, Math.ceil(entries.length / columns)) * cell)
  const images = await Promise.all(entries.map(({ picture }) => renderPng(picture)))
  const half = (top: number, background: string) => [
    rect(0, top, SHEET_WIDTH, height, 0, background),
    images.map((png, index) => {
      const x = (index % columns) * cell + GAP / 2
      const y = top + Math.floor(index / columns) * cell + GAP / 2
      const source = `data:image/png;base64,${png.toString('base64')}`
      return `<image x="${x}" y="${y}" width="${cell - GAP}" height="${cell - GAP}" href="${source}"/>`
    }),
  ]
  const sheet = svg(SHEET_WIDTH, height * 2, [half(0, palette.white), half(height, palette.night)])
  const file = join(projectRoot, 'screenshots', `pictures-${name}.png`)
  mkdirSync(join(projectRoot, 'screenshots'), { recursive: true })
  writeFileSync(file, await renderPng(sheet))
  return file
}
