// Where the app talks to, and with which token. Only `session` changes any of it.
import { watch } from 'vue'
import { storage } from '@/platform/storage'
import { settings } from '@/settings'
import { asText } from './values'

export type CloudChoice = 'default' | 'testUrl'
type ServerChoice = CloudChoice | 'local'

export const storedToken = () => asText(storage.get('request-token'))

export function serverChoice(): ServerChoice {
  const stored = storage.get('urlType')
  return stored === 'testUrl' || stored === 'local' ? stored : 'default'
}

/** Of the chosen cloud, and in offline mode of the one that it leads back to. */
export const cloudAddress = () => (serverChoice() === 'testUrl' ? settings.testCloudUrl : settings.cloudUrl)

export const restAddress = () =>
  serverChoice() === 'local' ? asText(storage.get('localUrl')) : cloudAddress()

export function socketAddress() {
  const choice = serverChoice()
  if (choice === 'local') return asText(storage.get('localUrlCon'))
  return choice === 'testUrl' ? settings.testCloudSocketUrl : settings.cloudSocketUrl
}

let departures = 0
watch([restAddress, () => storedToken() === ''], () => departures++, { flush: 'sync' })

/** For a request: the check it returns is true once the user has left the server that was asked, or signed out. */
export function watchDeparture() {
  const before = departures
  return () => departures !== before
}

/** The REST base and the socket of a gateway on the home's own network. */
export function gatewayAddresses(gateway: { id: string; address: string }) {
  return {
    localUrl: `http://${gateway.address}:8180`,
    localUrlCon: `ws://${gateway.address}:8182/cloud/dws?home=${encodeURIComponent(gateway.id)}`,
  }
}
