import { loadEnv } from 'vite'
import { checkSettings, settingsFromEnvironment } from '../bridge/settings'
import { projectRoot } from './builds'

/** The variables that begin like this, from the environment or the file `.env`. */
export const givenVariables = (beginnings: string[]) => loadEnv('production', projectRoot, beginnings)

/** Throws an error that names a setting which can't be used. */
export function givenSettings() {
  const given = settingsFromEnvironment(givenVariables(['APP_']))
  checkSettings(given)
  return given
}
