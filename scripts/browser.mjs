import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { succeeds } from './setup.mjs'

// The headless shell draws no window of its own, which halves the time of a test.
const names = [
  'chromium-headless-shell',
  'chromium',
  'google-chrome',
  'google-chrome-stable',
  'chromium-browser',
  'microsoft-edge',
]
const usualPlaces = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
]

const onPath = (name) => (process.env.PATH ?? '').split(delimiter).map((folder) => join(folder, name))

/** The browser that BROWSER_PATH names, else the first one found. The headless shell has no notifications. */
export function findBrowser({ hasNotifications = false } = {}) {
  const found = [...names.flatMap(onPath), ...usualPlaces].filter(existsSync)
  return (
    process.env.BROWSER_PATH || found.find((path) => !hasNotifications || !path.includes('headless-shell'))
  )
}

function lacksChineseFont() {
  if (process.platform !== 'linux') return false
  return !spawnSync('fc-list', [':lang=zh'], { encoding: 'utf8' }).stdout
}

/** With it the tests make the browser trust the household's certificate authority. */
const lacksCertutil = () => process.platform === 'linux' && !onPath('certutil').some(existsSync)

function aptGet(...args) {
  const command = ['env', 'DEBIAN_FRONTEND=noninteractive', 'apt-get', '-qq', ...args]
  return process.getuid?.() === 0
    ? succeeds(command[0], command.slice(1))
    : succeeds('sudo', ['-n', ...command])
}

/** Installs what is missing of Debian's browser, Chinese fonts and certutil; ends the program without a browser. */
export function installBrowser() {
  const missing = [
    ...(findBrowser() ? [] : ['chromium-headless-shell']),
    ...(findBrowser({ hasNotifications: true }) ? [] : ['chromium']),
    ...(lacksChineseFont() ? ['fonts-noto-cjk'] : []),
    ...(lacksCertutil() ? ['libnss3-tools'] : []),
  ]
  if (missing.length > 0 && onPath('apt-get').some(existsSync)) {
    console.log(`Installing ${missing.join(' and ')} …`)
    aptGet('update')
    aptGet('install', '-y', '--no-install-recommends', 'fontconfig', ...missing)
  }
  if (findBrowser()) return

  console.error('No browser was found. Install Chromium or Chrome, or name one in BROWSER_PATH.')
  process.exit(1)
}
