import { asNumber, asRecord, asText } from '@/utils/values'

/** The newest build for this system, or nothing when the version file doesn't tell it. */
export function newestBuild(versionFile: unknown, platform: 'android' | 'ios') {
  const { androidversion, iosversion, url } = asRecord(versionFile)
  const versionCode = asNumber(platform === 'android' ? androidversion : iosversion)
  return versionCode === undefined ? undefined : { versionCode, url: asText(url) }
}

/** A package must not be open to change on its way: it comes over HTTPS, or from this machine. */
export function isSafePackageAddress(address: string) {
  try {
    const { protocol, hostname } = new URL(address)
    const isLoopback = /^(localhost|\[::1]|127(\.\d+){3})$/.test(hostname)
    return protocol === 'https:' || (protocol === 'http:' && isLoopback)
  } catch {
    return false
  }
}

/** With one decimal; nothing while the size is unknown. */
export const percentOf = (received: number, total: number) =>
  total > 0 ? Math.min((received / total) * 100, 100).toFixed(1) : undefined
