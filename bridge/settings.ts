import { defaultSettings, type Settings } from '../src/settings'
import { configuredAddresses, isLoopback, isPrivate, parseUrl } from './addresses'

/** What takes the place of the simulator's values where a real cloud is used. */
const realWorldDefaults: Partial<Settings> = {
  hotspotUrl: 'http://192.168.188.1:9680',
  searchAddress: '0.0.0.0',
  pushUrl: '',
  radioUrl: '',
}

const variableOf = (name: string) => `APP_${name.replace(/[A-Z]/g, '_$&').toUpperCase()}`

/** The addresses to which the app appends a path. */
const BASES = ['cloudUrl', 'testCloudUrl', 'hotspotUrl']
const KEYS = ['aesEncryptKey', 'aesEncryptIv', 'aesDecryptKey'] as const
const KEY_LENGTH = 16

/** Those settings that the environment gives. */
export function settingsFromEnvironment(environment: Record<string, string | undefined>) {
  const given: Record<string, string | string[]> = {}
  for (const [name, fallback] of Object.entries(defaultSettings)) {
    const text = environment[variableOf(name)]
    if (text === undefined) continue
    if (Array.isArray(fallback)) given[name] = text.match(/[^,\s]+/g) ?? []
    else given[name] = BASES.includes(name) ? text.trim().replace(/\/+$/, '') : text
  }
  return given as Partial<Settings>
}

/** Names that begin like a setting's and are none, such as a misspelt one. */
export function unknownVariables(environment: Record<string, string | undefined>) {
  const known = Object.keys(defaultSettings).map(variableOf)
  return Object.keys(environment).filter((name) => name.startsWith('APP_') && !known.includes(name))
}

/** Everything for a real cloud. Its socket lies at "/ws" under it, unless it is given too. */
export function realSettings(given: Partial<Settings>): Settings {
  const socketOf = (url: string) => `${url.replace(/^http/i, 'ws')}/ws`
  const { cloudUrl = defaultSettings.cloudUrl, testCloudUrl = defaultSettings.testCloudUrl } = given
  return {
    ...defaultSettings,
    ...realWorldDefaults,
    cloudSocketUrl: socketOf(cloudUrl),
    testCloudSocketUrl: socketOf(testCloudUrl),
    ...given,
  }
}

function checkAddress(name: string, address: string) {
  const scheme = /Socket|signalling|push|radio/.test(name) ? 'ws' : 'http'
  const url = parseUrl(address)
  if (!url || ![`${scheme}:`, `${scheme}s:`].includes(url.protocol)) {
    throw new Error(`${variableOf(name)} is not an address: it must begin with ${scheme}s://`)
  }

  const isHotspot = name === 'hotspotUrl' && isPrivate(url.hostname)
  if (url.protocol === `${scheme}:` && !isHotspot && !isLoopback(url.hostname)) {
    throw new Error(`${variableOf(name)} must use ${scheme}s: plain connections are for loopback only`)
  }
}

/**
 * Throws an error that names the variable, and never its value, when a key can't be used or an address is
 * none, or would carry passwords and tokens over a network in the clear.
 */
export function checkSettings(settings: Partial<Settings>) {
  for (const [name, address] of configuredAddresses(settings)) checkAddress(name, address)
  for (const name of KEYS) {
    const length = Buffer.byteLength(settings[name] ?? defaultSettings[name])
    if (length === KEY_LENGTH) continue
    throw new Error(`${variableOf(name)} must have ${KEY_LENGTH} letters or digits, and has ${length} bytes`)
  }
}

/** The page with its settings, at the end of its head: after any earlier ones, before the app runs. */
export function withSettings(html: string, settings: Partial<Settings>) {
  const json = JSON.stringify(settings).replaceAll('<', '\\u003c')
  return html.replace('</head>', () => `<script>window.appSettings = ${json}</script></head>`)
}
