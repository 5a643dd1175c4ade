import { loadEnv } from 'vite'
import { settingsFromEnvironment } from '../bridge/settings'
import { projectRoot } from './builds'

/** The settings given by variables of the environment, or in the file `.env`. */
export const givenSettings = () => settingsFromEnvironment(loadEnv('production', projectRoot, 'APP_'))
