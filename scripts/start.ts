// Serves the app: against the simulator, or against the real cloud that APP_CLOUD_URL names.
// With `--host [ADDRESS]` it serves the home's paired phones in place of this machine's browser.
import { join } from 'node:path'
import { startBridge } from '../bridge'
import { startBackend } from './backend'
import { currentBuild, earlierBuilds, keepWhileServed } from './builds'
import { givenPort, stateFolder } from './environment'
import { hostOption, openForPhones } from './phones'

// The reader of its messages may leave, and a log's disk may fill up. The phones need the app all the same.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {})

const host = hostOption(process.argv.slice(2))
// The browser keeps the app's storage by address, so the port is the same whenever it is free.
const port = givenPort(8160)
console.log('Building the app …')
const root = await currentBuild('production')
keepWhileServed(root)
const phones = host === undefined ? undefined : await openForPhones(root, host)
const { settings, hints } = await startBackend({ callsToPhones: phones?.isOnNetwork })
const earlierRoots = earlierBuilds(root)
const { url } = await startBridge({
  root,
  earlierRoots,
  settings,
  port,
  entrance: phones?.entrance,
  keptNotices: phones?.keptNotices ?? { file: join(stateFolder(), 'notices-here.json'), household: '' },
})

const wayIn = phones?.invitation() ?? [`Open      ${url}`]
console.log(['', ...wayIn, ...hints, 'Ctrl+C stops it.', ''].join('\n  '))
