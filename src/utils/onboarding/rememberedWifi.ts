import { credentials } from '@/platform/credentials'
import { storage } from '@/platform/storage'
import { asRecord, asText } from '@/utils/values'

const NAME_KEY = 'WiFiInfo'
const PASSWORD_KEY = 'wifi-password'

export function rememberWifi(name: string, password: string) {
  storage.set(NAME_KEY, { name })
  return credentials.set(PASSWORD_KEY, password)
}

/** The password that was last handed over, if that was for this very network; else ''. */
export async function rememberedPassword(ssid: string) {
  const stored = asRecord(storage.get(NAME_KEY))
  // Older versions kept the password beside the name.
  if ('password' in stored) await rememberWifi(asText(stored.name), asText(stored.password))
  return stored.name === ssid ? credentials.get(PASSWORD_KEY) : ''
}
