import { BlockList, isIPv4 } from 'node:net'
import type { Settings } from '../src/settings'

const GATEWAY_PORTS: Record<string, string> = { 'http:': '8180', 'ws:': '8182' }

const privateNetworks = new BlockList()
privateNetworks.addSubnet('10.0.0.0', 8)
privateNetworks.addSubnet('172.16.0.0', 12)
privateNetworks.addSubnet('192.168.0.0', 16)

export const isPrivate = (host: string) => isIPv4(host) && privateNetworks.check(host)

export const isLoopback = (host: string) =>
  host === 'localhost' || host === '[::1]' || (isIPv4(host) && host.startsWith('127.'))

export const parseUrl = (text: string) => (URL.canParse(text) ? new URL(text) : undefined)

/** The settings that name a server, as [name, address]. */
export const configuredAddresses = (settings: Partial<Settings>) =>
  Object.entries(settings).flatMap(([name, value]) =>
    name.endsWith('Url') && typeof value === 'string' && value !== '' ? [[name, value] as const] : [],
  )

/** Gateways live where they are searched: on loopback with the simulator, else on a private network. */
export const isGatewayHost = (host: string, settings: Settings) =>
  isLoopback(settings.searchAddress) ? isIPv4(host) && isLoopback(host) : isPrivate(host)

/** The address as a URL, when the bridge may connect to it by this scheme or its secure form. */
export function permittedUrl(address: string, scheme: 'http' | 'ws', settings: Settings) {
  const url = parseUrl(address)
  if (url && [`${scheme}:`, `${scheme}s:`].includes(url.protocol) && !url.username && !url.password) {
    const isConfigured = configuredAddresses(settings).some(([, own]) => parseUrl(own)?.origin === url.origin)
    const isGateway = isGatewayHost(url.hostname, settings) && GATEWAY_PORTS[url.protocol] === url.port
    if (isConfigured || isGateway) return url
  }
  throw new Error('The address is neither in the settings nor that of a gateway')
}
