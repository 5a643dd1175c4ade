import { loadEnv } from 'vite'
import { settingsFromEnvironment } from '../bridge/settings'
import { projectRoot } from './builds'

/** The variables that begin like this, from the environment or the file `.env`. */
export const givenVariables = (beginnings: string[]) => loadEnv('production', projectRoot, beginnings)

export const givenSettings = () => settingsFromEnvironment(givenVariables(['APP_']))
