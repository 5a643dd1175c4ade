// Plain JavaScript without imports from packages: this runs before anything is installed.
import { spawnSync } from 'node:child_process'
import { existsSync, lstatSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const projectRoot = fileURLToPath(new URL('..', import.meta.url))

/** Runs a command in the project's folder and returns whether it succeeded. */
export function succeeds(command, args, environment = {}) {
  const { status } = spawnSync(command, args, {
    cwd: projectRoot,
    stdio: 'inherit',
    env: { ...process.env, ...environment },
    // npm is a batch file there.
    shell: process.platform === 'win32' && command === 'npm',
  })
  return status === 0
}

/** Runs a command and ends this program when it fails. */
export function run(command, args, environment) {
  if (!succeeds(command, args, environment)) process.exit(1)
}

const readJson = (...path) => JSON.parse(readFileSync(join(projectRoot, ...path), 'utf8'))

function isInstalled([name, version]) {
  const path = ['node_modules', name, 'package.json']
  return existsSync(join(projectRoot, ...path)) && readJson(...path).version === version
}

/** Installs the packages, unless all are there or node_modules is a link to a folder kept elsewhere. */
export function installPackages() {
  if (lstatSync(join(projectRoot, 'node_modules'), { throwIfNoEntry: false })?.isSymbolicLink()) return
  const { dependencies, devDependencies } = readJson('package.json')
  if (Object.entries({ ...dependencies, ...devDependencies }).every(isInstalled)) return

  console.log('Installing packages …')
  run('npm', ['ci', '--include=dev'])
}
