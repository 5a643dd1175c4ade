// What a gateway says and expects over Bluetooth LE.
import type { FoundDevice } from '@/platform/bluetooth'
import { asNumber, asRecord, asText, parseJson } from '@/utils/values'

const PRODUCT_WORD = 'velmora'

export const isGateway = ({ name, localName }: FoundDevice) =>
  [name, localName].some((text) => asText(text).includes(PRODUCT_WORD))

export const displayName = ({ name, localName }: FoundDevice) => asText(localName) || asText(name)

/** How many of three bars are lit. */
export function bluetoothSignalStrength(RSSI: unknown) {
  const strength = asNumber(RSSI) ?? -Infinity
  if (strength > -70) return 3
  return strength > -90 ? 2 : 1
}

/** It holds the password: never log it. */
export const wifiHandoverRecord = (ssid: string, wifiPD: string, userHome: string) =>
  new TextEncoder().encode(JSON.stringify({ ssid, wifiPD, userHome }))

/** The gateway's hardware number, '' when it names none; nothing when the bytes are no JSON. */
export function gatewayBleReply(bytes: Uint8Array) {
  const reply = parseJson(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
  return reply === undefined ? undefined : { mac: asText(asRecord(reply).mac) }
}
