import { realSettings } from '../bridge/settings'
import { defaultSettings, type Settings } from '../src/settings'
import { givenSettings } from './environment'

async function simulate(given: Partial<Settings>, callsToPhones: boolean) {
  const { startSimulator } = await import('../simulator')
  const usual = new URL(defaultSettings.cloudUrl)
  const simulator = await startSimulator({
    port: Number(usual.port),
    search: true,
    clock: true,
    callsToPhones,
  })
  const { phone, password } = simulator.accounts.admin
  const where = simulator.url === usual.origin ? '' : `SIMULATOR_URL=${simulator.url} `
  return {
    // The simulator reads the same object, so both sides use a key that is given.
    settings: Object.assign(simulator.settings, given),
    hints: [`Account   ${phone}`, `Password  ${password}`, '', `The home is simulated: ${where}npm run sim`],
  }
}

/** The settings for the cloud that APP_CLOUD_URL names, else for a simulator that is started now. */
export async function startBackend({ callsToPhones = false } = {}) {
  const given = givenSettings()
  return given.cloudUrl
    ? { settings: realSettings(given), hints: [`Cloud     ${new URL(given.cloudUrl).host}`] }
    : simulate(given, callsToPhones)
}
