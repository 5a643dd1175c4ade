import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'

const hashOf = (content: string | Buffer) => createHash('sha1').update(content).digest('hex')

function stampsOf(root: string, path: string): string[] {
  const file = join(root, path)
  const stats = statSync(file, { throwIfNoEntry: false })
  if (stats?.isDirectory()) return readdirSync(file).flatMap((name) => stampsOf(root, join(path, name)))
  return stats ? [`${path} ${hashOf(readFileSync(file))}`] : []
}

/** A short text that changes with any name or content of these files and folders under `root`. */
export const fingerprintOf = (root: string, paths = ['.']) =>
  hashOf(paths.flatMap((path) => stampsOf(root, path).sort()).join('\n')).slice(0, 12)
