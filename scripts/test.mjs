// Types, lint and all tests. With --quick, only the tests that need no browser.
import { installBrowser } from './browser.mjs'
import { installPackages, run } from './setup.mjs'

const isQuick = process.argv[2] === '--quick'
const filters = isQuick ? ['--project', 'unit', ...process.argv.slice(3)] : process.argv.slice(2)

installPackages()
if (!isQuick) installBrowser()
run('npm', ['run', 'types'])
run('npm', ['run', 'lint'])
run(process.execPath, ['node_modules/vitest/vitest.mjs', 'run', ...filters], { WHOLE_SUITE: '1' })
