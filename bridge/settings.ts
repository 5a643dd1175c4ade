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

/** Those settings that the environment gives. */
export function settingsFromEnvironment(environment: Record<string, string | undefined>) {
  const given: Record<string, string | string[]> = {}
  for (const [name, fallback] of Object.entries(defaultSettings)) {
    const text = environment[variableOf(name)]
    if (text === undefined) continue
    given[name] = Array.isArray(fallback) ? (text.match(/[^,\s]+/g) ?? []) : text
  }
  return given as Partial<Settings>
}

/** Everything for a real cloud. Its socket lies at "/ws" under it, unless it is given too. */
export function realSettings(given: Partial<Settings>): Settings {
  const socketOf = (url: string) => `${url.replace(/^http/, 'ws')}/ws`
  const { cloudUrl = defaultSettings.cloudUrl, testCloudUrl = defaultSettings.testCloudUrl } = given
  return {
    ...defaultSettings,
    ...realWorldDefaults,
    cloudSocketUrl: socketOf(cloudUrl),
    testCloudSocketUrl: socketOf(testCloudUrl),
    ...given,
  }
}

/** Throws when an address is none, or would carry passwords and tokens over a network in the clear. */
export function checkSettings(settings: Settings) {
  for (const [name, address] of configuredAddresses(settings)) {
    const url = parseUrl(address)
    if (!url || !/^(http|ws)s?:$/.test(url.protocol)) throw new Error(`${variableOf(name)} is not an address`)

    const isSecure = url.protocol === 'https:' || url.protocol === 'wss:'
    const isHotspot = name === 'hotspotUrl' && isPrivate(url.hostname)
    if (!isSecure && !isHotspot && !isLoopback(url.hostname)) {
      throw new Error(`${variableOf(name)} must use https or wss: plain connections are for loopback only`)
    }
  }
}

/** The page with its settings, at the end of its head: after any earlier ones, before the app runs. */
export function withSettings(html: string, settings: Partial<Settings>) {
  const json = JSON.stringify(settings).replaceAll('<', '\\u003c')
  return html.replace('</head>', () => `<script>window.appSettings = ${json}</script></head>`)
}
