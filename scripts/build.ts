// Builds the app into dist/, with the settings of the environment written into its page.
import { cpSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { realSettings, withSettings } from '../bridge/settings'
import { defaultSettings } from '../src/settings'
import { currentBuild, projectRoot } from './builds'
import { givenSettings } from './environment'

const given = givenSettings()
/**
 * Without a cloud address the defaults apply, and single given settings still override them.
 */
const settings = given.cloudUrl ? realSettings(given) : { ...defaultSettings, ...given }

const build = await currentBuild('production')
const output = join(projectRoot, 'dist')
// Emptied first, since copying alone would leave files of an earlier build behind.
rmSync(output, { recursive: true, force: true })
// The settings go into a copy: written into the cached build, they would change its fingerprint
// and make it count as damaged.
cpSync(build, output, { recursive: true })
const page = join(output, 'index.html')
writeFileSync(page, withSettings(readFileSync(page, 'utf8'), settings))
console.log('The app is built in dist/.')
