import { isConnected } from './network'
import { callRadio, hasRadio } from './radio'

/** `code` 1 means that the network was read; with any other there are no names. */
export interface WifiReading {
  code: number
  ssid?: string
  bssid?: string
}

export interface SmartConfig {
  bssid?: string
  ssid?: string
  password: string
  deviceCount: number
  aesKey: string
  customData: string
}

/** "wifi", "none" or the name of another kind of network. */
export async function getNetworkType() {
  if (hasRadio) return callRadio<string>('getNetworkType').catch(() => 'none')
  if (!isConnected.value) return 'none'
  // Few browsers tell the kind. Taking it for Wi-Fi lets the screens go on and say what is missing.
  const { connection } = navigator as { connection?: { type?: string } }
  return connection?.type === 'cellular' ? 'cellular' : 'wifi'
}

export const wifi = {
  /** Where it is false, the network's name must be typed. */
  canRead: hasRadio,
  /** Never rejects. */
  read: () => callRadio<WifiReading>('readWifi').catch((): WifiReading => ({ code: 0 })),

  /** Broadcasts a network to the devices that listen for one; completes when the broadcast has ended. */
  startSmartConfig: (config: SmartConfig) => callRadio<{ code: number }>('startSmartConfig', config),
  cancelSmartConfig: () => callRadio('cancelSmartConfig'),
}
