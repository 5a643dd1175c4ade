import { execFile } from 'node:child_process'
import { existsSync, mkdirSync, readdirSync, renameSync, rmSync, statSync, utimesSync } from 'node:fs'
import { basename, dirname, extname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { fingerprintOf } from './fingerprint'

export const projectRoot = fileURLToPath(new URL('..', import.meta.url))

/** The mode "test" adds src/testHook.ts; only a development build has Vue's warnings. */
const kinds = {
  production: { NODE_ENV: 'production', flags: [] },
  bench: { NODE_ENV: 'production', flags: ['--mode', 'test'] },
  test: { NODE_ENV: 'development', flags: ['--mode', 'test', '--minify', 'false'] },
}

type BuildKind = keyof typeof kinds

const SOURCES = ['src', 'public', 'index.html', 'vite.config.ts', 'scripts/vite', 'package-lock.json']
const KEPT_BUILDS = 3
const RENEWAL_PERIOD = 60_000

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

/** The builds in a cache folder, newest first. Each is named "<its sources' fingerprint>.<its own>". */
function buildsIn(cacheFolder: string) {
  const builds = readdirSync(cacheFolder).map((name) => join(cacheFolder, name))
  const timeOf = (build: string) => statSync(build, { throwIfNoEntry: false })?.mtimeMs ?? 0
  return builds.sort((one, other) => timeOf(other) - timeOf(one))
}

const remove = (build: string) => rmSync(build, { recursive: true, force: true })

/** Makes a build count as the newest, so that it isn't the next to be removed. */
const renew = (build: string) => utimesSync(build, new Date(), new Date())

function isIntact(build: string) {
  try {
    return extname(build) === `.${fingerprintOf(build)}`
  } catch {
    return false
  }
}

/** The other builds that are kept beside this one. A page that is still open may ask for their scripts. */
export const earlierBuilds = (build: string) => buildsIn(dirname(build)).filter((other) => other !== build)

/** Keeps a build for as long as this program serves it, however many others are made meanwhile. */
export function keepWhileServed(build: string) {
  setInterval(() => {
    try {
      renew(build)
    } catch {
      // It was removed, or the disk can no longer be written.
    }
  }, RENEWAL_PERIOD).unref()
}

/**
 * The folder of a build of the sources as they are now, made only when they changed or it is damaged.
 * Each state has a folder of its own, so a new build never pulls files from under a running app.
 */
export async function currentBuild(kind: BuildKind) {
  await runTool(['--import', 'tsx', 'scripts/drawPictures.ts'])

  const { NODE_ENV, flags } = kinds[kind]
  // Builds may run side by side: each has a folder of its own, so none has to wait for Vite's lock.
  const vite = ['node_modules/vite/bin/vite.js', 'build', '--bypass-lock', '--logLevel', 'warn', ...flags]
  return cachedBuild(
    join(projectRoot, '.cache/builds', kind),
    fingerprintOf(projectRoot, SOURCES),
    (folder) => runTool([...vite, '--outDir', folder], { NODE_ENV }),
  )
}

/** The cached build of this state of the sources. `make` fills a new folder when there is no intact one. */
export async function cachedBuild(
  cacheFolder: string,
  state: string,
  make: (folder: string) => Promise<void>,
) {
  mkdirSync(cacheFolder, { recursive: true })
  for (const build of buildsIn(cacheFolder).filter((build) => basename(build).startsWith(`${state}.`))) {
    if (isIntact(build)) {
      renew(build)
      return build
    }
    remove(build)
  }

  const draft = join(cacheFolder, `${state}-${process.pid}`)
  await make(draft)
  const build = join(cacheFolder, `${state}.${fingerprintOf(draft)}`)
  if (existsSync(build)) remove(draft)
  else renameSync(draft, build)
  buildsIn(cacheFolder).slice(KEPT_BUILDS).forEach(remove)
  return build
}
