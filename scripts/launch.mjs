// Installs what is missing, then runs a TypeScript program: launch.mjs [--browser] PROGRAM [ARGUMENTS…]
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { installBrowser } from './browser.mjs'
import { installPackages, projectRoot } from './setup.mjs'

installPackages()
if (process.argv[2] === '--browser') {
  process.argv.splice(2, 1)
  installBrowser()
}

const [program] = process.argv.splice(2, 1)
const { register } = await import('tsx/esm/api')
register()
await import(pathToFileURL(join(projectRoot, program)).href)
