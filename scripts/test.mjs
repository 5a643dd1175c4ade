import { installBrowser } from './browser.mjs'
import { installPackages, run } from './setup.mjs'

installPackages()
installBrowser()
run('npm', ['run', 'types'])
run('npm', ['run', 'lint'])
run(process.execPath, ['node_modules/vitest/vitest.mjs', 'run', ...process.argv.slice(2)], {
  WHOLE_SUITE: '1',
})
