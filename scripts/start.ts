// Serves the app: against the simulator, or against the real cloud that APP_CLOUD_URL names.
import { startBridge } from '../bridge'
import { realSettings } from '../bridge/settings'
import { defaultSettings } from '../src/settings'
import { currentBuild } from './builds'
import { givenSettings } from './environment'

// The browser keeps the app's storage by address, so the port is the same whenever it is free.
const port = Number(process.env.PORT || 8160)
const given = givenSettings()

async function simulate() {
  const { startSimulator } = await import('../simulator')
  const usual = new URL(defaultSettings.cloudUrl)
  const simulator = await startSimulator({ port: Number(usual.port), search: true, clock: true })
  const { phone, password } = simulator.accounts.admin
  const where = simulator.url === usual.origin ? '' : `SIMULATOR_URL=${simulator.url} `
  return {
    // The simulator reads the same object, so both sides use a key that is given.
    settings: Object.assign(simulator.settings, given),
    hints: [`Account   ${phone}`, `Password  ${password}`, '', `The home is simulated: ${where}npm run sim`],
  }
}

console.log('Building the app …')
const root = await currentBuild('production')
const { settings, hints } = given.cloudUrl
  ? { settings: realSettings(given), hints: [`Cloud     ${new URL(given.cloudUrl).host}`] }
  : await simulate()
const { url } = await startBridge({ root, settings, port })

console.log(['', `Open      ${url}`, ...hints, 'Ctrl+C stops it.', ''].join('\n  '))
