import { existsSync, readdirSync } from 'node:fs'
import { join, relative, sep } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import type { Picture, Recipe } from './kit'

export const projectRoot = fileURLToPath(new URL('..', import.meta.url))

/** Every file below a folder, by its path from there with forward slashes. */
export function filesBelow(directory: string) {
  if (!existsSync(directory)) return []
  return readdirSync(directory, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => relative(directory, join(entry.parentPath, entry.name)).split(sep).join('/'))
    .sort()
}

export async function readRecipe(name: string, root = projectRoot): Promise<Recipe> {
  const file = pathToFileURL(join(root, 'pictures/recipes', name)).href
  const recipe: { default: Recipe[] } = await import(file)
  return recipe.default.flat()
}

/** The pictures of all recipes by path, and a message for each path that is drawn twice. */
export async function collectPictures(root = projectRoot) {
  const pictures = new Map<string, Picture>()
  const sources = new Map<string, string>()
  const clashes: string[] = []
  for (const name of filesBelow(join(root, 'pictures/recipes')).filter((file) => file.endsWith('.ts'))) {
    for (const { path, picture } of await readRecipe(name, root)) {
      if (sources.has(path)) {
        clashes.push(`/static/${path} is drawn by both ${sources.get(path)} and ${name}.`)
        continue
      }
      pictures.set(path, picture)
      sources.set(path, name)
    }
  }
  return { pictures, clashes }
}
