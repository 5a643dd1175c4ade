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
try {
  await import(pathToFileURL(join(projectRoot, program)).href)
} catch (error) {
  // An error thrown on purpose says what to do about it. Any other is a fault of ours and needs its stack.
  console.error([Error, SyntaxError].includes(error.constructor) ? error.message : error)
  process.exit(1)
}
