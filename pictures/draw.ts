import { createHash } from 'node:crypto'
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { collectPictures, filesBelow, projectRoot } from './collect'
import type { Picture } from './kit'
import { renderPng } from './render'

function readHashes(file: string): Record<string, string> {
  try {
    return JSON.parse(readFileSync(file, 'utf8'))
  } catch {
    return {}
  }
}

function write(file: string, content: string | Buffer) {
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, content)
}

async function bytesOf(path: string, source: Picture | Buffer) {
  if (typeof source !== 'string') return source
  // A web view tells a picture's format by its bytes, so a name ending in ".jpg" may hold a PNG.
  return renderPng(source).catch((cause: unknown) => {
    throw new Error(`/static/${path} can't be drawn.`, { cause })
  })
}

/**
 * Brings `public/static` up to date with the recipes and the files of `static/`, which win.
 * Returns the paths that it wrote, and the clashes between recipes, of which the first was drawn.
 */
export async function drawPictures(root = projectRoot) {
  const output = join(root, 'public/static')
  const hashFile = join(root, '.cache/pictures.json')
  const { pictures, clashes } = await collectPictures(root)
  const sources = new Map<string, Picture | Buffer>(pictures)
  for (const path of filesBelow(join(root, 'static')))
    sources.set(path, readFileSync(join(root, 'static', path)))

  const present = new Set(filesBelow(output))
  for (const path of present) if (!sources.has(path)) rmSync(join(output, path), { force: true })

  const hashes = readHashes(hashFile)
  const written: string[] = []
  for (const [path, source] of sources) {
    const hash = createHash('sha1').update(source).digest('hex')
    if (present.has(path) && hashes[path] === hash) continue
    write(join(output, path), await bytesOf(path, source))
    hashes[path] = hash
    written.push(path)
  }
  if (written.length > 0) write(hashFile, JSON.stringify(hashes))
  return { written, clashes }
}
