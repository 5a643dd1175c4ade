import { homedir } from 'node:os'
import { join } from 'node:path'
import { loadEnv } from 'vite'
import { checkSettings, settingsFromEnvironment, unknownVariables } from '../bridge/settings'
import { projectRoot } from './builds'

/** The variables that begin like this, from the environment or the file `.env`. */
export const givenVariables = (beginnings: string[]) => loadEnv('production', projectRoot, beginnings)

/** Not in the project's folder, where a clean-up or a new clone would unpair every phone. */
export const stateFolder = () =>
  givenVariables(['STATE_DIR']).STATE_DIR || join(homedir(), '.velmora-tarvoli')

/** Throws an error that names a setting which can't be used. */
export function givenSettings() {
  const variables = givenVariables(['APP_'])
  for (const name of unknownVariables(variables)) {
    console.error(`${name} is no setting and changes nothing: src/settings.ts lists them.`)
  }
  const given = settingsFromEnvironment(variables)
  checkSettings(given)
  return given
}

/** Throws an error when PORT is none. */
export function givenPort(usual: number) {
  const { PORT } = givenVariables(['PORT'])
  const port = Number(PORT || usual)
  if (Number.isInteger(port) && port >= 0 && port < 65536) return port
  throw new Error(`PORT must be a number up to 65535, and is "${PORT}"`)
}
