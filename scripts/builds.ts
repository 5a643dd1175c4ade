import { execFile } from 'node:child_process'
import { createHash } from 'node:crypto'
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
} from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'

export const projectRoot = fileURLToPath(new URL('..', import.meta.url))

/** The mode "test" adds src/testHook.ts; only a development build has Vue's warnings. */
const kinds = {
  production: { NODE_ENV: 'production', flags: [] },
  bench: { NODE_ENV: 'production', flags: ['--mode', 'test'] },
  test: { NODE_ENV: 'development', flags: ['--mode', 'test', '--minify', 'false'] },
}

export type BuildKind = keyof typeof kinds

const SOURCES = ['src', 'public', 'index.html', 'vite.config.ts', 'package-lock.json']
const KEPT_BUILDS = 3

async function runTool(args: string[], environment = {}) {
  try {
    await promisify(execFile)(process.execPath, args, {
      cwd: projectRoot,
      env: { ...process.env, ...environment },
    })
  } catch (error) {
    const { stdout, stderr } = error as { stdout: string; stderr: string }
    throw new Error(`The build failed.\n${stdout}${stderr}`)
  }
}

const hashOf = (content: string | Buffer) => createHash('sha1').update(content).digest('hex')

function stampsOf(path: string): string[] {
  const stats = statSync(path, { throwIfNoEntry: false })
  if (stats?.isDirectory()) return readdirSync(path).flatMap((name) => stampsOf(join(path, name)))
  return stats ? [`${path} ${hashOf(readFileSync(path))}`] : []
}

function removeOldBuilds(shelf: string) {
  const builds = readdirSync(shelf).map((name) => join(shelf, name))
  builds.sort((one, other) => statSync(other).mtimeMs - statSync(one).mtimeMs)
  for (const build of builds.slice(KEPT_BUILDS)) rmSync(build, { recursive: true, force: true })
}

/**
 * The folder of a build of the sources as they are now, made only when they changed.
 * Each state has a folder of its own, so a new build never pulls files from under a running app.
 */
export async function currentBuild(kind: BuildKind) {
  await runTool(['--import', 'tsx', 'scripts/drawPictures.ts'])

  const stamps = SOURCES.flatMap((source) => stampsOf(join(projectRoot, source)))
  const shelf = join(projectRoot, '.cache/builds', kind)
  const folder = join(shelf, hashOf(stamps.join('\n')).slice(0, 12))
  if (existsSync(folder)) {
    // Counts as new again, so that it isn't the next to be removed.
    utimesSync(folder, new Date(), new Date())
    return folder
  }

  const { NODE_ENV, flags } = kinds[kind]
  const draft = `${folder}-${process.pid}`
  mkdirSync(shelf, { recursive: true })
  await runTool(
    ['node_modules/vite/bin/vite.js', 'build', '--outDir', draft, '--logLevel', 'warn', ...flags],
    {
      NODE_ENV,
    },
  )
  if (existsSync(folder)) rmSync(draft, { recursive: true })
  else renameSync(draft, folder)
  removeOldBuilds(shelf)
  return folder
}
